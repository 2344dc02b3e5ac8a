/*
 * Mounts the pick-up page with two pools, of which the chosen one, 5, has no stock and 6 has some.
 * It follows pool 6 from the stock request through the page to the checkout line, and checks that
 * the dealer's own choice is left alone.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import PickUp from './pickup_number.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('stock is picked up from the pool that has some, and the dealer goes on buying in the chosen one', async () => {
  const pool = (policyId: number, hasStock: 0 | 1) => ({
    policyId,
    hasStock,
    policyEnable: 1,
    policyName: `政策${policyId}`,
  })
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1 } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/policy/bank/allaccount': { data: { policyList: [pool(5, 0), pool(6, 1)] } },
      '/api/agent/goods/list': { data: [{ goods_id: 1, spec_id: 11, goods_name: '面膜', num: 9 }] },
    },
  })
  const { element } = mountComponent(PickUp, services)
  // The request itself is returned, so its headers can show which pool the stock was asked for.
  const listed = await vi.waitUntil(() => sent.find(({ path }) => path === '/api/agent/goods/list'))
  expect(listed.headers).toMatchObject({ 'x-policy': '6' })
  const more = await vi.waitUntil(() => element.querySelector<HTMLElement>('[aria-label="增加"]'))
  expect(element.querySelector('.pools-now')?.textContent).toContain('政策6')
  more.click()
  await tapText('立即提货')
  // The pool travels inside the checkout line, since the shared choice still names another one.
  expect(services.store.nowList).toMatchObject([{ num: 1, _specilObj: { policy_id: 6 } }])
  // Picking up from pool 6 must not switch the pool that later purchases use.
  expect(services.warehouse.policy?.policyId).toBe(5)
})
