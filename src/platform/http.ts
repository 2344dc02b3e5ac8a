export interface HttpRequest {
  url: string
  method: string
  headers: Record<string, string>
  body?: string
  /** Milliseconds. */
  timeout: number
  signal?: AbortSignal
}

export interface HttpUpload {
  url: string
  headers: Record<string, string>
  /** A path given by a picker. */
  filePath: string
  /** The form field that carries the file. */
  name: string
  formData?: Record<string, string>
  timeout: number
  onProgress?(event: { progress: number }): void
}

export interface HttpAnswer {
  status: number
  body: string
}

/** Why no answer came. */
export class HttpFailure extends Error {
  constructor(
    readonly reason: 'timeout' | 'abort' | 'network',
    message: string = reason,
  ) {
    super(message)
  }
}

/** Every operation rejects with an HttpFailure when no answer comes. */
export interface Http {
  request(request: HttpRequest): Promise<HttpAnswer>
  upload(upload: HttpUpload): Promise<HttpAnswer>
  /** Resolves with the local path of the downloaded file. */
  download(url: string): Promise<{ status: number; path: string }>
}
