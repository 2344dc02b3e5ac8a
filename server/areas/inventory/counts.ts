import type { BookedGoods } from '@/common/api/inventory'
import {
  type Area,
  endpoint,
  id,
  json,
  listOf,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { timeText } from '../../model/clock'
import { findCode } from '../../model/codes'
import { findSpec, isInShop } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import type { Place } from '../../world'
import { toShopGoods } from '../shelf/records'
import {
  book,
  byGoods,
  figuresOf,
  nameOf,
  type Room,
  readLines,
  roomOf,
  type Slip,
  type SlipLine,
  slips,
} from './slips'

const items = listOf(json<BookedGoods>())

const linesOf = (place: Place, room: Room, given: BookedGoods[]) =>
  readLines(
    place,
    room,
    given.map(({ goodsId, details }) => [goodsId, details]),
  )

/** What is sold and not yet shipped is counted too, and can't be missing. */
function withExpected(place: Place, { shopId, holder }: Room, line: SlipLine): SlipLine {
  const { goods } = findSpec(place, line.specId)
  const { totalStockNum = 0, nAvailable = 0 } =
    toShopGoods(place, shopId, goods, holder).specs.find(({ specId }) => specId === line.specId) ?? {}
  const unshipped = totalStockNum - nAvailable
  if (line.count < unshipped) throw new Refusal(1, `${goods.name}有${unshipped}件待发货，盘点数量不能更少`)
  return { ...line, expected: totalStockNum }
}

function countsOf(call: Shopper) {
  const { holder } = roomOf(call)
  return slips(call).filter(({ kind, room }) => kind === 'count' && room.holder === holder)
}

function findCount(call: Shopper, countId: number) {
  const found = countsOf(call).find(({ id }) => id === countId)
  if (!found) throw new Refusal(404, '盘点记录不存在')
  return found
}

const toCount = (place: Place, { id, time, operatorId }: Slip) => ({
  countId: id,
  tOperate: timeText(time),
  operatorName: nameOf(place, operatorId),
})

export const endpoints: Area = {
  'POST /api/stock/batch/update': endpoint({
    params: { type: oneOf(0, 1), items, remark: optional(text(/^.{1,20}$/su)) },
    answer(call) {
      const { type, items, remark } = call.params
      const room = roomOf(call)
      const lines = linesOf(call, room, items)
      book(call, { kind: type ? 'out' : 'in', room, operatorId: call.userId, remark, lines })
    },
  }),
  'POST /api/stock/count/add': endpoint({
    params: { countType: oneOf(1), items },
    answer(call) {
      const room = roomOf(call)
      const lines = linesOf(call, room, call.params.items).map((line) => withExpected(call, room, line))
      book(call, { kind: 'count', room, operatorId: call.userId, lines })
    },
  }),
  'GET /api/stock/count/list': endpoint({
    params: paging,
    answer: (call) =>
      paged(
        countsOf(call).map((count) => toCount(call, count)),
        call.params,
      ),
  }),
  'GET /api/stock/count/detail': endpoint({
    params: { countId: id() },
    answer(call) {
      const found = findCount(call, call.params.countId)
      const changes = found.lines.map(({ count, expected = 0 }) => count - expected)
      return { ...toCount(call, found), ...figuresOf(changes) }
    },
  }),
  'GET /api/stock/count/item/list': endpoint({
    params: { ...paging, countId: id() },
    answer(call) {
      const rows = byGoods(call, findCount(call, call.params.countId).lines).map(({ head, lines }) => ({
        ...head,
        details: lines.map(({ name, count, expected = 0 }) => ({
          specName: name,
          countNum: count,
          thenNum: expected,
        })),
      }))
      return paged(rows, call.params)
    },
  }),
  'GET /api/securityCode/allot/scan': endpoint({
    params: { codeValue: text() },
    answer(call) {
      const { shopId, holder } = roomOf(call)
      const { goods, spec, count } = findCode(call, call.params.codeValue)
      if (!isInShop(call, shopId, goods)) throw new Refusal(1, `${goods.name}不在店铺中`)
      return { ...toShopGoods(call, shopId, goods, holder), spec: { specId: spec.id, num: count } }
    },
  }),
}
