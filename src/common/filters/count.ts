/**
 * Writes counts, phone numbers and padded digits for display, with missing or unreadable counts
 * mostly taken as 0.
 */
type Value = number | string | null | undefined

/** Large counts in "万" and "亿", with one decimal, cut. */
export function numberFilter(count: Value = 0): string {
  return shorten(count, '万', '亿')
}

export function numberFilterEn(count: Value = 0): string {
  return shorten(count, 'w', 'y')
}

/**
 * Below 10000 the value comes back as it was given, with its own type, not as a string.
 */
export function numberFilterEn2<T extends Value>(count: T = 0 as T): T | '1w+' {
  return Number(count) >= 1e4 ? '1w+' : count
}

export function numberFloor(value: Value): number {
  return Math.floor(Number(value) || 0)
}

/** A mainland mobile number in groups of 3, 4 and 4 digits. */
export function mobileFilter(phone: Value): string {
  return String(phone || '').replace(/^(1\d{2})(\d{4})(\d{4})$/, '$1 $2 $3')
}

export function addZero(value: Value, width = 2): string {
  return String(value ?? '').padStart(width, '0')
}

/**
 * Flooring before the last division cuts to one decimal: 15990 gives 15.99, then 15, then 1.5.
 * Negative counts fall under the first limit and stay unshortened.
 */
function shorten(value: Value, tenThousands: string, hundredMillions: string) {
  const count = Number(value) || 0
  if (count < 1e4) return String(count)
  if (count < 1e8) return Math.floor(count / 1e3) / 10 + tenThousands
  return Math.floor(count / 1e7) / 10 + hundredMillions
}
