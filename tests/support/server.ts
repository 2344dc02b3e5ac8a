import type { CallName, DataOf, PathOf, RefusalOf, ResponseEnvelope } from '@/common/api'
import { type Http, type HttpAnswer, HttpFailure, type HttpRequest } from '@/platform/http'
import { matchName } from '../../server/paths'

export interface SentRequest {
  method: string
  path: string
  params: Record<string, unknown>
  headers: Record<string, string>
  /** The path of an uploaded file. */
  file?: string
}

/** Literals are widened as a fixture's own are, so that none needs `as const`. */
type DeepPartial<T> = T extends readonly (infer Item)[]
  ? readonly DeepPartial<Item>[]
  : T extends string
    ? string
    : T extends number
      ? number
      : T extends object
        ? { [K in keyof T]?: DeepPartial<T[K]> }
        : T

type Reply<Data> = Partial<ResponseEnvelope<Data | null>> | HttpAnswer | HttpFailure
type Replier<Data> = Reply<Data> | ((request: SentRequest) => Reply<Data> | Promise<Reply<Data>>)
type Carried<C> = DeepPartial<DataOf<C> | RefusalOf<C, null>>

/** What a path answers: as much of its declared data as the test needs. */
export type Answer<Path extends PathOf<CallName>> = Replier<Carried<`GET ${Path}` | `POST ${Path}`>>

/**
 * Answers by path. A record without `code` succeeds; a path without an answer is refused. Paths that a test
 * makes up begin with "/api/test/"; one with a dot is a file.
 */
export type Answers = { [Path in PathOf<CallName>]?: Answer<Path> } & {
  [madeUp: `/api/test/${string}` | `${string}.${string}`]: Replier<unknown>
}

/** Stands anywhere in an answer for what the contract forbids, on purpose. */
export const malformed = (value: unknown) => value as never

/** A server that knows only the given answers and keeps what it was sent. */
export function createServer(answers: Answers) {
  const sent: SentRequest[] = []

  async function answer(request: SentRequest): Promise<HttpAnswer> {
    sent.push(request)
    const known = (answers as Record<string, Replier<unknown>>)[matchName(answers, request.path).name] ?? {
      code: 404,
      msg: '接口不存在',
    }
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
  const read = isJson ? JSON.parse(body || '{}') : Object.fromEntries(new URLSearchParams(body))
  return {
    method: method.toUpperCase(),
    path: pathOf(url),
    params: {
      ...Object.fromEntries(query),
      ...(Array.isArray(read) ? { body: read } : read),
    },
    headers: { ...headers },
  }
}
