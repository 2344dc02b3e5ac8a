import type { TransferRequest } from '@/common/api/inventory'
import {
  type Area,
  type Call,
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
  type Values,
} from '../../endpoint'
import { sum } from '../../model/amounts'
import { findSpec, isInShop } from '../../model/goods'
import type { Shopper } from '../../model/purchases'
import { findShop } from '../../model/shops'
import { stockOf } from '../../model/stock'
import { managedShops } from '../shop'
import { book, byGoods, nameOf, readLines, roomOf, roomOfShop, type Slip, slips } from './slips'

const request = {
  toShopId: id(),
  items: listOf(json<TransferRequest['items'][number]>()),
  remark: optional(text(/^.{1,200}$/s)),
}

function plan(call: Call<Values<typeof request>>) {
  const { toShopId, items, remark } = call.params
  const room = roomOf(call)
  if (!managedShops(call).some(({ shop_id }) => shop_id === toShopId))
    throw new Refusal(403, '无权操作该店铺')
  if (toShopId === room.shopId) throw new Refusal(400, '入库门店不能是出库门店')
  const lines = readLines(
    call,
    room,
    items.map(({ goodsId, specs }) => [goodsId, specs]),
  )
  const obstacles = lines.flatMap(({ specId, count }) => {
    const { goods } = findSpec(call, specId)
    const line = { goodsId: goods.id, specId }
    if (!isInShop(call, toShopId, goods)) return { ...line, code: 1, msg: '门店无此商品' }
    return count > stockOf(call, room.holder, specId) ? { ...line, code: 2, msg: '库存不足' } : []
  })
  return { obstacles, draft: { room, target: roomOfShop(toShopId), operatorId: call.userId, remark, lines } }
}

function transfersOf(call: Shopper) {
  const { holder } = roomOf(call)
  return slips(call).filter(({ room, target }) => target && [room.holder, target.holder].includes(holder))
}

const toTransfer = (call: Shopper, { id, time, room, target, operatorId, lines }: Slip) => ({
  transferId: id,
  transferType: room.holder === roomOf(call).holder ? ('out' as const) : ('in' as const),
  createAt: time,
  fromShopName: findShop(call, room.shopId).name,
  toShopName: findShop(call, target?.shopId).name,
  operatorName: nameOf(call, operatorId),
  goodsNum: byGoods(call, lines).length,
  transferNum: sum(lines, ({ count }) => count),
})

export const endpoints: Area = {
  'GET /api/stock/transfer/list': endpoint({
    params: { ...paging, type: oneOf('all', 'out', 'in') },
    answer(call) {
      const rows = transfersOf(call).map((slip) => toTransfer(call, slip))
      return paged(
        rows.filter(({ transferType }) => ['all', transferType].includes(call.params.type)),
        call.params,
      )
    },
  }),
  'GET /api/stock/transfer/detail': endpoint({
    params: { transferId: id() },
    answer(call) {
      const found = transfersOf(call).find(({ id }) => id === call.params.transferId)
      if (!found) throw new Refusal(404, '调拨记录不存在')
      const items = byGoods(call, found.lines).map(({ head: { goodsName, img, isOwnGoods }, lines }) => ({
        goodsName,
        pic: img,
        isOwnGoods,
        transferSpecNum: sum(lines, ({ count }) => count),
        specs: lines.map(({ name, count }) => ({ specName: name, num: count })),
      }))
      return { ...toTransfer(call, found), remark: found.remark, items }
    },
  }),
  'POST /api/stock/transfer/preview': endpoint({
    params: request,
    answer(call) {
      const { obstacles } = plan(call)
      return { notPass: obstacles.length > 0, errorItemResults: obstacles }
    },
  }),
  'POST /api/stock/transfer/add': endpoint({
    params: request,
    answer(call) {
      const {
        obstacles: [first],
        draft,
      } = plan(call)
      if (first) throw new Refusal(1, `${findSpec(call, first.specId).goods.name}：${first.msg}`)
      book(call, { ...draft, kind: 'transfer' })
    },
  }),
}
