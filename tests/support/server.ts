import type { ResponseEnvelope } from '@/common/api'
import { type Http, type HttpAnswer, HttpFailure, type HttpRequest } from '@/platform/http'

export interface SentRequest {
  method: string
  path: string
  params: Record<string, unknown>
  headers: Record<string, string>
  /** The path of an uploaded file. */
  file?: string
}

type Answer = Partial<ResponseEnvelope> | HttpAnswer | HttpFailure

/** Answers by path. A record without `code` succeeds; a path without an answer is refused. */
export type Answers = Record<string, Answer | ((request: SentRequest) => Answer | Promise<Answer>)>

/** A server that knows only the given answers and keeps what it was sent. */
export function createServer(answers: Answers) {
  const sent: SentRequest[] = []

  async function answer(request: SentRequest): Promise<HttpAnswer> {
    sent.push(request)
    const known = answers[request.path] ?? { code: 404, msg: '接口不存在' }
    const found = await (typeof known === 'function' ? known(request) : known)
    if (found instanceof HttpFailure) throw found
    if ('body' in found) return found
    return { status: 200, body: JSON.stringify({ code: 0, msg: '', data: null, ...found }) }
  }

  const http: Http = {
    request: ({ signal, ...asked }) =>
      new Promise((resolve, reject) => {
        signal?.addEventListener('abort', () => reject(new HttpFailure('abort')))
        answer(readRequest(asked)).then(resolve, reject)
      }),
    upload: ({ url, headers, filePath, formData = {} }) =>
      answer({ method: 'POST', path: pathOf(url), params: formData, headers, file: filePath }),
    download: async (url) => ({ status: 200, path: `local:${url}` }),
  }
  return { sent, http }
}

const pathOf = (url: string) => new URL(url, 'http://server').pathname

function readRequest({ method, url, headers, body }: HttpRequest): SentRequest {
  const query = new URL(url, 'http://server').searchParams
  const isJson = headers['content-type']?.includes('json')
  return {
    method: method.toUpperCase(),
    path: pathOf(url),
    params: {
      ...Object.fromEntries(query),
      ...(isJson ? JSON.parse(body || '{}') : Object.fromEntries(new URLSearchParams(body))),
    },
    headers: { ...headers },
  }
}
