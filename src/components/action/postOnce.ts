import type { RequestDeferred } from '@/common/ajax/types'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, ResponseEnvelope } from '@/common/api'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { platform } from '@/platform'

/** Then nothing is taken for what was posted: better twice than lost. */
export const UNKNOWN = Number.POSITIVE_INFINITY

export interface Posting<Row> {
  /** Asks for the beginning of the list in which it will stand, the newest first. */
  list(): { promise(): Promise<ResponseEnvelope<Row[] | null>> }
  /** Whether a row is what is being posted. */
  isIt(row: Row): boolean
  /** How long the list was; `UNKNOWN` until it has come. Left out where no two honest rows are alike. */
  before?: number
  /** Names the list, where a page posts to several. */
  key?: unknown
  /** Tells of a failure in other words. */
  tell?(failure: Failure): void
}

/**
 * Posts what a list then shows, such as a comment. When the answer is lost, the app looks there itself, and once
 * more before another try: what stands there is a success like any other. Resolves with the answer's data or
 * with the row.
 */
export function usePostOnce() {
  const services = useApp()
  /** The lists in which something may still turn up, with their lengths before. */
  const doubts = new Map<unknown, number | undefined>()

  function tellUser(failure: Failure) {
    if (failure.msg && !isLoginMissing(services, failure)) platform.feedback.toast(failure.msg)
  }

  return async <Data, Row>(
    { list, isIt, before, key, tell = tellUser }: Posting<Row>,
    send: () => RequestDeferred<Data>,
  ): Promise<Data | Row> => {
    const length = doubts.has(key) ? doubts.get(key) : before

    async function find() {
      try {
        const { data, page } = await list().promise()
        const added = length === undefined ? undefined : Math.max((page?.total ?? 0) - length, 0)
        return data?.slice(0, added).find(isIt)
      } catch (failure) {
        // A refusal can't tell, and must not stand in the way for ever.
        if (isUnanswered(failure as Failure)) throw failure
      }
    }

    async function post() {
      const request = send()
      request.mute()
      try {
        return (await request.promise()).data
      } catch (failure) {
        if (!isUnanswered(failure as Failure)) throw failure
        doubts.set(key, length)
        const made = await find().catch(() => undefined)
        if (!made) throw failure
        return made
      }
    }

    try {
      const outcome = (doubts.has(key) && (await find())) || (await post())
      doubts.delete(key)
      return outcome
    } catch (failure) {
      tell(failure as Failure)
      throw failure
    }
  }
}
