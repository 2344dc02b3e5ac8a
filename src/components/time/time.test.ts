/*
 * Tests the count-down, the repeating tasks, the timers and the event subscriptions on fake
 * timers. `open` runs a composable in the setup of a mounted component, so that its end can be
 * tried by unmounting, and `pass` moves the clock and lets pending promises settle. Where sight
 * matters, `page.state.shown` hides and shows the page.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { ref } from 'vue'
import { setClock } from '@/common/clock'
import { createEvents } from '@/platform/events'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useCountdown } from './countdown'
import { useEvents } from './events'
import { usePolling, useRepeat, useTimer } from './timers'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const open = <T>(setup: () => T) => mountSetup(freshServices().services, setup)

describe('a count-down', () => {
  it('goes by the clock, also when the phone has slept', async () => {
    const onEnd = vi.fn()
    const { made } = open(() => useCountdown({ until: Date.now() + 100_000, onEnd }))
    // Moves the clock without running a timer, as sleep does. The next beat finds 100 - 90 - 0.5 =
    // 9.5 seconds, shown as 9.
    vi.setSystemTime(Date.now() + 90_000)
    await pass(500)
    expect(made.left.value).toBe(9)
    await pass(20_000)
    expect([made.left.value, onEnd.mock.calls.length]).toEqual([undefined, 1])
  })

  it('goes on from where it was when the clock is put back, also once the server tells the time', async () => {
    const { made } = open(() => useCountdown())
    made.start(60)
    await pass(10_000)
    const [before, hours] = [Date.now(), 3 * 3_600_000]
    vi.setSystemTime(before - hours)
    await pass(10_000)
    // The beat that first sees the clock put back takes nothing off the rest, so the count may lag
    // by a second.
    expect([40, 41]).toContain(made.left.value)
    // The server's time outlasts the test, so it is brought back in line with the phone's.
    onTestFinished(() => setClock(new Date().toUTCString()))
    // The text has whole seconds only, which widens the range expected below.
    setClock(new Date(before + 10_000).toUTCString())
    await pass(10_000)
    expect([29, 30, 31]).toContain(made.left.value)
    await pass(32_000)
    expect(made.left.value).toBeUndefined()
  })

  it('follows its deadline, and tells of no end for one that has passed already', async () => {
    const onEnd = vi.fn()
    const until = ref(Date.now() + 1000)
    const { made } = open(() => useCountdown({ until, onEnd }))
    until.value = Date.now() - 1
    // Runs past the first deadline too, which must no longer count.
    await pass(2000)
    until.value = Date.now() + 5000
    await pass()
    expect([made.left.value, onEnd.mock.calls.length]).toEqual([5, 0])
  })

  it('shares one timer with a hundred others', () => {
    const { unmount } = open(() => Array.from({ length: 100 }, () => useCountdown().start(60)))
    expect(vi.getTimerCount()).toBe(1)
    unmount()
    expect(vi.getTimerCount()).toBe(0)
  })
})

it('repeats only in sight, and never beside a slow try', async () => {
  const task = vi.fn(() => new Promise((resolve) => setTimeout(resolve, 3000)))
  const { page } = open(() => useRepeat(task, 1000))
  // The first try starts at 1000 ms and settles at 4000. The next is due at 5100, after the page
  // is hidden.
  await pass(4500)
  page.state.shown = false
  await pass(60_000)
  expect(task).toHaveBeenCalledTimes(1)
  page.state.shown = true
  await pass(1000)
  expect(task).toHaveBeenCalledTimes(2)
})

it('repeats less and less often until it is shown anew, but for whoever stands there and waits', async () => {
  const [patient, steady] = [vi.fn(), vi.fn()]
  const { page } = open(() => {
    useRepeat(patient, 3000)
    useRepeat(steady, 3000, undefined, { steady: true })
  })
  await pass(600_000)
  // Each pause is a tenth longer than the last, up to a minute, which makes 31 tries in ten
  // minutes; the steady one keeps to 600 / 3 = 200.
  expect(patient.mock.calls.length).toBeLessThan(40)
  expect(steady).toHaveBeenCalledTimes(200)
  page.state.shown = false
  // The watcher must see the page hidden. Hidden and shown within one tick, it would notice no
  // change, and the pause would stay long.
  await pass()
  page.state.shown = true
  patient.mockClear()
  // The pause starts over at 3000 ms: tries at 3000 and 6300.
  await pass(6500)
  expect(patient).toHaveBeenCalledTimes(2)
})

it('ends timers, polls and subscriptions with their component, also those begun too late', async () => {
  const bus = createEvents<{ paid: [] }>()
  const heard = vi.fn()
  const requestFn = vi.fn(() => Promise.reject())
  const { made, unmount } = open(() => ({ timer: useTimer(), poll: usePolling(), events: useEvents(bus) }))
  function begin() {
    made.timer.start(heard, 100)
    made.poll({ requestFn }).then(heard, heard)
    made.events.on('paid', heard)
  }
  begin()
  unmount()
  // Everything is begun again after the end. The one request counted below is from before it.
  begin()
  bus.emit('paid')
  await pass(60_000)
  expect([heard.mock.calls.length, requestFn.mock.calls.length]).toEqual([0, 1])
})

describe('events', () => {
  it('hand a choice once, to whoever asked last', () => {
    const bus = createEvents<{ chosen: [id: number, name: string] }>()
    const { made } = open(() => useEvents(bus))
    const [abandoned, waiting] = [vi.fn(), vi.fn()]
    made.once('chosen', abandoned)
    made.once('chosen', waiting)
    bus.emit('chosen', 1, '满减券')
    // The waiting listener was used up by the first choice, so nobody hears this one.
    bus.emit('chosen', 2, '折扣券')
    expect([abandoned.mock.calls, waiting.mock.calls]).toEqual([[], [[1, '满减券']]])
  })

  it('lose one listener, or all of one name', () => {
    const bus = createEvents<{ paid: []; sent: [] }>()
    const [first, second] = [vi.fn(), vi.fn()]
    for (const name of ['paid', 'sent'] as const) for (const each of [first, second]) bus.on(name, each)
    bus.off('paid')
    bus.off('sent', first)
    bus.emit('paid')
    bus.emit('sent')
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1])
  })
})
