import { ago, DAY, HOUR } from '../../model/clock'
import { shelvedOff, unpickedGoods } from '../../model/goods'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { postStock, stockOf } from '../../model/stock'
import { goodsOfShop } from '../shelf/records'
import { book, roomOf, roomOfShop, type Slip } from './slips'

/** The agent company's shopkeeper runs a branch too, which lacks the shop's third goods. The slips are 300201 to 300205. */
worldOpened.listen((place) => {
  const shop = shops(place)[1]
  if (!shop || place.tenant.config.app?.purpose !== 'agent') return
  const room = roomOfShop(shop.shop_id)
  const branch = roomOfShop(place.tenant.companyId + 9)
  const [first, second, third] = goodsOfShop(place, room.shopId)
  if (!first || !second || !third) return
  shops(place).push({ ...structuredClone(shop), shop_id: branch.shopId, name: '陈掌柜的小店（滨江店）' })
  shelvedOff(place).set(branch.shopId, new Set())
  unpickedGoods(place).set(branch.shopId, new Set([third.id]))

  const specIds = [...first.specs, ...second.specs].map(({ id }) => id)
  const each = (count: number) => specIds.map((specId) => ({ specId, count }))
  let lastId = shop.shop_id * 100
  const past = (days: number, draft: Pick<Slip, 'kind' | 'lines'> & Partial<Slip>) =>
    ago(place, days * DAY + 2 * HOUR, () =>
      book(place, { id: ++lastId, room, operatorId: Number(shop.user_id), ...draft }),
    )

  const opening = each(30).map((line) => ({ ...line, to: branch.holder, reason: '期初入库' }))
  ago(place, 60 * DAY, () => postStock(place, ...opening))
  past(20, { kind: 'in', lines: each(24), remark: '月初补货' })
  past(12, { kind: 'transfer', target: branch, lines: each(6), remark: '周末活动备货' })
  past(6, { kind: 'transfer', room: branch, target: room, lines: each(2).slice(0, 1) })
  past(3, { kind: 'out', lines: each(1).slice(-1), remark: '样品试用' })
  const counted = specIds.map((specId, at) => {
    const expected = stockOf(place, room.holder, specId)
    return { specId, expected, count: expected + ([2, -1][at] ?? 0) }
  })
  past(1, { kind: 'count', lines: counted })
})

/** The last digits of the others whose menus lead to a count. */
const COUNTERS: Record<string, number[]> = { dealer: [1, 4], admin: [0, 4] }

// Their last count found what the books said.
worldOpened.listen((place) => {
  const { companyId, config } = place.tenant
  for (const digit of COUNTERS[config.app?.purpose ?? ''] ?? []) {
    const operatorId = companyId + digit
    const room = roomOf({ ...place, userId: operatorId })
    const specs = goodsOfShop(place, room.shopId).flatMap((goods) => goods.specs)
    const lines = specs.slice(0, 4).map(({ id: specId }) => {
      const count = stockOf(place, room.holder, specId)
      return { specId, count, expected: count }
    })
    ago(place, 2 * DAY, () =>
      book(place, { id: operatorId * 100 + 1, kind: 'count', room, operatorId, lines }),
    )
  }
})
