import { DAY, MINUTE } from '../../../model/clock'
import { type Order, paymentOf } from '../../../model/orders'
import { pay, settlePart } from '../../../model/payments'
import { localStock, postStock } from '../../../model/stock'
import type { Place } from '../../../world'
import { handOn } from '../handover'
import { sellerOf } from '../roles'
import type { Seed, Seeds } from './seed'
import { seedId } from './seed'

const POOL = 501

const units = [
  { num: 2, unit: '箱', convert_unit: '件' },
  { num: 3, unit: '件' },
]

/** The main user orders from the top dealer. */
const own = (kind: Seed['kind'], state: Seed['state'], more?: Partial<Seed>): Seed => ({
  kind,
  state,
  poolId: POOL,
  channel: 'zhongjin',
  ...more,
})

/** One of the main user's team orders from the main user. */
const members = (kind: Seed['kind'], state: Seed['state'], more?: Partial<Seed>): Seed =>
  own(kind, state, { buyer: 7, notes: { superiorId: 2001, ...more?.notes }, lines: more?.lines })

/** The main user has handed it on to the top dealer, by an order with this number. */
const passOn =
  (number: number): Seed['also'] =>
  (place, source) => {
    const seller = { ...place, userId: place.tenant.companyId + 1 }
    const payment = paymentOf(place, handOn(seller, source, 'transfer', { id: seedId(place, number) }))
    const part = pay(place, payment, { channel: 'zhongjin' })
    if (part) settlePart(place, payment, part, 'paid')
  }

/** Its seller has enough at home to ship it. */
function fillSellersHome(place: Place, order: Order) {
  const to = localStock(sellerOf(place, order))
  for (const { specId, count } of order.lines) postStock(place, { to, specId, count, reason: '采购入库' })
}

/** A dealer further down the team has bought from the superior. */
const further = (buyer: number, superiorId: number) =>
  own('purchase', 'completed', { buyer, channel: 'wxpay', notes: { superiorId }, lines: [{ count: 24 }] })

/** Orders along the dealers' channel. The numbers from 85 on are those of the after-sales. */
export const DEALER_ORDERS: Seeds = {
  60: own('purchase', 'unpaid', { channel: 'alipayH5' }),
  61: own('purchase', 'waiting', {
    discount: 20_000,
    lines: [{ count: 27, units, remark: '整箱发货' }, {}],
    also: fillSellersHome,
  }),
  62: own('purchase', 'toShip', { notes: { isBeingChanged: true } }),
  63: own('purchase', 'shipped', { notes: { stockShopId: 2001 } }),
  64: own('purchase', 'completed'),
  65: own('purchase', 'cancelled'),
  66: own('reserve', 'waiting', { way: 'none' }),
  67: own('reserve', 'completed', { way: 'none' }),
  68: own('agent', 'waiting', { shop: 1, age: 0 }),
  69: own('agent', 'shipped', { shop: 1 }),

  70: members('purchase', 'waiting'),
  71: members('purchase', 'toShip', { notes: { profile: { dock: '东门 2 号月台', costCentre: 'HZ-07' } } }),
  72: members('purchase', 'shipped'),
  73: members('purchase', 'completed'),
  74: { ...members('reserve', 'waiting'), way: 'none' },
  75: { ...members('reserve', 'waiting', { lines: [{ count: 500 }, { count: 300 }] }), way: 'none' },
  76: { ...members('purchase', 'toShip'), also: passOn(77) },

  80: { state: 'toShip', buyer: 7 },
  81: { state: 'toShip', buyer: 7, way: 'selfTake' },
  82: { state: 'completed', buyer: 3 },
  // The top dealer hasn't signed this pool's contract, and can't hand the order on.
  84: own('purchase', 'toShip', { poolId: 505, channel: 'wxpay' }),

  54: { ...further(12, 2001), state: 'toShip', age: 70 * MINUTE },
  55: { ...further(14, 2011), age: 4 * DAY },
  56: { ...further(15, 2011), age: 18 * DAY },
  57: { ...further(17, 2014), age: 9 * DAY },
  58: { ...further(16, 2012), age: 40 * DAY },
}
