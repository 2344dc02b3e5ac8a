import { Refusal } from '../endpoint'

export const sum = <T>(list: readonly T[], value: (item: T) => number) =>
  list.reduce((total, item) => total + value(item), 0)

export const yuanText = (fen: number) => `¥${(fen / 100).toFixed(2)}`

/** Fen and pieces are whole, and never below `least`. */
export function checkWhole(value: number, what: '金额' | '数量', least = 0) {
  if (!Number.isSafeInteger(value) || value < least) throw new Refusal(400, `${what}不正确`)
}

/** Whole shares of an amount in proportion to the weights. They sum to it. */
export function shareOut(amount: number, weights: readonly number[]): number[] {
  const whole = sum(weights, (weight) => weight) || 1
  const upTo = (end: number) => Math.round((amount * sum(weights.slice(0, end), (weight) => weight)) / whole)
  return weights.map((_, at) => upTo(at + 1) - upTo(at))
}
