type State = 'notyet' | 'resolved' | 'rejected'

/**
 * A one-shot settleable object, used for requests and dialogs. It is no promise (it has no `then`): a
 * step that the user completes elsewhere may leave it unsettled for good.
 */
export class Deferred<T = void, E = unknown> {
  #state: State = 'notyet'
  #settled: unknown[] = []
  #handlers: { on: State | 'any'; run: (...values: never[]) => void }[] = []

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

  /** Lets the object settle again; handlers that have run don't run again. */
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
    const handlers = this.#handlers
    this.#handlers = []
    for (const handler of handlers) {
      if (handler.on === state || handler.on === 'any') handler.run(...(values as never[]))
    }
    return this
  }

  #add(on: State | 'any', run: (...values: never[]) => void): this {
    if (this.#state === 'notyet') this.#handlers.push({ on, run })
    else if (on === this.#state || on === 'any') run(...(this.#settled as never[]))
    return this
  }
}
