/*
 * Checks which buttons an order's card offers, and in which order, for each kind of viewer.
 */
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/common/api/order'
import { cardButtons } from './card'

const mine = { order: { multiDelivery: true }, detail: { showComment: true } }
/**
 * An order that its seller can ship both ways; the rows below change one or two fields of it.
 */
const toShip: Partial<OrderRecord> = { user: { is_seller: 1 }, cw_deliverable: 1, deliverable: 1 }

// No row passes `secondsLeft`, so pay state 1 reads as expired and gives no button, while state 2
// needs no countdown. A viewer `other` sees no shipping record even in state 4.
test.each<[string, Partial<OrderRecord>, string[]]>([
  ['seller', toShip, ['云仓发货', '本地发货']],
  ['seller', { ...toShip, consigned: 1 }, ['已代发']],
  ['seller', { ...toShip, user: { is_seller: 0 } }, []],
  ['next', { ...toShip, order_type: 'reserve', order_state: 4 }, []],
  ['transfer', { ...toShip, order_type: 'transfer', deliverable: 0 }, ['转单记录', '云仓发货']],
  ['me', { order_state: 1, pay_state: 1 }, []],
  ['me', { order_state: 1, pay_state: 2 }, ['去支付']],
  ['me', { order_state: 1, pay_state: 2, payment: 'offline' }, []],
  ['other', { order_state: 1, pay_state: 2 }, []],
  ['me', { order_state: 4, remark_state: 0 }, ['发货记录', '去评价']],
  ['other', { order_state: 4 }, []],
  ['me', { remark_state: 1 }, ['去追评']],
  ['me', { remark_state: 2 }, []],
])('%s sees on %j the buttons %j', (whose, order, texts) => {
  expect(cardButtons({ order: { order_id: 1, ...order }, whose, mine }).map(({ text }) => text)).toEqual(
    texts,
  )
})
