import { quantityOf } from '@/common/method/text'

/** What bounds a quantity. An unusable `max` is none. */
export interface QuantityRules {
  min?: number
  max?: number | string | object | null
  step?: number
  /** Steps of the two buttons, when they have their own. */
  subStep?: number
  addStep?: number
  /** It may be typed with decimals. */
  decimal?: boolean
}

const stepOf = (...steps: (number | undefined)[]) => steps.map(Number).find(Boolean) || 1

export function highest({ max }: QuantityRules): number {
  const bound = max === null || max === undefined || max === '' ? Number.NaN : Number(max)
  return Number.isNaN(bound) ? Number.POSITIVE_INFINITY : bound
}

/**
 * The quantity after a tap on minus (-1) or plus (1): the next multiple of the step, held between the
 * bounds. `bound` names the one that held it.
 */
export function nextQuantity(value: number, direction: -1 | 1, rules: QuantityRules) {
  const { min = 1, subStep, addStep } = rules
  const max = highest(rules)
  const step = stepOf(direction < 0 ? subStep : addStep, rules.step)
  const next = (direction < 0 ? Math.ceil(value / step) - 1 : Math.floor(value / step) + 1) * step
  // A `max` that is what's left of a budget may lie below 0; a quantity doesn't follow it there.
  const least = Math.min(min, 0)
  if (next > max) return { value: Math.max(Math.floor(max / step) * step, least), bound: 'max' as const }
  if (next < min) return { value: Math.ceil(min / step) * step, bound: 'min' as const }
  return { value: next }
}

/**
 * A typed quantity, or none in a text without a number; the bounds don't hold it. Only where they reach
 * below 0 may it lie there.
 */
export function readQuantity(typed: string, { min = 1, decimal }: QuantityRules): number | undefined {
  if (!typed.trim()) return Math.max(min, 0)
  const quantity = quantityOf(typed)
  if (quantity === undefined) return undefined
  const value = Number(quantity)
  if (value < 0 && min >= 0) return min
  return decimal ? value : Math.floor(value)
}

export function isOutOfRules(value: number, rules: QuantityRules): boolean {
  const isOffStep = !rules.decimal && value % stepOf(rules.step) !== 0
  return isOffStep || value > highest(rules) || value < (rules.min ?? 1)
}
