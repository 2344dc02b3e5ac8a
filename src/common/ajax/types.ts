import type { Failure, ResponseEnvelope } from '../api'
import type { Deferred } from '../deferred'

export type KeyCase = 'lower' | 'camel'

export interface RequestOptions {
  type?: string
  isJson?: boolean
  /** Shows the loading layer while the request runs; a text becomes its title. */
  loading?: boolean | string
  /** Shows no toast when the request fails. */
  noAlert?: boolean
  noToken?: boolean
  /** Goes without a token when none can be had. */
  canNoToken?: boolean
  /** Resolves with every answer but that of a lapsed login. */
  returnAll?: boolean
  /** Failure codes that the caller handles itself. */
  code?: number[]
  /** Key case of the answer. */
  transfer?: KeyCase
  /** Key case of the parameters. */
  transferParam?: KeyCase
  base_url?: string
  header?: Record<string, string>
  /** Isn't sent while an identical request is pending. */
  cancelRequest?: boolean
}

export interface RequestDeferred<T> extends Deferred<ResponseEnvelope<T>, Failure> {
  abort(): void
}

// biome-ignore lint/suspicious/noExplicitAny: callers that need no type of the answer name none
export type Ajax = <T = any>(path: string, params?: object, options?: RequestOptions) => RequestDeferred<T>

export interface UploadOptions {
  formData?: Record<string, string>
  fn?: (event: { progress: number }) => void
}

// biome-ignore lint/suspicious/noExplicitAny: callers that need no type of the answer name none
export type Upload = <T = any>(
  path: string,
  filePath: string,
  options?: UploadOptions,
) => Deferred<ResponseEnvelope<T>, Failure>
