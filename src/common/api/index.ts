/** The answer of every server call. */
export interface ResponseEnvelope<T = unknown> {
  /** 0 on success. */
  code: number
  msg: string
  data: T
  page?: { total: number }
}

/** What a failed call hands to its `fail` handlers. A transport failure has no code. */
export interface Failure {
  code?: number | string
  msg: string
  data?: unknown
}

/** The server writes yes and no as numbers in some areas and as booleans in others. */
export type Flag = 0 | 1 | boolean
