/*
 * Checks where a goods is bought, meaning which policy pool and which cart serve it, given the
 * goods' own limits and what the dealer has chosen and may use. Each case loads the pools first,
 * since the choice is checked against them. The table covers placeOf; the last test follows
 * choosePlace through a reload and later picks.
 */
import { expect, test } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import type { HomeConfig } from '../api/home'
import { choosePlace, placeOf, type SoldAt, STOCKS } from './buyingPlace'

/**
 * Pools 5 and 6 are open and 7 is closed; 8, used below, is not in the list.
 */
const pools = [5, 6, 7].map((policyId) => ({ policyId, policyEnable: policyId === 7 ? 0 : 1 }) as const)
const dealer: HomeConfig = { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1, showBtn: 1 } } }

// Pool 5 is the stored choice, so [5, 'purchase'] means that the goods changed nothing.
test.each<[string, SoldAt, HomeConfig, unknown[]]>([
  ['the other pool and stock that sell it', { policy_id: 6, stock_type: 'cloud' }, dealer, [6, 'reserve']],
  ['its stock only', { stock_type: 'cloud' }, dealer, [5, 'reserve']],
  ['the chosen ones, where both sell it', { policy_id: null, stock_type: 'all' }, dealer, [5, 'purchase']],
  ['no pool that is closed to the dealer', { policy_id: 7 }, dealer, [5, 'purchase']],
  ['no pool that the dealer has no part in', { policy_id: 8 }, dealer, [5, 'purchase']],
  [
    'no cloud that is closed to the dealer',
    { policy_id: 6, stock_type: 'cloud' },
    { ...dealer, mine: { warehouse: { hasPolicy: 1, showBtn: 0 } } },
    [6, 'purchase'],
  ],
  [
    "a consumer's only cart",
    { stock_type: 'cloud' },
    { ...dealer, app: { purpose: 'commission' } },
    [5, 'default'],
  ],
])('a goods is bought in %s', async (_, goods, config, place) => {
  const { services } = freshServices({
    token: 'token',
    stored: { policy_id: 5 },
    answers: { '/api/policy/bank/allaccount': { data: { policyList: pools } } },
  })
  services.store.homeConfig = config
  await services.warehouse.getPolicy()
  const { policyId, cart_type } = placeOf(goods, services)
  expect([policyId, cart_type]).toEqual(place)
})

test('the stock that a goods has brought ends when the dealer picks another pool, also after a reload', async () => {
  const { services } = freshServices({
    token: 'token',
    stored: { policy_id: 5 },
    answers: { '/api/policy/bank/allaccount': { data: { policyList: pools } } },
  })
  const { store, warehouse } = services
  store.homeConfig = dealer
  await warehouse.getPolicy()
  const pick = (id: number) =>
    warehouse.setPolicy(warehouse.policyList?.find(({ policyId }) => policyId === id) ?? null)

  choosePlace({ ...STOCKS.cloud, policyId: 6 }, services)
  // Reading the choices and the list again plays the reload; the pool and stock brought by the
  // goods must outlast it.
  warehouse.readChoices()
  await warehouse.getPolicyList(true)
  expect([warehouse.policy?.policyId, store.cart_type]).toEqual([6, 'reserve'])
  pick(5)
  expect(store.cart_type).toBe('purchase')

  // This time the dealer has picked the stock himself, so changing the pool must not reset it to
  // 'purchase'.
  warehouse.setDHType('online')
  pick(6)
  expect(store.cart_type).toBe('reserve')
})
