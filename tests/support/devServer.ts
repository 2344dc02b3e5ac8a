/*
 * Answers `Http` requests by calling the server's handler in the same process. Each request
 * becomes a readable stream with the properties of a Node request, and a small object stands for
 * the response, keeping the status until the text arrives.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { type Http, type HttpAnswer, HttpFailure } from '@/platform/http'
import { createServer } from '../../server/server'

/** The development server with a world of its own, without a network. It takes no files. */
export function createDevServer(): Http {
  const serve = createServer({ salt: '' })
  return {
    request: ({ url, method, headers, body = '' }) =>
      new Promise<HttpAnswer>((resolve) => {
        // The base only makes a relative address parse; path and query alone are passed on.
        const { pathname, search } = new URL(url, 'http://server')
        // Node gives header names in lower case, so a handler looks for them that way.
        const named = Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value])
        const request = {
          url: pathname + search,
          method: method.toUpperCase(),
          headers: { host: 'server', ...Object.fromEntries(named) },
          complete: true,
        }
        const answer = {
          status: 0,
          setHeader() {},
          writeHead(status: number) {
            answer.status = status
          },
          // Settles the request; a handler that never ends its answer leaves the caller waiting.
          end: (text: string) => resolve({ status: answer.status, body: text }),
        }
        serve(
          Object.assign(Readable.from([Buffer.from(body)]), request) as unknown as IncomingMessage,
          answer as unknown as ServerResponse,
        )
      }),
    upload: () => Promise.reject(new HttpFailure('network')),
    download: () => Promise.reject(new HttpFailure('network')),
  }
}
