/*
 * Mounts the two components that offer presents and checks what taps and typing do to the ticks
 * and quantities. The entries are built as a reactive list and handed to the component, and the
 * outcome is read from that same list afterwards. The clock is faked around each test, so time
 * moves only when a test lets it pass.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { PresentEntry } from '@/common/api/market'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ChooseGoods from './component/chooseGoods.vue'
import PresentGoods from './component/presentGoods.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** An entry a letter: x ticked, o not, s sold out. */
const entriesOf = (marks: string) =>
  reactive(
    [...marks].map(
      (mark, at): PresentEntry => ({
        goods_id: at,
        goods_name: `赠品${at}`,
        num: 2,
        _specs: [],
        is_present: true,
        _disabled: null,
        spec: { spec_id: at, price: 0, n_available: mark === 's' ? 0 : 5 },
        _check: mark === 'x',
      }),
    ),
  )
/**
 * Sold-out entries come back as 'o' too, which is why the row that starts as 'ss' ends as 'oo'.
 */
const marksOf = (list: PresentEntry[]) => list.map(({ _check }) => (_check ? 'x' : 'o')).join('')

// Taps count from 0. With 'present' a tap on 1 moves the single tick from 'xo' to 'ox', and a tap
// on the ticked one leaves it; with 'present_gap' that tap takes the tick off. Confirming without
// a tick is held back in 'os', where one could still be chosen, but goes through in 'ss', where
// none can.
test.each([
  ['present', false, 'xo', 1, 'ox', true],
  ['present', false, 'xo', 0, 'xo', true],
  ['present', true, 'oo', 1, 'ox', true],
  ['present', false, 'os', 1, 'oo', false],
  ['present', false, 'ss', 1, 'oo', true],
  ['present_gap', false, 'xo', 0, 'oo', true],
  ['present_gap', true, 'xo', 1, 'xx', true],
] as const)(
  '%s, several %s: %s with a tap on %i is %s',
  async (market_type, multiple, marks, at, then, closes) => {
    const { exposed, element } = mountComponent<InstanceType<typeof ChooseGoods>>(
      ChooseGoods,
      freshServices().services,
    )
    const list = entriesOf(marks)
    // Not awaited, because the 'os' row expects it to be still unsettled after the confirm, and
    // the test would hang.
    const answer = exposed.show({ market_type, multiple, list })
    await pass()
    element.querySelectorAll('li')[at]?.click()
    await tapText('确定')
    expect(marksOf(list)).toBe(then)
    expect(answer.state()).toBe(closes ? 'resolved' : 'notyet')
  },
)

test('in the checkout a second add-on goods takes the place of the first', async () => {
  const list = entriesOf('xo')
  // Vue turns an event named onChange into the listener prop onOnChange, hence the doubled "on".
  const props = { market_type: 'present_gap', present: { present_all_num: 2, list }, onOnChange: vi.fn() }
  mountComponent(PresentGoods, freshServices().services, { props })
  await tapText('增加')
  expect(list).toMatchObject([
    { _check: false, num: 0 },
    { _check: true, num: 1 },
  ])
  expect(props.onOnChange).toHaveBeenCalledOnce()
})

test.each(['order', 'cart'] as const)(
  'more add-on goods than are allowed cannot be typed in the %s',
  async (source) => {
    const list = entriesOf('x')
    const props = { market_type: 'present_gap', source, present: { present_all_num: 3, list } }
    const { element } = mountComponent(PresentGoods, freshServices().services, { props })
    const field = element.querySelector('input') as HTMLInputElement
    // Setting the value from code fires no event, so input and blur are sent by hand. The 40 is
    // then cut to present_all_num, 3.
    field.value = '40'
    field.dispatchEvent(new Event('input'))
    field.dispatchEvent(new Event('blur'))
    expect(list).toMatchObject([{ _check: true, num: 3 }])
  },
)

test('in the cart an add-on goods counted down to none starts again at the most', async () => {
  const list = entriesOf('x')
  const props = { market_type: 'present_gap', source: 'cart', present: { present_all_num: 2, list } }
  mountComponent(PresentGoods, freshServices().services, { props })
  // From 2 the taps lead to 1 and then to none, which unticks the entry and puts num back to 2.
  await tapText('减少')
  await tapText('减少')
  expect(list).toMatchObject([{ _check: false, num: 2 }])
})
