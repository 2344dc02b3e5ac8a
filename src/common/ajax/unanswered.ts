import type { Failure } from '../api'

/** No server has said no: what was asked for may have been done. */
export const isUnanswered = (failure?: Failure) => failure?.code === undefined

/** The answer to what changes something. Without one it may be done: `look` then loads what the server holds. */
export async function answerOf<T>(request: { promise(): Promise<T> }, look: () => unknown): Promise<T> {
  try {
    return await request.promise()
  } catch (failure) {
    if (isUnanswered(failure as Failure)) await look()
    throw failure
  }
}
