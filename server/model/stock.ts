import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { checkWhole } from './amounts'
import { operation } from './atomically'
import { now } from './clock'
import { findSpec, type Goods } from './goods'
import { nextId } from './ids'
import { workShop } from './shops'

/** Who holds stock: a shop, or a dealer, at home or in one pool of the company's cloud warehouse. */
export type Holder = `shop:${number}` | `local:${number}` | `cloud:${number}:${number}`

export const shopStock = (shopId: number): Holder => `shop:${shopId}`
export const localStock = (userId: number): Holder => `local:${userId}`
export const cloudStock = (userId: number, poolId = 0): Holder => `cloud:${userId}:${poolId}`

/** Agents' shops and stores sell what they have themselves. Elsewhere the goods' own shop ships for the others. */
export const keepsOwnStock = ({ tenant }: Place) =>
  ['agent', 'admin'].includes(tenant.config.app?.purpose ?? '')

/** Where the goods lie that a shop sells, at the till as well as online. */
export const shelfOf = (place: Place, shopId: number, { shopId: owner, isVirtual }: Goods) =>
  shopStock(keepsOwnStock(place) && !isVirtual ? shopId : owner)

/** Where the goods lie that somebody hands over in person: a dealer's at home, else those of the shop they work in. */
export const ownShelf = (seller: Place & { userId: number }, goods: Goods) =>
  seller.tenant.config.app?.purpose === 'dealer'
    ? localStock(seller.userId)
    : shelfOf(seller, workShop(seller).shop_id, goods)

export interface StockPosting {
  /** None: the pieces are new, or were on their way. */
  from?: Holder
  /** None: they are gone, or on their way. */
  to?: Holder
  specId: number
  count: number
  /** In the words that the log shows. */
  reason: string
  orderId?: number
  /** The count, batch or transfer that it belongs to. */
  slipId?: number
}

/** A posting as one holder sees it. */
export interface StockEntry extends Readonly<StockPosting> {
  readonly id: number
  readonly time: number
  readonly change: number
  readonly after: number
}

/** The log is all there is: a count is what its last entry left. By holder, then by spec. */
const logs = memory(() => new Map<Holder, Map<number, StockEntry[]>>())

export const stockOf = (place: Place, holder: Holder, specId: number) =>
  logs(place).get(holder)?.get(specId)?.at(-1)?.after ?? 0

/** Every spec that the holder has or has had. */
export const holdings = (place: Place, holder: Holder) =>
  [...(logs(place).get(holder)?.keys() ?? [])].map((specId) => ({
    specId,
    count: stockOf(place, holder, specId),
  }))

/** The newest first. */
export const stockLog = (place: Place, holder: Holder): StockEntry[] =>
  [...(logs(place).get(holder)?.values() ?? [])].flat().sort((a, b) => b.time - a.time || b.id - a.id)

function enter(place: Place, holder: Holder, change: number, posting: StockPosting) {
  const { goods } = findSpec(place, posting.specId)
  const after = stockOf(place, holder, posting.specId) + change
  if (after < 0) throw new Refusal(1, `${goods.name}库存不足`)
  const specs = logs(place).get(holder) ?? new Map<number, StockEntry[]>()
  const entry = Object.freeze({ ...posting, id: nextId(place), time: now(place), change, after })
  specs.set(posting.specId, [...(specs.get(posting.specId) ?? []), entry])
  logs(place).set(holder, specs)
}

/** Moves stock. Nobody gives more than they hold. */
export const postStock = operation((place, ...postings: StockPosting[]) => {
  for (const posting of postings) {
    const { from, to, count } = posting
    checkWhole(count, '数量')
    if (from === to) throw new Refusal(400, '转出方与转入方不能相同')
    if (from && count) enter(place, from, -count, posting)
    if (to && count) enter(place, to, count, posting)
  }
})
