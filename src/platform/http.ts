import { platform } from './current'
import { FILE_TIMEOUT, fetchWithin, HttpFailure, readPieces } from './fetchWithin'
import { fileName, keepFile, readSentFile } from './files'

export { HttpFailure }

export interface HttpRequest {
  url: string
  method: string
  headers: Record<string, string>
  body?: string
  /** Milliseconds. */
  timeout: number
  signal?: AbortSignal
  /** Whoever soon makes the same request gets this one's answer. */
  isAhead?: boolean
}

export interface HttpUpload {
  url: string
  headers: Record<string, string>
  /** A path given by a picker. */
  filePath: string
  /** The form field that carries the file. */
  name: string
  formData?: Record<string, string>
  /** The longest pause while it is sent, in milliseconds. */
  timeout: number
  signal?: AbortSignal
  /** Per cent. */
  onProgress?(event: { progress: number }): void
}

export interface HttpAnswer {
  status: number
  body: string
  /** The server's time, where the answer tells it. */
  date?: string | null
}

/** Every operation rejects with an HttpFailure when no answer comes. */
export interface Http {
  request(request: HttpRequest): Promise<HttpAnswer>
  upload(upload: HttpUpload): Promise<HttpAnswer>
  /** Resolves with the local path of the downloaded file. */
  download(url: string): Promise<{ status: number; path: string }>
}

// An answer out of a cache may be older than what the user has done since, or stand for what was never done.
const send = (request: HttpRequest): Promise<HttpAnswer> =>
  fetchWithin({ ...request, cache: 'no-store' }, async (answer) => ({
    status: answer.status,
    body: await answer.text(),
    date: answer.headers.get('date'),
  }))

/** What has been asked ahead, by what each request says. */
const ahead = new Map<string, Promise<HttpAnswer>>()
/** What nobody has taken by then may be outdated. */
const FRESH_MS = 5000

const wordsOf = ({ method, url, headers, body }: HttpRequest) => JSON.stringify([method, url, headers, body])

/** For what goes out before the app's code has come. */
export function sendAhead(request: HttpRequest): Promise<HttpAnswer> {
  const words = wordsOf(request)
  const forget = () => void ahead.delete(words)
  const answer = send(request)
  ahead.set(words, answer)
  answer.then(() => setTimeout(forget, FRESH_MS), forget)
  return answer
}

export const isAskedAhead = () => ahead.size > 0

function takeAhead(request: HttpRequest) {
  if (!isAskedAhead()) return undefined
  const words = wordsOf(request)
  const answer = ahead.get(words)
  ahead.delete(words)
  return answer
}

export const http: Http = {
  request: (request) => (request.isAhead ? sendAhead(request) : (takeAhead(request) ?? send(request))),

  async upload({ url, headers, filePath, name, formData = {}, timeout, signal, onProgress }) {
    const form = new FormData()
    for (const [field, value] of Object.entries(formData)) form.append(field, value)
    const file = await readSentFile(filePath).catch(() => {
      throw new HttpFailure('network', '无法读取文件')
    })
    form.append(name, file, file.name)
    return new Promise((resolve, reject) => {
      const call = new XMLHttpRequest()
      let timer: ReturnType<typeof setTimeout> | undefined
      function allow(pause: number) {
        clearTimeout(timer)
        timer = setTimeout(() => {
          reject(new HttpFailure('timeout', '网络超时'))
          call.abort()
        }, pause)
      }
      call.open('POST', url)
      for (const [header, value] of Object.entries(headers)) call.setRequestHeader(header, value)
      call.onload = () => resolve({ status: call.status, body: call.responseText })
      call.onerror = () => reject(new HttpFailure('network', '网络异常'))
      call.onabort = () => reject(new HttpFailure('abort'))
      call.onloadend = () => clearTimeout(timer)
      call.upload.onprogress = ({ loaded, total }) => {
        allow(timeout)
        onProgress?.({ progress: total ? Math.round((loaded / total) * 100) : 0 })
      }
      call.upload.onload = () => allow(FILE_TIMEOUT)
      if (signal?.aborted) return reject(new HttpFailure('abort'))
      signal?.addEventListener('abort', () => call.abort(), { once: true })
      call.send(form)
      allow(timeout)
    })
  },

  download(url) {
    const page = platform.pages.current()
    return fetchWithin({ url, timeout: FILE_TIMEOUT }, async (answer, restart) => ({
      status: answer.status,
      path: answer.ok ? keepFile(await readPieces(answer, restart), fileName(url), { page }) : '',
    }))
  },
}
