// @vitest-environment node
import { expect, test } from 'vitest'
import { expectBooksInOrder, openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

/**
 * Customer 500101 is among those of seller 5001. Each test opens a place of its own, so what one
 * saves is not seen by the next.
 */
function staff() {
  const place = openPlace('admin')
  return { place, seller: { ...place, userId: 5001 }, customer_id: 500101 }
}

test('a visit that the app records shows on the radar of the owner and of the sharer', () => {
  const { place } = staff()
  const visit = { type: 'shop', times: 0, shop_id: 5002, invite_code: 'YX5001' }
  callAs({ ...place, userId: 5005 }, 'POST /api/radar/action', visit)
  // One visit has to top two lists: the shop and the invite code belong to different people.
  for (const userId of [5001, 5004])
    expect(callAs({ ...place, userId }, 'GET /api/radar/action/list', {})?.[0]).toMatchObject({
      alias: '新朋友小雅',
      desc: '访问了你的店铺',
    })
})

test('purchases are summed, and filtered by in yuan', () => {
  const { place, seller, customer_id } = staff()
  const { frequency, monetary = 0 } = callAs(seller, 'GET /api/customer/rfm', { customer_id }) ?? {}
  const find = (yuan: number) => callAs(seller, 'GET /api/customer/list', { consume_volume: String(yuan) })
  expect(frequency).toBe(3)
  // The sum is kept in cents. Asking for exactly that sum must still find the customer, and one
  // yuan more must not, which pins the bound as inclusive.
  expect(find(monetary / 100)).toContainEqual(expect.objectContaining({ customer_id }))
  expect(find(monetary / 100 + 1)).not.toContainEqual(expect.objectContaining({ customer_id }))
  expectBooksInOrder(place)
})

test("saving labels keeps the fixed one and the enterprise's, and takes a name once", () => {
  const { seller, customer_id } = staff()
  callAs(seller, 'POST /api/customer/tag/save', { customer_id, label_list: [{ name: '新' }, { name: '新' }] })
  const labels = callAs(seller, 'GET /api/customer/list', {})?.[0]?.labels
  // This customer starts with the enterprise's three labels and four of the seller's. Saving takes
  // away the seller's unnamed ones except the fixed '老客户', and the doubled '新' becomes one label.
  expect(labels?.map(({ name }) => name)).toEqual(['高价值客户', '华东区', '企业采购', '老客户', '新'])
})

test("another seller's customer is hidden, and the chat's calls need a login too", () => {
  const { place, customer_id } = staff()
  const ask = (userId: number) =>
    refusalOf(() => callAs({ ...place, userId }, 'GET /api/customer/detail_external', { customer_id }))
  // User 5004 is logged in but isn't the seller; user 0 stands for no login and must be refused
  // before any customer is looked up.
  expect([ask(5004), ask(0)]).toEqual(['客户不存在', '企业微信登录已失效'])
})

test("a seller sees the fans of a customer, but not those of another seller's", () => {
  const { place, seller, customer_id } = staff()
  // The team call goes by the user's number rather than the customer's, so it is fetched first.
  const user_id = callAs(seller, 'GET /api/customer/detail', { customer_id })?.customer_user_id ?? 0
  const ask = (userId: number) => callAs({ ...place, userId }, 'GET /api/vip/team/under_members', { user_id })
  expect(ask(5001)).toHaveProperty('members')
  expect(refusalOf(() => ask(5005))).toBe('该成员不在您的团队中')
})
