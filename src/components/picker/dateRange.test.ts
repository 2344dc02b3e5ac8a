/*
 * Drives the mounted date range through `chooseTab` and its buttons. One spy receives the periods
 * as well as the show and hide events, so their order relative to each other is checked too. The
 * clock is faked because periods are counted from the current day.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import DateRange from './dateRange.vue'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-20T00:00+08:00') }))
afterEach(() => void vi.useRealTimers())

it('tells the period of a tab, and a custom one once both dates are there', async () => {
  const tell = vi.fn()
  const { element, exposed, page } = mountComponent<{ chooseTab(index: number): void }>(
    DateRange,
    freshServices().services,
    {
      props: {
        list: [
          { key: -6, title: '近7天' },
          { key: 'custom', title: '自定义' },
        ],
        onHandleClick: tell,
        onSelectShow: () => tell('show'),
        onSelectHide: () => tell('hide'),
      },
    },
  )
  async function tap(text: string) {
    const buttons = [...element.querySelectorAll('button')]
    buttons.findLast((button) => button.textContent?.trim().startsWith(text))?.click()
    await nextTick()
  }

  exposed.chooseTab(0)
  await tap('自定义')
  for (const end of ['开始时间', '结束时间']) {
    await tap(end)
    await tap('确定')
  }
  const today = '2026-03-20'
  // Confirming the start alone still tells an undefined time; the pair comes with the second
  // confirmation, before its `hide`.
  expect(tell.mock.calls.flat()).toEqual([
    { cur: -6, time: ['2026-03-14', today] },
    { cur: 'custom', time: undefined },
    'show',
    { cur: 'custom', time: undefined },
    'hide',
    'show',
    { cur: 'custom', time: [today, today] },
    'hide',
  ])

  exposed.chooseTab(0)
  vi.setSystemTime(new Date('2026-03-21T08:00+08:00'))
  emit(page, 'onShow')
  // Showing the page again recounts the chosen tab from the new day: 21 March less 6 days is 15
  // March.
  expect(tell).toHaveBeenLastCalledWith({ cur: -6, time: ['2026-03-15', '2026-03-21'] })
})
