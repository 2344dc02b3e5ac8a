/*
 * Pins down the order and the number of times that Deferred runs its handlers. Settling moves the
 * waiting handlers into a queue that one loop empties synchronously, so the expectations can
 * follow directly without awaiting anything.
 */
import { describe, expect, it, vi } from 'vitest'
import { Deferred } from './deferred'

describe('Deferred', () => {
  it('settles once and gives every handler its values, whenever it was added', () => {
    const told: unknown[] = []
    const deferred = new Deferred<string>()
    deferred
      .done((value, more: number) => told.push(['done', value, more]))
      .fail(() => told.push('fail'))
      .finally((value) => told.push(['finally', value]))
    expect(deferred.state()).toBe('notyet')

    // Only the first call settles; the other two find the state changed and return the same
    // object, which keeps the chain going.
    deferred.resolve('first', 2).resolve('second').reject('late')
    deferred.done((value) => told.push(['later', value]))

    expect(deferred.state()).toBe('resolved')
    expect(told).toEqual([
      ['done', 'first', 2],
      ['finally', 'first'],
      ['later', 'first'],
    ])
  })

  it('runs handlers in the order they were added, also those added by a handler', () => {
    const told: number[] = []
    const deferred = new Deferred()
    deferred
      .done(() => {
        told.push(1)
        deferred.done(() => told.push(3))
      })
      .done(() => told.push(2))
    // The handler for 3 is added while the loop runs, so it queues behind 2 instead of running
    // inside 1.
    deferred.resolve()
    expect(told).toEqual([1, 2, 3])
  })

  it('settles again after a refresh, without the handlers of the first time', () => {
    const told: string[] = []
    const deferred = new Deferred<string, string>()
    deferred.done((value) => told.push(value)).fail(() => told.push('stale'))
    // Resolving has already emptied the waiting list, so the "stale" handler is gone before the
    // later rejection.
    deferred.resolve('one').refresh()
    expect(deferred.state()).toBe('notyet')
    deferred.fail((error) => told.push(error)).reject('two')
    expect(told).toEqual(['one', 'two'])
  })

  it('lets a handler refresh it without losing the others', () => {
    const told: string[] = []
    const deferred = new Deferred<string>()
    // Both handlers got their values when they were queued, so clearing the settled values in the
    // first doesn't affect the second.
    deferred.done(() => void deferred.refresh()).done((value) => told.push(value))
    deferred.resolve('one')
    expect(told).toEqual(['one'])
    expect(deferred.state()).toBe('notyet')
  })

  it('reports a handler that throws and still runs the others', () => {
    // Holds back the microtask, which would otherwise throw outside the test; its callback is
    // called by hand below.
    const reported = vi.spyOn(globalThis, 'queueMicrotask').mockImplementation(() => {})
    const next = vi.fn()
    const failed = vi.fn()
    const deferred = new Deferred()
    deferred
      .done(() => {
        throw new Error('broken handler')
      })
      .done(next)
      .fail(failed)
    expect(() => deferred.resolve()).not.toThrow()
    expect(next).toHaveBeenCalledOnce()
    expect(failed).not.toHaveBeenCalled()
    expect(reported.mock.calls[0]?.[0]).toThrow('broken handler')
    reported.mockRestore()
  })
})
