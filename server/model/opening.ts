import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { companyAccount, OUTSIDE, postMoney, shopAccount, sortFlows, userAccount } from './accounts'
import { activities } from './activities'
import { sum } from './amounts'
import { atomically } from './atomically'
import { addToCart, type CartType } from './carts'
import { ago, DAY, HOUR, MINUTE, now } from './clock'
import { allGoods, isInShop } from './goods'
import { cancelOrder, completeOrder, type OrderState, paymentOf, placeOrder, shipOrder } from './orders'
import { pay, settlePart } from './payments'
import { promotions } from './promotions'
import { currentShop, findOwnShop, shops } from './shops'
import { timePassed, worldOpened } from './signal'
import { cloudStock, keepsOwnStock, localStock, postStock, shopStock } from './stock'

function bringStock(place: Place) {
  for (const { shopId, specs } of allGoods(place))
    for (const { id: specId } of specs) {
      const count = place.tenant.stock[specId] ?? 0
      postStock(place, { to: shopStock(shopId), specId, count, reason: '期初入库' })
    }
}

/** What a shop begins with that keeps its own stock: a few of each of the company's goods. */
export function fillShelves(place: Place, shopId: number) {
  const own = allGoods(place).filter((goods) => isInShop(place, shopId, goods) && !goods.isVirtual)
  for (const [at, { id: specId }] of own.flatMap(({ specs }) => specs).entries())
    postStock(place, { to: shopStock(shopId), specId, count: 6 + ((at * 17) % 60), reason: '期初入库' })
}

function bringSchedule(place: Place) {
  const schedule = place.tenant.schedule(now(place))
  activities(place).push(...schedule.activities)
  promotions(place).push(...schedule.promotions)
  for (const goods of allGoods(place)) Object.assign(goods, schedule.goods[goods.id])
}

/** Active dealers hold the first few goods in each pool that has stock. */
function bringDealersStock(place: Place) {
  const { people, pools } = place.tenant
  const reason = '期初入库'
  for (const { info } of people.filter(({ agent }) => agent?.activated))
    for (const [at, pool] of pools.filter(({ hasStock }) => hasStock).entries())
      for (const [index, specId] of firstSpecs(place, at * 3, 4).entries())
        postStock(
          place,
          { to: cloudStock(info.user_id, pool.id), specId, count: 120 - 24 * index, reason },
          { to: localStock(info.user_id), specId, count: 6 * Math.max(index, 1), reason },
        )
}

function bringFunds(place: Place) {
  for (const { userId, type, poolId, amount } of place.tenant.funds) {
    const shop = type === 'shop' ? findOwnShop({ ...place, userId }) : undefined
    const to = type === 'shop' ? shopAccount(shop?.shop_id ?? 0) : userAccount(userId, type, poolId)
    const from = type === 'points' ? companyAccount('points') : OUTSIDE
    postMoney(place, { from, to, amount, reason: '期初余额' })
  }
}

/** The main user has a few goods in each of the company's carts. */
function fillCarts(place: Place, userId: number) {
  const { config, pools } = place.tenant
  const shopId = currentShop({ ...place, userId }).shop_id
  const types: CartType[] = config.app?.purpose === 'dealer' ? ['purchase', 'reserve'] : ['default']
  const carts = types.flatMap((type) => [0, ...pools.map(({ id }) => id)].map((poolId) => ({ type, poolId })))
  for (const [at, cart] of carts.entries())
    for (const [index, specId] of firstSpecs(place, at, 3).entries())
      addToCart(place, { userId, ...cart }, { shopId, specId, count: index + 1 })
}

const firstSpecs = (place: Place, start: number, count: number) =>
  allGoods(place)
    .slice(start, start + count)
    .flatMap(({ specs }) => specs[0]?.id ?? [])

/** The main user's orders, the newest first. Their ids are the user's, times 100, plus their place here. */
const ORDERS: OrderState[] = ['unpaid', 'toShip', 'toShip', 'shipped', 'completed', 'completed', 'cancelled']

function placeUsualOrder(place: Place, buyerId: number, index: number) {
  const state = ORDERS[index]
  const lines = firstSpecs(place, index, 1 + (index % 2)).map((specId, at) => ({ specId, count: at + 1 }))
  const ordered = allGoods(place).slice(index, index + lines.length)
  const order = placeOrder(place, {
    id: buyerId * 100 + index,
    buyerId,
    // Every other one comes from the shop of the user who has one.
    shopId: shops(place)[index % 2]?.shop_id,
    lines,
    freight: sum(ordered, ({ freight }) => freight),
    delivery: { way: 'express', address: place.tenant.people[0]?.addresses[0] },
  })
  if (state === 'unpaid') return
  if (state === 'cancelled') return cancelOrder(place, order)
  const payment = paymentOf(place, order)
  const part = pay(place, payment, { channel: 'wxpay' })
  if (part) settlePart(place, payment, part, 'paid')
  if (state !== 'toShip') ago(place, -5 * HOUR, () => shipOrder(place, order))
  if (state === 'completed') ago(place, -26 * HOUR, () => completeOrder(place, order))
}

/** Brings the company's seeds in through the model's own operations, so that every figure has its log. */
function open(place: Place) {
  const userId = place.tenant.people[0]?.info.user_id ?? 0
  ago(place, 90 * DAY, () => {
    bringStock(place)
    const second = shops(place)[1]
    if (second && keepsOwnStock(place)) fillShelves(place, second.shop_id)
    bringDealersStock(place)
    bringFunds(place)
  })
  bringSchedule(place)
  fillCarts(place, userId)
  for (const index of [...ORDERS.keys()].reverse())
    ago(place, index * 31 * HOUR + 5 * MINUTE, () => placeUsualOrder(place, userId, index))
  worldOpened.tell(place)
  sortFlows(place)
}

const progress = memory(() => ({ isOpen: false }))

/** Whoever asks first has done nothing wrong, so a seed that is refused is no refusal but a fault of the server. */
function openWithoutRefusal(place: Place) {
  try {
    open(place)
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason
    const error = new Error(`A seed of ${place.tenant.code} was refused: ${reason.msg}`)
    error.stack = `${error.message}\n${reason.stack}`
    throw error
  }
}

/** Brings a company's world up to the moment. The server does so before each request. */
export function catchUp(place: Place) {
  if (!progress(place).isOpen)
    atomically(place, () => {
      openWithoutRefusal(place)
      progress(place).isOpen = true
    })
  timePassed.tell(place)
}
