/*
 * Fills a newly opened world with orders of different ages. It picks the dealers' or the shops'
 * seeds, drops those whose goods the company lacks, and plants the rest from the oldest to the
 * youngest, with the clock set back for each. An order isn't given its state directly: it is
 * placed, paid, confirmed, shipped and completed through the model's own functions, as far as its
 * seed says. The stock and balance it draws on are therefore posted before they are needed.
 */
import { OUTSIDE, postMoney, userAccount } from '../../../model/accounts'
import { sum } from '../../../model/amounts'
import { ago, DAY, dayText, HOUR, MINUTE, now } from '../../../model/clock'
import { allGoods } from '../../../model/goods'
import {
  cancelOrder,
  completeOrder,
  confirmOrder,
  type LineDraft,
  type Order,
  type OrderNotes,
  type OrderState,
  paymentOf,
  placeOrder,
  shipOrder,
} from '../../../model/orders'
import { pay, type Share, settlePart } from '../../../model/payments'
import { worldOpened } from '../../../model/signal'
import { cloudStock, postStock, shelfOf } from '../../../model/stock'
import { SAMPLES } from '../../../tenants/catalogue/samples'
import type { Place } from '../../../world'
import { payeeOf } from '../roles'
import { DEALER_ORDERS } from './dealers'
import { type Seed, seedId } from './seed'
import { SHOP_ORDERS } from './shops'

/** How long ago an order was placed that has come this far. */
const AGES: Record<OrderState, number> = {
  unpaid: 0,
  waiting: 2 * HOUR,
  toShip: 20 * HOUR,
  shipped: 2 * DAY,
  completed: 8 * DAY,
  cancelled: 9 * DAY,
  expired: 10 * DAY,
  failed: 11 * DAY,
}

/**
 * An empty result makes the listener below drop the seed. Ids count from ten times the company's
 * id: for company 1000, a seed with a pool takes goods below 10004.
 */
function goodsFor(place: Place, { sample, poolId }: Seed) {
  const first = place.tenant.companyId * 10
  if (sample) return allGoods(place).filter(({ id }) => id === first + SAMPLES[sample])
  // The plain goods come before the samples, and dealers hold the first few.
  return allGoods(place).filter(({ id }) => id < first + (poolId ? 4 : SAMPLES.properties))
}

function activityNotes({ tenant }: Place, { kind, sample }: Seed): OrderNotes | undefined {
  // The same offset finds the goods, but there it is added to ten times the company's id.
  const id = sample ? tenant.companyId + SAMPLES[sample] : 0
  if (kind === 'group') return { group: { groupId: id, ogId: 0 } }
  if (kind === 'over_group') return { overGroup: { marketId: id, ogId: 0 } }
  if (kind === 'crowd') return { crowd: { id, supportType: 'all' } }
}

/** Its pieces are bought in first, so that the stock on sale stays as it was. */
function stockLines(place: Place, seed: Seed, number: number, buyerId: number) {
  const choice = goodsFor(place, seed)
  const lines: (LineDraft & { freight: number })[] = []
  for (const [at, { count = at + 1, remark, ...notes }] of (
    seed.lines ?? (seed.sample ? [{}] : [{}, {}])
  ).entries()) {
    // Successive lines take successive goods, and the order's number shifts the start: of four
    // goods, number 63 takes indexes 3 and 0. An empty choice gives NaN, so no goods are found and
    // the line is skipped.
    const goods = choice[(number + at) % choice.length]
    const specId = goods?.specs[0]?.id
    if (!goods || !specId) continue
    const from =
      seed.kind === 'agent'
        ? cloudStock(buyerId, seed.poolId)
        : shelfOf(place, place.tenant.companyId + (seed.shop ?? 2), goods)
    postStock(place, { to: from, specId, count, reason: '采购入库' })
    // A present of 2 isn't free: like plain goods, it gets no price here.
    const price = notes.present === 1 ? 0 : undefined
    lines.push({ specId, count, remark, notes, from, price, freight: goods.freight })
  }
  return lines
}

function placeSeed(place: Place, seed: Seed, number: number): Order {
  const { companyId, people } = place.tenant
  const { buyer = 1, shop = 2, way = 'express', kind, poolId, discount, remark, isOnCredit } = seed
  const buyerId = companyId + buyer
  // The order doesn't exist yet, so its superior, if the seed names one, is read from the seed's
  // notes.
  const payee = seed.payee ?? payeeOf(place, { kind, buyerId, poolId, notes: seed.notes })
  const { nickname = '', phone = '' } = people.find(({ info }) => info.user_id === buyerId)?.info ?? {}
  const home = people[0]?.addresses[buyer === 1 ? 0 : 1]
  const isSent = way !== 'none' && way !== 'selfTake'
  const day = dayText(now(place) + 2 * DAY)
  const lines = stockLines(place, seed, number, buyerId)
  // Seeds are shared constants, while later steps write to an order's notes: the clone keeps those
  // changes out of the seed. On the same key, the seed's notes win over the activity's.
  return placeOrder(place, {
    id: seedId(place, number),
    buyerId,
    shopId: companyId + shop,
    kind,
    poolId,
    discount,
    remark,
    isOnCredit,
    payee,
    lines,
    notes: {
      ...activityNotes(place, seed),
      ...structuredClone(seed.notes),
      guides: seed.guides?.map((digit) => companyId + digit),
    },
    freight: isSent ? sum(lines, ({ freight }) => freight) : 0,
    delivery: {
      way,
      ...(isSent ? { address: home && { ...home, name: nickname, phone } } : { phone }),
      ...(['selfTake', 'store'].includes(way) && { slot: { start: `${day} 17:00`, end: '19:00' } }),
    },
  })
}

/** The balance is topped up first, so that it ends as it was. */
function sharesOf(
  place: Place,
  { buyerId }: Order,
  { channel = 'wxpay', fromBalance: amount }: Seed,
): Share[] {
  if (!amount) return [{ channel }]
  postMoney(place, { from: OUTSIDE, to: userAccount(buyerId), amount, reason: '充值' })
  return [{ channel: 'balance', amount }, { channel }]
}

function bringForward(place: Place, order: Order, seed: Seed) {
  const { state, channel, isOnCredit } = seed
  // Hours count from the placing, not from the step before, so the seed's age has to cover its
  // last step: 70 minutes are enough for a confirmation at one hour.
  const later = (hours: number, act: () => void) => ago(place, -hours * HOUR, act)
  // These two leave before any payment is made, whereas a failed order is paid first and cancelled
  // a day later.
  if (state === 'cancelled' || state === 'expired') return later(0.5, () => cancelOrder(place, order, state))
  if (state === 'unpaid' && !channel) return
  const payment = paymentOf(place, order)
  const part = isOnCredit ? undefined : pay(place, payment, ...sharesOf(place, order, seed))
  if (part) settlePart(place, payment, part, state === 'unpaid' ? 'cancelled' : 'paid')
  if (state === 'failed') return later(24, () => cancelOrder(place, order, state))
  if (order.state === 'waiting' && state !== 'waiting') later(1, () => confirmOrder(place, order))
  if (order.state === state) return
  // A completed order without an address, such as one for self pickup, goes straight to
  // completion.
  if (order.delivery.address || state === 'shipped') later(5, () => shipOrder(place, order))
  if (state === 'completed') later(50, () => completeOrder(place, order))
}

/** Places an order now, and takes it through the days that its state needs. */
export function plantOrder(place: Place, seed: Seed, number: number): Order {
  const order = placeSeed(place, seed, number)
  bringForward(place, order, seed)
  return order
}

// Beside the main user's usual orders: some of every type and state, for every role.
worldOpened.listen((place) => {
  const seeds = place.tenant.config.app?.purpose === 'dealer' ? DEALER_ORDERS : SHOP_ORDERS
  // The last digit adds minutes to the usual age: number 64 was placed 8 days and 4 minutes ago.
  const dated = Object.entries(seeds)
    .filter(([, seed]) => goodsFor(place, seed).length)
    .map(([key, seed]) => ({
      seed,
      number: Number(key),
      age: seed.age ?? AGES[seed.state] + (Number(key) % 10) * MINUTE,
    }))
    .sort((a, b) => b.age - a.age)
  for (const { seed, number, age } of dated)
    ago(place, age, () => {
      const order = plantOrder(place, seed, number)
      // This comes after all the steps above, though the clock then stands one hour after the
      // placing.
      ago(place, -HOUR, () => seed.also?.(place, order))
    })
})
