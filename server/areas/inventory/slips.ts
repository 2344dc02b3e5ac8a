import type { SpecNumber } from '@/common/api/inventory'
import { Refusal } from '../../endpoint'
import { checkWhole, sum } from '../../model/amounts'
import { operation } from '../../model/atomically'
import { now } from '../../model/clock'
import { findSpec, isInShop } from '../../model/goods'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { findShop } from '../../model/shops'
import { type Holder, localStock, postStock, shopStock } from '../../model/stock'
import { findPerson } from '../../people'
import { memory, type Place } from '../../world'
import { isOwnGoods, workingShop } from '../shelf/records'

/** Where stock is kept, and the shop whose goods may lie there. */
export interface Room {
  shopId: number
  holder: Holder
}

export interface SlipLine {
  specId: number
  count: number
  /** Of a count: what the books said. */
  expected?: number
}

/** What somebody has booked by hand. */
export interface Slip {
  id: number
  time: number
  kind: keyof typeof REASONS
  room: Room
  /** Of a transfer. */
  target?: Room
  operatorId: number
  remark?: string
  lines: SlipLine[]
}

const REASONS = { in: '入库', out: '出库', count: '盘点调整', transfer: '调拨' }

/** The newest first. */
export const slips = memory((): Slip[] => [])

export const roomOfShop = (shopId: number): Room => ({ shopId, holder: shopStock(shopId) })

/** A dealer keeps the company's goods at home; anybody else works in their shop. */
export const roomOf = (call: Shopper): Room =>
  call.tenant.config.app?.purpose === 'dealer'
    ? { shopId: findShop(call).shop_id, holder: localStock(call.userId) }
    : roomOfShop(workingShop(call).shop_id)

export const nameOf = (place: Place, userId?: number) => findPerson(place, userId)?.info.nickname ?? '系统'

/** The lines of a request, each a spec of its goods and of the room's shop, and named once. */
export function readLines(place: Place, room: Room, items: [goodsId: unknown, specs: unknown][]): SlipLine[] {
  const lines = items.flatMap(([goodsId, specs]) => {
    if (!Array.isArray(specs) || !specs.length) throw new Refusal(400, '一个商品至少需要一个规格')
    return specs.map((given: SpecNumber | null) => {
      const { goods, spec } = findSpec(place, Number(given?.specId))
      if (goods.id !== Number(goodsId)) throw new Refusal(400, '规格与商品不符')
      if (!isInShop(place, room.shopId, goods)) throw new Refusal(1, `${goods.name}不在店铺中`)
      if (goods.formerSpecs?.includes(spec)) throw new Refusal(1, `${goods.name}的规格“${spec.name}”已删除`)
      const count = given?.num ?? Number.NaN
      checkWhole(count, '数量')
      return { specId: spec.id, count }
    })
  })
  if (!lines.length) throw new Refusal(400, '请选择商品')
  if (new Set(lines.map(({ specId }) => specId)).size < lines.length) throw new Refusal(400, '规格重复')
  return lines
}

export const book = operation((place, draft: Omit<Slip, 'id' | 'time'> & { id?: number }) => {
  const { kind, room, target, lines } = draft
  if (kind !== 'count' && lines.some(({ count }) => !count)) throw new Refusal(400, '数量必须大于0')
  const slip = { ...draft, id: draft.id ?? nextId(place), time: now(place) }
  for (const { specId, count, expected = 0 } of lines) {
    const change = { in: count, out: -count, transfer: -count, count: count - expected }[kind]
    const ends = change < 0 ? { from: room.holder, to: target?.holder } : { to: room.holder }
    postStock(place, { ...ends, specId, count: Math.abs(change), reason: REASONS[kind], slipId: slip.id })
  }
  slips(place).unshift(slip)
})

/** Lines by their goods, each with the name of its spec. */
export function byGoods<Line extends { specId: number }>(place: Place, lines: Line[]) {
  const found = lines.map((line) => ({ line, ...findSpec(place, line.specId) }))
  return [...new Set(found.map(({ goods }) => goods))].map((goods) => ({
    head: {
      goodsId: goods.id,
      goodsName: goods.name,
      img: goods.pictures[0],
      isOwnGoods: isOwnGoods(place, goods) ? (1 as const) : (0 as const),
    },
    lines: found.filter((one) => one.goods === goods).map(({ line, spec }) => ({ ...line, name: spec.name })),
  }))
}

export const figuresOf = (changes: number[]) => ({
  cntInc: sum(changes, (change) => Math.max(change, 0)),
  cntDec: sum(changes, (change) => Math.max(-change, 0)),
})
