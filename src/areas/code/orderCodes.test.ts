import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { ScannedCode } from '@/common/api/code'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { type CodeEntry, scannedTotal } from './entries'
import { isCovered, useOrderCodes } from './orderCodes'

/**
 * What `check` lays over its defaults, which are the spec 0 and one piece a code. BOTH names its
 * second spec as the text '12' while the line has the number 12, so the ids must match across
 * types.
 */
const CODES: Record<string, Partial<ScannedCode>> = {
  BOX: { specId: 7, scanCount: 10 },
  BOTH: { specId: 7, compatibleSpecId: ['12'] },
  STRAY: { specId: 99 },
}

/** An order with a line of the spec 7 and one of the spec 12. */
function openOrder(subCodesAfter = 0) {
  // One list for each check, with the serial numbers that were held at that moment.
  const checked: string[][] = []
  const { services, feedback } = freshServices({
    token: 'token',
    answers: {
      '/api/securityCode/subSn/get': () =>
        new Promise((resolve) => setTimeout(resolve, subCodesAfter, { data: { snList: [] } })),
    },
  })
  async function check(sn: string, _: unknown, held: CodeEntry[]) {
    checked.push(held.map((code) => code.sn))
    return { data: CODES[sn] ? { sn, codeId: sn, goodsId: 1, specId: 0, scanCount: 1, ...CODES[sn] } : null }
  }
  let codes!: ReturnType<typeof useOrderCodes>
  mountComponent(
    defineComponent(() => {
      codes = useOrderCodes(check)
      return () => null
    }),
    services,
  )
  // Calling it a second time empties the lines and forgets the accepted codes, as when the page
  // begins anew.
  const begin = () => codes.start([7, 12].map((spec_id) => ({ spec_id, num: 6 })))
  begin()
  return {
    begin,
    checked,
    toast: feedback.toast,
    totals: () => codes.lines.value.map(scannedTotal),
    removeFirst: (at: number) => codes.remove(codes.lines.value[at] ?? { codeList: [] }, 0),
    // With `ms` the clock moves just that far, so sub-codes that take longer are still on their
    // way afterwards. Without it, the timers run until none is left and the code is credited.
    async scan(text: string, ms?: number) {
      codes.scan(text)
      await (ms ? vi.advanceTimersByTimeAsync(ms) : vi.runAllTimersAsync())
    },
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

// STRAY belongs to neither line and adds nothing, yet it was accepted, so its second scan is told
// as a repeat. UNKNOWN is not accepted and gets the same refusal twice.
test.each([
  ['BOX', [10, 0], '二维码不能重复扫'],
  ['BOTH', [1, 1], '二维码不能重复扫'],
  ['STRAY', [0, 0], '二维码不能重复扫'],
  ['UNKNOWN', [0, 0], '产品信息不匹配'],
  ['A1-B2', [0, 0], '二维码错误'],
])('%s, scanned twice, counts %j', async (text, counts, told) => {
  const { scan, totals, toast } = openOrder()
  await scan(text)
  await scan(text)
  expect(totals()).toEqual(counts)
  expect(toast).toHaveBeenLastCalledWith(told)
})

// One code stands for one piece here. Of 6 pieces it leaves 5 open; with 5 of the 6 cancelled, 1
// is left and the line is covered.
test.each([
  [{ num: 6 }, false],
  [{ num: 6, order_partial_cancel_num: 5 }, true],
])('one code covers a line of %j: %s', (line, covers) => {
  const entry = { sn: 'A', codeValue: 'A', codeId: 1, specId: 7, scanCount: 1, subCode: [], close: true }
  expect(isCovered({ spec_id: 7, ...line, codeList: [entry] })).toBe(covers)
})

test('a code whose sub-codes are on their way is named to the next check', async () => {
  const { scan, checked } = openOrder(2000)
  await scan('BOX', 100)
  await scan('BOTH')
  await scan('STRAY')
  // BOX is named to the second check though it stands on no line yet: 100 ms have passed of the
  // 2000 its sub-codes take. By the third check both codes are credited, and BOTH appears twice
  // because it stands on two lines.
  expect(checked).toEqual([[], ['BOX'], ['BOX', 'BOTH', 'BOTH']])
})

test('a deleted code can be scanned again, and never counts twice on a line', async () => {
  const { scan, totals, removeFirst, begin } = openOrder()
  await scan('BOTH')
  // This takes the code off the line of the spec 12 and frees its value for another scan, but
  // leaves it on the line of the spec 7. The next scan must fill only the gap: 1 and 1, not 2 and
  // 1.
  removeFirst(1)
  expect(totals()).toEqual([1, 0])
  await scan('BOTH')
  expect(totals()).toEqual([1, 1])
  begin()
  await scan('BOTH')
  expect(totals()).toEqual([1, 1])
})
