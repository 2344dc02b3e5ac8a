/*
 * Works out a shop's bills and balances from orders and stored-value cards, keeping no list of
 * bills. The kind of account picks the payee, and billsOf gathers the orders paid to it, adding
 * card top-ups where they count. The endpoint filters and pages that list, while balanceOfKind
 * sums its pending part, so the amount not yet arrived agrees with the pending bills.
 */
import type { ShopAccountKind, ShopBalance, ShopBill } from '@/common/api/funds'
import { type Area, endpoint, oneOf, optional, Paged, paged, paging, text } from '../../endpoint'
import { type AccountKey, readAccount, shopAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { dayText, timeText } from '../../model/clock'
import { type Delivery, isPaid, isUnderWay, netOf, type Order, orders, paymentOf } from '../../model/orders'
import type { Shopper } from '../../model/purchases'
import { findOwnShop, findShop } from '../../model/shops'
import { type Movement, movementsOf } from '../storeCard/books'
import { balanceOf, type Card, cards } from '../storeCard/cards'

export const accountKind = oneOf<ShopAccountKind>('shop', 'zj', 'wx')

/**
 * Two ways of delivery share 'express', so filtering bills by it finds both. The filter takes its
 * allowed values from this table.
 */
const RECORD_TYPES: Record<Delivery['way'], string> = {
  express: 'express',
  offlineDelivery: 'express',
  selfTake: 'self_take',
  store: 'store',
  none: 'virtual',
}
/** The state of a paid stored-value bill. */
const CARD_PAID = 3
/**
 * Tried in order against the payment channel, and the first match wins. A channel that none
 * matches, such as 'balance', gives the source 'shop'.
 */
const SOURCES = [
  [/^(zj|zhongjin)/i, 'zj'],
  [/^wx/, 'wx'],
  [/^ali/, 'ali'],
] as const

/** No shop here has money at WeChat. */
export function accountOfKind(user: Shopper, kind: ShopAccountKind) {
  // No shop, or the kind 'wx', gives undefined, which the callers treat as an account with no
  // orders and zero amounts.
  const shop = findOwnShop(user)
  if (shop && kind !== 'wx') return shopAccount(shop.shop_id, kind === 'zj' ? 'zhongjin' : 'common')
}

/** The paid orders whose money the account has got, or else is still to get. */
const billedOrders = (user: Shopper, account: AccountKey | undefined, isSettled: boolean) =>
  orders(user)
    .filter(({ payee }) => payee.owner === account?.owner && payee.type === account.type)
    .filter((order) => isPaid(user, order) && (isSettled ? order.state === 'completed' : isUnderWay(order)))

/**
 * A pending order has no completion time and is dated by when it was placed, so its bill moves to
 * a later date once it completes.
 */
const timeOf = (order: Order) => order.times.completed ?? order.placedTime

export function balanceOfKind(user: Shopper, kind: ShopAccountKind = 'shop'): ShopBalance {
  const account = accountOfKind(user, kind)
  const { total = 0, available = 0 } = account ? readAccount(user, account) : {}
  const amt_not_arrived = sum(billsOf(user, kind, false), ({ amount }) => amount)
  // The available amount can fall below zero, but no less than 0 is offered for withdrawal: -50
  // becomes 0. The total is passed on as it is.
  return { amt_account: total, amt_withdraw: Math.max(available, 0), amt_not_arrived }
}

function toBill(user: Shopper, order: Order): ShopBill {
  // An order can be paid in several parts. The last one in state 'paid' names the channel, and
  // 'balance' stands in when there is none.
  const payment = paymentOf(user, order).parts.findLast(({ state }) => state === 'paid')?.channel ?? 'balance'
  return {
    orderId: order.id,
    orderNo: order.no,
    payment,
    recordType: RECORD_TYPES[order.delivery.way],
    source: SOURCES.find(([channels]) => channels.test(payment))?.[1] ?? 'shop',
    merchantName: findShop(user, order.shopId).name,
    orderState: order.state === 'completed' ? 4 : order.state === 'shipped' ? 3 : 2,
    amount: netOf(order),
    date: timeText(timeOf(order)),
  }
}

const toCardBill = (card: Card, { id, time }: Movement, amount: number): ShopBill => ({
  orderId: id,
  orderNo: `${dayText(time).replaceAll('-', '')}${id}`,
  payment: 'storeCard',
  recordType: 'store_card',
  source: 'shop',
  merchantName: card.name,
  orderState: CARD_PAID,
  amount,
  date: timeText(time),
})

/** What a customer has put on a card arrives with what they buy. The newest bills hold what is left. */
function cardBills(user: Shopper, card: Card, holderId: number): ShopBill[] {
  // Spreads the holder's present balance over their top-ups. With 70 left and top-ups of 50, 40
  // and 30, the bills are 50 and 20, and the third is dropped. This needs the movements newest
  // first.
  let left = balanceOf(user, card, holderId)
  return movementsOf(user, card, [holderId])
    .filter(({ type }) => type === 'recharge')
    .flatMap((movement) => {
      const amount = Math.min(movement.amount, left)
      left -= amount
      return amount ? toCardBill(card, movement, amount) : []
    })
}

const allCardBills = (user: Shopper) =>
  cards(user)
    .filter(({ shopId }) => shopId === findOwnShop(user)?.shop_id)
    .flatMap((card) => card.holderIds.flatMap((holderId) => cardBills(user, card, holderId)))

/** What the account has got, or else is still to get; the newest first. */
function billsOf(user: Shopper, kind: ShopAccountKind, isSettled: boolean): ShopBill[] {
  const ofOrders = billedOrders(user, accountOfKind(user, kind), isSettled).map((order) =>
    toBill(user, order),
  )
  // Top-ups are listed only as pending, and only for the kind 'shop'. What the holder spends
  // leaves the card's balance and so leaves these bills.
  const ofCards = kind === 'shop' && !isSettled ? allCardBills(user) : []
  // Dates are compared as text, which gives time order only while timeText writes the larger units
  // first. The date filter of the endpoint leans on the same form.
  return [...ofOrders, ...ofCards].sort((one, other) => other.date.localeCompare(one.date))
}

/**
 * The fixed width lets a day be compared with the start of a bill's date as plain text.
 */
const day = optional(text(/^\d{4}-\d\d-\d\d$/))

export const endpoints: Area = {
  'GET /api/shop/account/bills': endpoint({
    params: {
      ...paging,
      accountType: accountKind,
      settleState: oneOf(0, 1),
      recordType: optional(oneOf('store_card', ...Object.values(RECORD_TYPES))),
      startDate: day,
      endDate: day,
    },
    answer(call) {
      // The defaults are open bounds for text comparison: a date that starts with 2 sorts after
      // '0' and before '9'. Both given days are included, since only the first ten characters of
      // the date are compared.
      const { accountType, settleState, recordType, startDate = '0', endDate = '9' } = call.params
      const found = billsOf(call, accountType, settleState === 1)
        .filter(({ date }) => date.slice(0, 10) >= startDate && date.slice(0, 10) <= endDate)
        .filter((bill) => !recordType || bill.recordType === recordType)
      const { data: bills, total } = paged(found, call.params)
      return new Paged({ bills }, total)
    },
  }),
}
