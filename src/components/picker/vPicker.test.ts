/*
 * Drives the picker through its exposed `show` and the buttons and wheels that it draws, with the
 * clock held at a fixed moment. `createPicker` mounts it and hands out the helpers: `open` shows
 * it and records how its answer settles, `turn` moves the wheels, and `tap` confirms or cancels.
 * Each test reads `outcome`, which gets the word "resolved" with the value, or "rejected" alone.
 * One mounted picker is often opened repeatedly within a test, because some cases depend on what
 * it remembers from the opening before.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VPicker, { type ShowPicker } from './vPicker.vue'

// The wheels' positions in the time tests count on this day: year position 120 is 2026, and a day
// that no wheel has turned stays the 20th.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-20T09:05+08:00') })
})
afterEach(() => {
  vi.useRealTimers()
})

function createPicker() {
  const { services, feedback } = freshServices()
  const events = { onOnChoose: vi.fn(), onOnClose: vi.fn() }
  const { exposed, page } = mountComponent<{ show: ShowPicker }>(VPicker, services, { props: events })
  const outcome = vi.fn()

  // Forgets the earlier outcome first, so that an assertion speaks of the latest opening alone. It
  // returns while the picker is still open; the outcome comes with a later tap.
  async function open(...options: Parameters<ShowPicker>) {
    outcome.mockClear()
    exposed
      .show(...options)
      .done((value) => outcome('resolved', value))
      .fail(() => outcome('rejected'))
    await nextTick()
    await nextTick()
  }
  async function tap(text: string) {
    const buttons = [...page.overlay.querySelectorAll('button')]
    // The first button whose text starts so is clicked. Where none does, nothing happens and no
    // error tells of it.
    buttons.find((button) => button.textContent?.trim().startsWith(text))?.click()
    await nextTick()
  }
  /** Turns the columns to these positions. */
  async function turn(...positions: number[]) {
    for (const [index, position] of positions.entries()) {
      // Looked up anew for every position, since turning one column may redraw those after it.
      const column = page.overlay.querySelectorAll('.wheel-column')[index]
      if (!column) throw new Error('No such column')
      // A row counts as 40 pixels: position 2 scrolls to 80.
      column.scrollTop = position * 40
      column.dispatchEvent(new Event('scroll'))
      // On the fake clock, nothing that waits for the wheel to come to rest would run by itself.
      await vi.advanceTimersByTimeAsync(200)
    }
  }
  return { open, tap, turn, outcome, events, feedback }
}

const levels = ['银卡', '金卡', '钻石'].map((name, value) => ({ name, value }))

it('opens on the chosen entry and resolves with the one that the wheel stops at', async () => {
  const { open, tap, turn, outcome } = createPicker()
  await open({ list: levels, activeItems: '金卡' })
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', levels[1])

  await open({ list: levels })
  // Position 2, counted from 0, is the third entry.
  await turn(2)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', levels[2])
})

it('passes over entries that cannot be chosen', async () => {
  const { open, tap, turn, outcome } = createPicker()
  const list = [{ name: 'a' }, { name: 'b', disabled: true }, { name: 'c' }]
  await open({ list })
  // The wheel stops at the disabled "b", and the answer is "c", the next that can be chosen.
  await turn(1)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', list[2])
})

it('resolves with an entry of the second level, and offers no empty groups', async () => {
  const { open, tap, turn, outcome } = createPicker()
  const list = [
    { name: '换货', list: [] },
    { name: '仅退款', list: [{ name: '未收到货' }] },
    { name: '退货', list: [{ name: '不喜欢' }, { name: '质量问题' }] },
  ]
  await open({ list })
  // The empty group is not drawn, so position 1 of the first column is "退货", and position 1 of the
  // second its "质量问题".
  await turn(1, 1)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', { name: '质量问题' })
})

it('knows the chosen entry by its value, and by its name only where no value is meant', async () => {
  const { open, tap, outcome } = createPicker()
  // Names and values overlap on purpose: the entry named "2" has the value "1". So "1" means that
  // entry, while "3" is nobody's value and falls back to the name.
  const list = ['1', '2', '3'].map((name, at) => ({ name, value: String(at) }))
  const chosen = async (activeItems?: string[]) => {
    await open({ list: [...list, { name: '其他' }], multiple: true, activeItems })
    await tap('确定')
    return outcome.mock.lastCall?.[1]?.map(({ name }: { name: string }) => name)
  }
  expect(await chosen(['1'])).toEqual(['2'])
  expect(await chosen(['3'])).toEqual(['3'])
})

it('confirms a wheel without entries', async () => {
  const { open, tap, outcome } = createPicker()
  await open({ list: [] })
  await tap('确定')
  // Neither resolved nor rejected: `outcome` would have been called for both.
  expect(outcome).not.toHaveBeenCalled()
})

it('resolves with the ticked entries in their order', async () => {
  const { open, tap, outcome, events } = createPicker()
  const list = [{ name: 'a', disabled: true }, { name: 'b' }, { name: 'c' }, { name: 'd' }]
  await open({ list, activeItems: ['a', 'd'], multiple: true })
  // "c" and "b" become ticked, the disabled "a" keeps its tick, and "d" loses the one it opened
  // with. The answer follows the list, not the order of the taps.
  for (const name of ['c', 'b', 'a', 'd']) await tap(name)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', [list[0], list[1], list[2]])
  expect(events.onOnChoose).toHaveBeenCalledWith([list[0], list[1], list[2]])
})

it('keeps the time and the tab of its last use', async () => {
  const { open, tap, turn, outcome } = createPicker()
  const timeTabs = [
    { key: 'yyyy-MM', title: '按月' },
    { key: 'yyyy', title: '按年' },
  ]
  await open({ time: true, timeFormat: 'yyyy-MM', timeTabs })
  // One position before 2026, so 2025. It outlasts the cancelling, and on the next opening also
  // wins over the given `time`.
  await turn(119)
  await tap('按年')
  await tap('取消')
  expect(outcome).toHaveBeenCalledWith('rejected')

  await open({ time: '2020-01', timeFormat: 'yyyy-MM', timeTabs })
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', '2025')

  // `selectTime` is stronger than what was remembered.
  await open({ time: true, timeFormat: 'yyyy-MM', selectTime: '2020-01' })
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', '2020-01')
})

it('stays open on a time outside the limit', async () => {
  const { open, tap, turn, outcome, feedback } = createPicker()
  await open({ time: true, timeFormat: 'yyyy-MM-dd', limit: { end: '2026-03-21 12:00' } })
  // Months and days count from 0 as well: 2 is March and 21 the 22nd, a day past the limit.
  await turn(120, 2, 21)
  await tap('确定')
  expect(feedback.toast).toHaveBeenCalledWith('只能在限制范围内选择')
  expect(outcome).not.toHaveBeenCalled()

  await turn(120, 2, 20)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', '2026-03-21')
})

it('fills the pair of a range once it is confirmed', async () => {
  const { open, tap, turn, outcome, feedback } = createPicker()
  const time = ['', '']
  const options = { time, timeRange: true, timeFormat: 'yyyy-MM-dd' }
  await open(options)
  // Sets the start to 20 May; the end is then set to 20 April, which comes before it.
  await turn(120, 4)
  await tap('结束时间')
  await turn(120, 3)
  await tap('确定')
  expect(feedback.toast).toHaveBeenCalledWith('开始时间不能大于结束时间')
  await tap('取消')
  expect(time).toEqual(['', ''])

  // The picker comes back on the end's tab, so this turn sets the end and leaves the start empty.
  await open(options)
  await turn(120, 5)
  await tap('确定')
  // `toBe` asks for the caller's own array, filled in place, not for a copy.
  expect(outcome.mock.lastCall?.[1]).toBe(time)
  expect(time).toEqual(['', '2026-06-20'])
})

it('opens a range on the end that it sets', async () => {
  const { open, tap, turn, outcome } = createPicker()
  const options = { timeRange: true, timeFormat: 'yyyy-MM-dd', selectTime: '2026-02-01' }
  await open({ ...options, time: ['2026-02-01', '2026-03-05'] })
  await tap('2026-03-05')
  await tap('取消')
  await open({ ...options, time: ['2026-02-01', '2026-03-05'] })
  // The end's tab is still open from the cancelled use, so 5 March becomes 5 April and the start
  // stays.
  await turn(120, 3)
  await tap('确定')
  expect(outcome).toHaveBeenCalledWith('resolved', ['2026-02-01', '2026-04-05'])
})
