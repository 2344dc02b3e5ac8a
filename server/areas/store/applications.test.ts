/*
 * Takes a seeded application from proof of payment to an open store, and checks what its applicant
 * then sees.
 */
import { expect, it } from 'vitest'
import { openPlace, refusal } from '../../model/testing'
import { type Errand, errandsWanted } from '../../providers'
import { callAs } from '../../testing'

/**
 * The third seeded application: ids count up from 801, and this one awaits payment.
 */
const PAYING = 803

it('opens a store once its payment is approved, for its applicant alone', () => {
  const place = openPlace('admin')
  const user = { ...place, userId: 5001 }
  const proof = { id: PAYING, tradeNo: '42', payPicture: '/proof' }
  // Returns a function, so that the same call can be run directly or handed to `toThrow`.
  const prove = (userId: number) => () => callAs({ ...place, userId }, 'POST /api/shopApply/putAudit', proof)
  expect(prove(5004)).toThrow(refusal('申请不存在'))
  // Puts the user in the first shop, so that being in the new one later is the work of the
  // approval.
  callAs(user, 'POST /api/shop/switch', { shopId: place.tenant.shops[0]?.shop_id ?? 0 })
  prove(5001)()
  // The first proof moved the application on to review, so a second one no longer finds it
  // awaiting payment.
  expect(prove(5001)).toThrow(refusal('申请状态已变更，请刷新后重试'))

  const errands: Errand[] = []
  errandsWanted.tell(place, errands)
  errands.find(({ title }) => title.startsWith('开店付款'))?.end('approve')
  // The seed's own coordinates, hence a distance of 0 and, at the end, an address that is taken.
  const there = { longitude: 120.114, latitude: 30.288 }
  const [nearest] = callAs(user, 'GET /api/shop/in_range', { ...there, visitedVirtualShop: 0 })
  expect(nearest).toMatchObject({ name: '和平广场店', distance: 0 })
  const { shop } = callAs(user, 'GET /api/home/conf', {})
  expect([shop?.name, shop?.my_shop?.shop_id]).toEqual(['和平广场店', shop?.shop_id])
  expect(callAs(user, 'GET /api/shopApply/addressValid', there).isValid).toBe(false)
})
