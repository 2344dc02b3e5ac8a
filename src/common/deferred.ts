type State = 'notyet' | 'resolved' | 'rejected'
type Handler = (...values: never[]) => void

/**
 * A one-shot settleable object, used for requests and dialogs. It is no promise (it has no `then`): a
 * step that the user completes elsewhere may leave it unsettled for good.
 */
export class Deferred<T = void, E = unknown> {
  /** Only in the type, where it makes `await` an error: that wouldn't wait. Await `promise()`. */
  // biome-ignore lint/suspicious/noThenProperty: it doesn't exist at run time
  declare readonly then?: (notAPromise: 'await its promise()') => void
  #state: State = 'notyet'
  #settled: unknown[] = []
  #waiting: { on: State | 'any'; handler: Handler }[] = []
  /** Handlers whose time has come, in their order. */
  #due: (() => void)[] = []
  #running = false

  /** Settles as the promise does. */
  static from<T, E = unknown>(promise: Promise<T>): Deferred<T, E> {
    const deferred = new Deferred<T, E>()
    promise.then(
      (value) => deferred.#settle('resolved', [value]),
      (error) => deferred.reject(error),
    )
    return deferred
  }

  resolve(...values: T extends void ? [] | [T] : [T, ...unknown[]]): this {
    return this.#settle('resolved', values)
  }

  reject(error?: E): this {
    return this.#settle('rejected', [error])
  }

  done(handler: (value: T, ...more: never[]) => void): this {
    return this.#add('resolved', handler)
  }

  fail(handler: (error: E) => void): this {
    return this.#add('rejected', handler)
  }

  /** Runs on either outcome, with the settled value. */
  finally(handler: (settled: T | E) => void): this {
    return this.#add('any', handler)
  }

  state(): State {
    return this.#state
  }

  /** Lets the object settle again. Handlers belong to one settlement: earlier ones don't run again. */
  refresh(): this {
    this.#state = 'notyet'
    this.#settled = []
    return this
  }

  /** For callers that await. */
  promise(): Promise<T> {
    return new Promise((resolve, reject) => {
      this.done((value) => resolve(value)).fail(reject)
    })
  }

  #settle(state: State, values: unknown[]): this {
    if (this.#state !== 'notyet') return this
    this.#state = state
    this.#settled = values
    const waiting = this.#waiting
    this.#waiting = []
    for (const { on, handler } of waiting) this.#schedule(on, handler)
    return this.#run()
  }

  #add(on: State | 'any', handler: Handler): this {
    if (this.#state === 'notyet') {
      this.#waiting.push({ on, handler })
      return this
    }
    this.#schedule(on, handler)
    return this.#run()
  }

  #schedule(on: State | 'any', handler: Handler) {
    const values = this.#settled as never[]
    if (on === this.#state || on === 'any') this.#due.push(() => handler(...values))
  }

  /** A handler that is added while another one runs waits for its turn. */
  #run(): this {
    if (this.#running) return this
    this.#running = true
    for (let next = this.#due.shift(); next; next = this.#due.shift()) {
      try {
        next()
      } catch (error) {
        // Reported like any uncaught error, without keeping the others from running.
        queueMicrotask(() => {
          throw error
        })
      }
    }
    this.#running = false
    return this
  }
}
