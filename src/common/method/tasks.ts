import type { Services } from '../services'

/** Runs a task for every item, at most `limit` at once. Resolves when all have settled, and never rejects. */
export async function requestControl<T>(
  items: readonly T[],
  limit: number | undefined,
  task: (item: T, index: number) => PromiseLike<unknown>,
): Promise<void> {
  const waiting = items.entries()
  async function work() {
    for (const [index, item] of waiting) {
      try {
        await task(item, index)
      } catch {
        // The task tells of its own failure.
      }
    }
  }
  await Promise.all(Array.from({ length: Math.min(limit || 3, items.length) }, work))
}

export interface PollingOptions<T> {
  requestTimes?: number
  /** Milliseconds from the end of one try to the next. */
  intervalTime?: number
  /** One try. Rejecting with "fail" gives up. */
  requestFn: () => PromiseLike<T>
  /** Shows the loading layer meanwhile. */
  loading?: boolean
  /** Returns a handle instead of the promise. */
  returnAll?: boolean
}

export interface Polling<T> {
  promise: Promise<T>
  /** Lets no further try begin. */
  clear(): void
}

export function createPolling(services: Services) {
  /** Tries a request until it succeeds. Rejects without a reason. */
  function requestPolling<T>(options: PollingOptions<T> & { returnAll: true }): Polling<T>
  function requestPolling<T>(options: PollingOptions<T> & { returnAll?: false }): Promise<T>
  function requestPolling<T>(options: PollingOptions<T>): Polling<T> | Promise<T> {
    const { requestTimes = 10, intervalTime = 500, requestFn, loading, returnAll } = options
    let left = requestTimes

    async function poll(): Promise<T> {
      while (left > 0) {
        left--
        try {
          return await requestFn()
        } catch (reason) {
          if (reason === 'fail') break
        }
        await new Promise((resolve) => setTimeout(resolve, intervalTime))
      }
      return Promise.reject()
    }

    const layer = loading && services.loading.show({ mask: true, holdsBack: true })
    const promise = poll().finally(() => layer && services.loading.hide(layer))
    const clear = () => {
      left = 0
    }
    return returnAll ? { promise, clear } : promise
  }
  return requestPolling
}
