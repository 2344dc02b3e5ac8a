import { beforeEach, expect, test } from 'vitest'
import { sum } from '../../model/amounts'
import { holdings, shopStock, stockOf } from '../../model/stock'
import { openPlace, refusal, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import type { Place } from '../../world'
import { goodsOfShop } from '../shelf/records'

const [SHOP, BRANCH] = [3002, 3009]
let owner: Place & { userId: number }
beforeEach(() => {
  owner = { ...openPlace('agent'), userId: 3004 }
})

function line(at: number, num: number) {
  const goods = goodsOfShop(owner, SHOP)[at]
  const specs = [{ specId: goods?.specs[0]?.id ?? 0, num }]
  return { goodsId: goods?.id ?? 0, specs, details: specs }
}
const held = (shopId: number, at = 0) => stockOf(owner, shopStock(shopId), line(at, 0).specs[0]?.specId ?? 0)
const newest = () => callAs(owner, 'GET /api/stock/change_log/list', {})[0]

test('counts, batches and transfers are in a log that sums to the stock', () => {
  const inBranch = held(BRANCH)
  callAs(owner, 'POST /api/stock/count/add', { countType: 1, items: [line(0, 10)] })
  callAs(owner, 'POST /api/stock/count/add', { countType: 1, items: [line(0, 10)] })
  expect(newest()).toMatchObject({ changeType: 'count', cntInc: 0, cntDec: 0 })
  callAs(owner, 'POST /api/stock/batch/update', { type: 0, items: [line(0, 5)] })
  callAs(owner, 'POST /api/stock/batch/update', { type: 1, items: [line(0, 3)] })
  callAs(owner, 'POST /api/stock/transfer/add', { toShopId: BRANCH, items: [line(0, 4)] })
  expect(newest()).toMatchObject({ changeType: 'transfer_out', cntDec: 4 })
  expect([held(SHOP), held(BRANCH)]).toEqual([8, inBranch + 4])

  const { increaseNum = 0, decreaseNum = 0 } = callAs(owner, 'GET /api/stock/change_log/statistic', {})
  expect(increaseNum - decreaseNum).toBe(sum(holdings(owner, shopStock(SHOP)), ({ count }) => count))
})

test.each([9999, -1, 0, 1.5])('a batch out with a line of %d books nothing', (num) => {
  const before = [held(SHOP), newest()]
  const items = [line(0, 1), line(1, num)]
  expect(refusalOf(() => callAs(owner, 'POST /api/stock/batch/update', { type: 1, items }))).toBeDefined()
  expect([held(SHOP), newest()]).toEqual(before)
})

test("a transfer goes only to a shop of the user's that has the goods, and strangers see none", () => {
  const transfer = (toShopId: number, at: number) => () =>
    callAs(owner, 'POST /api/stock/transfer/add', { toShopId, items: [line(at, 1)] })
  expect(transfer(3001, 0)).toThrow(refusal('无权操作该店铺'))
  expect(refusalOf(transfer(BRANCH, 2))).toContain('门店无此商品')
  const [{ transferId = 0 } = {}] = callAs(owner, 'GET /api/stock/transfer/list', { type: 'out' })
  expect(() => callAs({ ...owner, userId: 3003 }, 'GET /api/stock/transfer/detail', { transferId })).toThrow(
    refusal('调拨记录不存在'),
  )
})

test("a count and its change are the shop's own", () => {
  const { logId = 0, countId = 0 } = newest() ?? {}
  const neighbour = { ...owner, userId: 3000 }
  expect(() => callAs(neighbour, 'GET /api/stock/count/item/list', { countId })).toThrow(
    refusal('盘点记录不存在'),
  )
  expect(() => callAs(neighbour, 'GET /api/stock/change_log/detail', { logId })).toThrow(
    refusal('库存记录不存在'),
  )
})

test('what a dealer books in is on their sheet', () => {
  const dealer = { ...openPlace('dealer'), userId: 2004 }
  const first = () =>
    callAs(dealer, 'GET /api/shop/goods/list', {
      state: 'in_sale',
      shop_id: 2002,
      is_agent: 1,
      needSpecs: true,
      stock_type: 'local',
    })[0]
  const { goodsId = 0, nAvailable = 0, specs } = first() ?? {}
  const details = [{ specId: specs?.[0]?.specId ?? 0, num: 5 }]
  callAs(dealer, 'POST /api/stock/batch/update', { type: 0, items: [{ goodsId, details }] })
  expect(first()?.nAvailable).toBe(nAvailable + 5)
})

test('a spec that was deleted during a count is named, and gets no stock', () => {
  const goods = goodsOfShop(owner, SHOP)[0]
  const items = [line(0, 10)]
  const [spec] = goods?.specs ?? []
  Object.assign(goods ?? {}, { specs: [], formerSpecs: [spec] })
  expect(refusalOf(() => callAs(owner, 'POST /api/stock/count/add', { countType: 1, items }))).toContain(
    `“${spec?.name}”已删除`,
  )
})
