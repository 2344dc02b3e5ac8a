import { shareOut, sum } from '../../model/amounts'
import { type Order, type OrderItem, standingCount } from '../../model/orders'
import { stockOf } from '../../model/stock'
import type { Place } from '../../world'
import type { Part } from './notes'

/** How often a service can still be had, if so many cards of the line stand. */
const usesLeft = ({ count, used = 0 }: Part, cards: number) => Math.max(count * cards - used, 0)

/** The parts of a card's line, each with the uses that are left of it. */
export const cardUses = (line: OrderItem) =>
  (line.notes.parts ?? []).flatMap((part, index) =>
    part.used === undefined ? [] : { part, index, left: usesLeft(part, standingCount(line)) },
  )

const unclaimedCount = (line: OrderItem) => standingCount(line) - (line.notes.claimed ?? 0)

/** The part of some cards' price that isn't used up. Those that stay count as used first. */
function unusedShare(line: OrderItem, cards: number) {
  const parts = cardUses(line).map(({ part }) => part)
  if (!parts.length || !cards) return 1
  const priceOf = (count: (part: Part) => number) => sum(parts, (part) => part.price * count(part))
  const free = unclaimedCount(line)
  const unused = priceOf((part) => usesLeft(part, free) - usesLeft(part, free - cards))
  return unused / (priceOf((part) => part.count * cards) || 1)
}

/**
 * What was paid for some pieces: they bear their share of the discount, and the freight stays. The last ones take
 * the rest, so that all together are worth all that was paid.
 */
export function worthOf({ goodsAmount, discount, lines }: Order, line: OrderItem, count: number) {
  const weights = lines.map(({ price, count }) => price * count)
  const paid = shareOut(Math.max(goodsAmount - discount, 0), weights)[lines.indexOf(line)] ?? 0
  const left = Math.max(unclaimedCount(line), count)
  const upTo = (pieces: number) => Math.floor((paid * pieces) / line.count)
  return Math.floor((upTo(left) - upTo(left - count)) * unusedShare(line, count))
}

/**
 * The pieces for which an after-sale can still be asked. Cloud stock that has been shipped or shifted can't go
 * back.
 */
export function claimableCount(place: Place, { kind, to }: Order, line: OrderItem) {
  const uses = cardUses(line)
  if (line.notes.present || (uses.length && uses.every(({ left }) => !left))) return 0
  const count = unclaimedCount(line)
  return kind === 'reserve' && to ? Math.min(count, stockOf(place, to, line.specId)) : count
}
