/*
 * Tests the pages that shift stock to a member: quantities that were typed, a shift whose answer
 * got lost, pools that fail to load, and choosing a member. `open` mounts the shift page with two
 * quantities already typed, over a stock that the test can change between loads. Shown again, a
 * page has to fetch the stock anew, and the tests use this to see what survives.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import ChooseSub from './choose_sub.vue'
import PickUp from './pickup_number.vue'
import Shift from './shift.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pool = (policyId: number) => ({ policyId, policyEnable: true })

const MOVE = '/api/agent/stock/move'

/** With two specs of which `stock` is held. */
async function open(stock: () => number[]) {
  // `stock` is called at each request, so a test may change its variable later. Ids are given
  // before empty specs are filtered out, so that the remaining spec keeps its id; the list then
  // comes in reverse.
  const fresh = freshServices({
    token: 'token',
    answers: {
      [MOVE]: new HttpFailure('timeout'),
      '/api/user/pay/success': {},
      '/api/app/config/template': {
        data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1 } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/policy/bank/allaccount': { data: { policyList: [pool(5), pool(6)] } },
      '/api/agent/goods/list': () => ({
        data: stock()
          .map((num, at) => ({ goods_id: 1, spec_id: at + 1, spec_name: `规格${at}`, num }))
          .filter(({ num }) => num)
          .reverse(),
      }),
    },
  })
  const { element, page } = mountComponent(Shift, fresh.services)
  await pass()
  // Looked up afresh at each call, because a reload may replace the inputs.
  const boxes = () => [...element.querySelectorAll<HTMLInputElement>('input[aria-label=数量]')]
  for (const [at, count] of ['12', '7'].entries()) {
    const box = boxes()[at] as HTMLInputElement
    box.value = count
    // Setting `value` from code fires no event, so input and blur are sent by hand to make the
    // page take the number over.
    box.dispatchEvent(new Event('input'))
    box.dispatchEvent(new Event('blur'))
    await pass()
  }
  return { ...fresh, page, boxes }
}

test('the quantities outlast a reload, also where the stock has fallen below them, but not a change of pool', async () => {
  let stock = [20, 20]
  const { services, page, boxes } = await open(() => stock)
  const shown = async () => {
    emit(page, 'onShow')
    await pass()
    return boxes().map(({ value }) => value)
  }
  expect(await shown()).toEqual(['12', '7'])
  stock = [20, 5]
  expect(await shown()).toEqual(['12', '7'])
  // What is sold out is listed no more.
  stock = [20, 0]
  // The sold-out spec is missing from the answer, yet its typed 7 must remain on the page.
  expect(await shown()).toEqual(['12', '7'])
  stock = [20, 20]
  // Another pool has stock of its own, so quantities typed for the first one no longer mean
  // anything.
  services.warehouse.setPolicy(pool(6))
  expect(await shown()).toEqual(['0', '0'])
})

test('a shift whose answer is lost is looked for in the records before the next try', async () => {
  const { services, sentTo, feedback } = await open(() => [20, 20])
  services.warehouse.shiftMember = { user_id: 2, shop_id: 8 }
  // The user declines the dialog, so the second try must not send the shift.
  feedback.modal.mockResolvedValue(false)
  for (let time = 0; time < 2; time++) {
    await tapText('移仓')
    await typePassword()
  }
  // After a timeout the goods may have been moved already; sending again could move them twice.
  // Two taps therefore make one request.
  expect(sentTo(MOVE)).toHaveLength(1)
  expect(feedback.modal.mock.lastCall?.[0].content).toContain('请先查看库存记录')
})

test('without the pools no stock is shown, as it would be that of all of them', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1 } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/policy/bank/allaccount': new HttpFailure('network'),
      '/api/agent/goods/list': { data: [{ goods_id: 1, spec_id: 1, num: 9 }] },
    },
  })
  // Both pages share one set of services, so the empty list of requests covers the first page as
  // well when the second is checked. Each must offer to load again instead of showing stock.
  for (const Page of [Shift, PickUp]) {
    const { element } = mountComponent(Page, services)
    await pass()
    expect([sentTo('/api/agent/goods/list'), element.textContent?.includes('重新加载')]).toEqual([[], true])
  }
})

test('a dealer who has got stock meanwhile can choose whom to shift it to', async () => {
  let stock: object[] = []
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/agent/goods/list': () => ({ data: stock }),
      '/api/team/junior/list': { data: [{ userId: 8, name: '陈露' }] },
    },
  })
  const { element, page } = mountComponent(ChooseSub, services)
  await pass()
  expect(element.textContent).toContain('您暂时没有云仓库存')
  // The answer reads the variable at request time, so the next load finds stock where the first
  // found none.
  stock = [{ goods_id: 1, spec_id: 1 }]
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toContain('陈露')
})
