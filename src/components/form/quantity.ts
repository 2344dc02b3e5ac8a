/** What bounds a quantity. An unusable `max` is none. */
export interface QuantityRules {
  min?: number
  max?: number | string | object | null
  step?: number
  /** Steps of the two buttons, when they have their own. */
  subStep?: number
  addStep?: number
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
  const rest = value % step
  const next = direction < 0 ? value - (rest || step) : value + step - rest
  // A `max` that is what's left of a budget may lie below 0; a quantity doesn't follow it there.
  const least = Math.min(min, 0)
  if (next > max) return { value: Math.max(Math.floor(max / step) * step, least), bound: 'max' as const }
  if (next < min) return { value: Math.ceil(min / step) * step, bound: 'min' as const }
  return { value: next }
}

/** A typed quantity as a whole number; the bounds don't hold it. */
export function readQuantity(typed: string, min: number): number {
  const value = typed.trim() ? Number(typed) : Number.NaN
  return value >= 0 ? Math.floor(value) : min
}

export function isOutOfRules(value: number, rules: QuantityRules): boolean {
  return value % stepOf(rules.step) !== 0 || value > highest(rules) || value < (rules.min ?? 1)
}
