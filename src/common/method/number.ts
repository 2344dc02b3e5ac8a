/** Rounds to a count of decimals, halves upward. */
export function round(value: number, decimals = 0): number {
  const scale = 10 ** decimals
  const scaled = value * scale
  // 1.005 × 100 is a little less than 100.5 in binary. A longer number has no digit to spare for that.
  return Math.round(Math.abs(scaled) < 1e14 ? Number(scaled.toPrecision(15)) : scaled) / scale
}

/** Cuts a number to at most two decimals. A negative number gives 0. */
export function ceil(value: number | string): number {
  const text = String(value)
  // Below a millionth a number's text is "1e-7".
  return text.includes('e-') ? 0 : Number(/^\d+(\.\d{1,2})?/.exec(text)?.[0] ?? 0)
}

/** What is missing or no number counts as 0. */
export const sum = <T>(
  list: readonly T[] | null | undefined,
  value: (item: T) => number | string | null | undefined,
) => (list ?? []).reduce((total, item) => total + (Number(value(item)) || 0), 0)
