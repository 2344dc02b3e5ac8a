import type { CartType, CheckoutLine, SpecialOrderContext } from '@/common/api/cart'

const KINDS = ['agent', 'crowd', 'group', 'over_group', 'share', 'purchase', 'reserve']

/** What is being bought, and through which of the company's doors. */
export interface Purchase {
  lines: readonly CheckoutLine[]
  cartType: CartType
  /** The company's own words for the kinds. */
  typeMap?: Record<string, string>
}

/** What the first line that carries such a record says. */
export const firstOf = <K extends keyof CheckoutLine>(lines: readonly CheckoutLine[], key: K) =>
  lines.find((line) => line[key])?.[key]

/** Goods that are picked up, given or shipped on never go into the cloud stock. */
export const cartTypeOf = (type: CartType, context?: SpecialOrderContext): CartType =>
  type === 'reserve' && (context?.order_type || context?.sourceOrderId) ? 'purchase' : type

function wordFor(kind: string | undefined, { lines, typeMap }: Purchase) {
  const word = kind && (typeMap?.[kind] ?? KINDS.find((known) => known === kind))
  // Combined goods can't be replenished.
  const isCombined = lines.some(({ is_combined }) => is_combined)
  return kind === 'purchase' && word === 'replenish' && isCombined ? kind : word || undefined
}

/** The `type` of the order; none for an ordinary one. */
export function orderTypeOf(purchase: Purchase) {
  const { lines, cartType } = purchase
  const context = firstOf(lines, '_specilObj')
  const strongestFirst = [
    context?.order_type,
    context?.sourceOrderId ? 'agent' : '',
    cartType === 'purchase' ? 'purchase' : '',
    firstOf(lines, '_shareObj') && 'share',
    firstOf(lines, '_over_group') && 'over_group',
    firstOf(lines, '_group') && 'group',
    firstOf(lines, '_crowd') && 'crowd',
  ]
  return wordFor(strongestFirst.find(Boolean), purchase)
}

/** The kind for which the ways to pay are asked. */
export function transTypeOf(purchase: Purchase) {
  const { lines, cartType } = purchase
  const context = firstOf(lines, '_specilObj')
  const strongestFirst = [
    context?.order_type,
    cartType === 'default' ? '' : cartType,
    context?.sourceOrderId ? 'agent' : '',
  ]
  return wordFor(strongestFirst.find(Boolean), purchase)
}
