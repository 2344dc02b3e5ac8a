import { expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import PickUp from './pickup_number.vue'

test('picking up from another pool leaves the one in which the dealer buys', async () => {
  const pool = (policyId: number, hasStock: 0 | 1) => ({ policyId, hasStock, policyEnable: 1 })
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1 } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/policy/bank/allaccount': { data: { policyList: [pool(5, 0), pool(6, 1)] } },
      '/api/agent/goods/list': { data: [] },
    },
  })
  const { page } = mountComponent(PickUp, services)
  const listed = await vi.waitUntil(() => sent.find(({ path }) => path === '/api/agent/goods/list'))
  expect(listed.headers).toMatchObject({ 'x-policy': '6' })
  emit(page, 'onUnload')
  expect(services.warehouse.policy?.policyId).toBe(5)
})
