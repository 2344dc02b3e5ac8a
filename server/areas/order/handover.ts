/*
 * Lets a seller pass an order on by placing and paying a second one for its goods. Preview and
 * create both start from quote, so the account and the contract refusal shown beforehand are the
 * ones that create works with. From there handOn prices the lines, puts the held goods back and
 * places the new order, which create then pays. As handOn neither checks the seller's right nor
 * pays, its other callers have to see to both.
 */
import { type Area, endpoint, id, json, oneOf, optional, Refusal, text } from '../../endpoint'
import { readAccount, shopAccount, userAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { unsignedRefusal } from '../../model/contracts'
import { superiorOf } from '../../model/dealers'
import { findSpec, saleObstacle } from '../../model/goods'
import { type Order, type OrderItem, paymentOf, placeOrder } from '../../model/orders'
import { pay } from '../../model/payments'
import { pools } from '../../model/pools'
import { findShop } from '../../model/shops'
import { postStock } from '../../model/stock'
import { usualPrice } from '../../model/usualPrice'
import { checkPayPassword } from '../../passwords'
import { findPerson } from '../../people'
import { toBriefLine } from './lines'
import { findOrderTo } from './rights'
import { payeeOf, type Viewer } from './roles'

// A seller hands an order on by buying its goods, for its receiver, from the superior or the company.

const KINDS = {
  transfer: { right: 'transfer', kind: 'transfer', channel: 'balance', payment: '账户余额' },
  consignment: { right: 'consign', kind: 'common', channel: 'shopBalance', payment: '店铺余额' },
} as const

/** A dealer pays the price of the own level, anybody else what the buyer pays without the own margin. */
function priceLine(seller: Viewer, { shopId }: Order, line: OrderItem) {
  const { goods, spec } = findSpec(seller, line.specId)
  // The purpose of the tenant's app decides which price rule applies, not the seller's own record.
  const isDealer = seller.tenant.config.app?.purpose === 'dealer'
  // Returned pieces are not bought again: 5 ordered and 2 returned leave 3. A dealer pays the
  // lower price, so 100 against a usual 80 gives 80, and against 120 stays 100. Anybody else pays
  // 100 less a profit of 30, which is 70, and a profit above the price gives 0.
  return {
    line,
    count: line.count - line.returned,
    price: isDealer
      ? Math.min(line.price, usualPrice(seller, shopId, spec))
      : Math.max(line.price - spec.profit, 0),
    unsupported: goods.imported ? '跨境商品不支持' : saleObstacle(seller, goods),
  }
}

/**
 * Works out prices, account and obstacles without changing anything. A missing right is refused in
 * the first line, while an unsigned contract or an unsupported line is handed back for the caller
 * to deal with.
 */
function quote(seller: Viewer, { orderId, type }: { orderId: number; type: keyof typeof KINDS }) {
  const source = findOrderTo(seller, KINDS[type].right, orderId)
  const { poolId, shopId, freight } = source
  // Lines that were returned completely have a count of 0 and drop out, so they neither cost
  // anything nor stand in the way.
  const lines = source.lines.map((line) => priceLine(seller, source, line)).filter(({ count }) => count)
  const goodsAmount = sum(lines, ({ price, count }) => price * count)
  const pool = pools(seller).find(({ id }) => id === poolId)
  // A pool with funds of its own is paid from the seller's account in that pool, and everything
  // else from the plain account. A consignment uses the shop's account in place of either.
  const own = pool?.hasFunds ? userAccount(seller.userId, 'pool', poolId) : userAccount(seller.userId)
  return {
    source,
    lines,
    goodsAmount,
    total: goodsAmount + freight,
    account: type === 'consignment' ? shopAccount(shopId) : own,
    payment: pool?.hasFunds ? `${pool.name}余额` : KINDS[type].payment,
    unsigned: unsignedRefusal(seller, pool),
  }
}

function parentOf(seller: Viewer) {
  // A seller with nobody above gets the name and phone of the shop.
  const superior = findPerson(seller, superiorOf(seller, seller.userId))
  const { name, phone } = findShop(seller)
  return superior ? { name: superior.agent?.name, phone: superior.info.phone } : { name, phone }
}

/** Buys an order's goods, for its receiver. The new order is still to be paid. */
export function handOn(
  seller: Viewer,
  source: Order,
  type: keyof typeof KINDS,
  given: { id?: number; profile?: Record<string, string> } = {},
) {
  // An absent profile falls back to that of the source. This also holds when create passes on an
  // orderProfile that was not sent, because the default applies to undefined.
  const { id, profile = source.notes.profile } = given
  const { id: sourceOrderId, poolId, delivery, freight, remark } = source
  const lines = source.lines.map((line) => priceLine(seller, source, line))
  // Putting the goods back and placing the new order belong together. Otherwise a failed order
  // would leave the goods in stock while the source still counts on them.
  return atomically(seller, () => {
    // The pieces that the order holds go over to the new one.
    for (const { line, count } of lines) {
      // The place that the source took a line from becomes the place it returns to. The new order
      // names that same place as its source, so the goods must be back before it is placed.
      const { from: to, specId } = line
      postStock(seller, { to, specId, count, reason: '转单退回', orderId: sourceOrderId })
    }
    // Used both to find the payee and to place the order, so the two cannot disagree about kind,
    // buyer or pool. A consignment becomes a common order.
    const parties = { kind: KINDS[type].kind, buyerId: seller.userId, poolId }
    return placeOrder(seller, {
      ...parties,
      id,
      payee: payeeOf(seller, parties),
      delivery,
      freight,
      remark,
      lines: lines.map(({ line, count, price }) => ({
        specId: line.specId,
        from: line.from,
        count,
        price,
        // Packaging and units count the pieces that were ordered.
        ...(!line.returned && { remark: line.remark, notes: { units: line.notes.units } }),
      })),
      notes: { sourceOrderId, profile },
    })
  })
}

const named = { orderId: id(), type: oneOf('transfer', 'consignment') }

export const endpoints: Area = {
  'POST /api/order/new/preview': endpoint({
    params: named,
    answer(call) {
      const { type } = call.params
      const { source, lines, goodsAmount, total, account, payment, unsigned } = quote(call, call.params)
      // A balance equal to the total is enough.
      const isShort = readAccount(call, account).available < total
      // An unsigned contract is reported ahead of a short balance. The refusal is part of the
      // answer and is not thrown, so the preview can still show its goods and sums.
      const error = unsigned ?? (isShort ? new Refusal(1, `${payment}不足，请先充值`) : null)
      return {
        address: source.delivery.address,
        payment,
        amtTotal: total,
        goods: lines.map(({ line, count, price, unsupported }) => ({
          ...toBriefLine(line, count),
          price,
          unsupported,
          saleUnitList: line.returned ? undefined : line.notes.units,
        })),
        bill: [
          { name: '商品金额', tips: '按供货价结算', amount: goodsAmount },
          { name: '运费', sign: '+', amount: source.freight },
        ],
        relation: { title: '关联订单', orderNo: source.no },
        parent: type === 'transfer' ? parentOf(call) : null,
        error: error && { code: error.code, msg: error.msg },
      }
    },
  }),
  'POST /api/order/new/create': endpoint({
    params: { ...named, payPassword: text(), orderProfile: optional(json<Record<string, string>>()) },
    answer(call) {
      const { type, payPassword, orderProfile } = call.params
      const { channel } = KINDS[type]
      const { source, lines, account, unsigned } = quote(call, call.params)
      // Comes before the contract and the goods are judged. Nothing has been changed up to here,
      // so each of these refusals leaves the source untouched.
      checkPayPassword(call, payPassword)
      if (unsigned) throw unsigned
      // The first line that cannot be sold stops the whole order, and its own reason becomes the
      // message.
      const obstacle = lines.find(({ unsupported }) => unsupported)?.unsupported
      if (obstacle) throw new Refusal(1, obstacle)
      // Encloses the atomic part inside handOn, so that a payment that throws does not leave an
      // unpaid order with the goods already moved.
      atomically(call, () => {
        const order = handOn(call, source, type, { profile: orderProfile })
        pay(call, paymentOf(call, order), { channel, account })
      })
    },
  }),
}
