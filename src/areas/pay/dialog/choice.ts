import type { PayParams, PayWayEntry } from '@/common/api/pay'
import { getSum } from '@/common/filters/money'
import { sum } from '@/common/method/number'
import type { ChosenPayment, PayWay, UnionPayShare, WayCodes } from '../types'
import { cardTip, codesOf, isBalance } from '../ways'

// Which ways can be chosen together, and what each of them pays. Totals are in fen.

export const ONLINE = '线上支付'
export const UNION = 'unionPay'

export function toPayWay(entry: PayWayEntry): PayWay {
  const way = { ...entry, ...codesOf(entry) }
  const yu = isBalance(way) ? Number(entry.amtAvailable) || 0 : null
  const rawName = entry.name ?? ''
  const tip = yu === null ? cardTip(way) : `(剩余￥${getSum(yu)})`
  return { ...way, name: rawName + tip, rawName, tip, yu }
}

const isOutside = ({ yu }: PayWay) => yu === null
const isStoreCard = ({ payment }: PayWay) => payment === 'storeCard'
const paysAlone = (way: PayWay) => !isOutside(way) && !way.isUnion
const limitOf = ({ yu }: PayWay) => yu ?? Number.MAX_SAFE_INTEGER

export const isDisabled = (way: PayWay) => way.yu === 0 || (isStoreCard(way) && !way.available)

export const needsPartner = (way: PayWay, total: number) =>
  !!way.isUnion && !isDisabled(way) && limitOf(way) > 0 && limitOf(way) < total

const balanceOf = (ways: PayWay[]) => sum(ways, ({ yu }) => yu)

export const covers = (ways: PayWay[], total: number) => ways.some(isOutside) || balanceOf(ways) >= total

/** The way to tap at first: that of the channel asked for, else a balance that pays it all. */
export function preselect(ways: PayWay[], total: number, channel?: string): PayWay | undefined {
  const fits = (way: PayWay) =>
    channel ? way.paymentProcessType === channel : !isDisabled(way) && (way.yu ?? 0) > total
  return ways.find(fits) ?? ways[0]
}

/** Those of the chosen ways that may stand beside a new one. */
function partnersOf(way: PayWay, chosen: PayWay[]): PayWay[] {
  if (paysAlone(way)) return []
  const cards = chosen.filter(isStoreCard)
  const limit = isStoreCard(way) && way.isUnion && way.paymentLimitCount
  const surplus = limit && cards.length >= limit ? cards[0] : undefined
  return chosen.filter((one) => one !== surplus && !paysAlone(one) && !(isOutside(way) && isOutside(one)))
}

/** The chosen ways after a tap, in the order in which they were chosen. */
export function tap(chosen: PayWay[], way: PayWay, total: number): PayWay[] {
  if (chosen.includes(way)) return chosen.filter((one) => one !== way)
  if (isDisabled(way)) return chosen
  const all = [...partnersOf(way, chosen), way]
  if (all.length === 1 || balanceOf(all) < total) return all
  // Where the others do without the largest, one is too many; never the one just tapped.
  const [largest, ...others] = [...all].sort((a, b) => limitOf(b) - limitOf(a))
  const redundant = covers(others, total) && (largest === way ? others[0] : largest)
  return all.filter((one) => one !== redundant)
}

/** The last way of the list is charged first. */
function toShares(ways: PayWay[], total: number): UnionPayShare[] {
  let left = total
  return [...ways].reverse().flatMap((way) => {
    const amount = Math.min(limitOf(way), left)
    if (amount <= 0) return []
    left -= amount
    return { ...codesOf(way), name: way.name, bindCardInfo: way.bindCardInfo, amount }
  })
}

/** `chosen`: in the order of the list. `isOnlyWay`: no other is on offer, so it keeps its name. */
export function toChosenPayment(chosen: PayWay[], total: number, isOnlyWay = false): ChosenPayment {
  if (chosen.length <= 1) return { ...chosen[0], name: (isOnlyWay && chosen[0]?.name) || ONLINE }
  const shares = toShares(chosen, total)
  if (shares.length <= 1) return { ...(shares[0] ?? chosen.at(-1)), name: ONLINE }
  const outside = shares.find((share) => !isBalance(share))
  return {
    name: ONLINE,
    payment: UNION,
    paymentDetail: UNION,
    paymentProcessType: outside?.paymentProcessType ?? 'balance',
    bindCardInfo: outside?.bindCardInfo ?? null,
    unionPayResults: shares,
  }
}

export const toUnionParams = (shares: (Partial<WayCodes> & { amount: number })[]): PayParams => ({
  payment: UNION,
  payment_detail: UNION,
  union_pay_params: shares.map(({ payment = '', paymentDetail = '', amount }) => ({
    payment,
    payment_detail: paymentDetail,
    amount,
  })),
})

/** `rest`: what a combined payment has left unpaid. It stays a combined one, also when one way pays that. */
export function toPayParams(chosen: ChosenPayment, rest?: number): PayParams {
  if (chosen.unionPayResults) return toUnionParams(chosen.unionPayResults)
  if (rest !== undefined) return toUnionParams([{ ...chosen, amount: rest }])
  return { payment: chosen.payment, payment_detail: chosen.paymentDetail }
}
