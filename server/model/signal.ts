import type { Place } from '../world'

type Listener<A extends unknown[]> = (place: Place, ...told: A) => void

/**
 * Something that happens in the model. An area listens once, at the top of its file. Its listener is part of
 * the operation: by throwing a refusal it undoes the whole.
 */
export function signal<A extends unknown[] = []>() {
  const listeners: Listener<A>[] = []
  return {
    listen: (listener: Listener<A>) => void listeners.push(listener),
    tell(place: Place, ...told: A) {
      for (const listener of listeners) listener(place, ...told)
    },
  }
}

/** A company's world is used for the first time, and has the model's seeds: areas add theirs. */
export const worldOpened = signal()

/** Before each request: what has become due by the clock happens now. */
export const timePassed = signal()
