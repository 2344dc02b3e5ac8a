import { getLuma } from './colour'
import { testPhone } from './tests'
import { getFoDateTime } from './time'

/** A text without its leading and trailing white space; any other value as it is. */
export function trim<T>(value: T): T {
  return (typeof value === 'string' ? value.trim() : value) as T
}

/** Whether two are the same to a server that cuts off white space. */
export const isSameText = (first?: string | null, second?: string | null) =>
  (first ?? '').trim() === (second ?? '').trim()

/** What was typed on after `sent` was taken from the text. */
export const typedSince = (text: string, sent: string) =>
  text.startsWith(sent) ? text.slice(sent.length) : text

/** The dot between the parts of a name, as in 阿依古丽·买买提, of which keyboards have several. */
export const withPlainDots = (name: string) => name.replace(/[•・]/g, '·')

/** In ordinary signs: without full-width ones, and the invisible ones that contact apps copy. */
export const plainSigns = (text: string) => text.normalize('NFKC').replace(/\p{Cf}/gu, '')

/** A phone, a card's number or a code, whose blanks are no borders. */
export const plainCode = (text: string) => plainSigns(text).replace(/\s/g, '')

/** "1,000" and "58 680", but neither "58 6800" nor "500, 600", which are two. */
const THOUSANDS = /^\D*\d{1,3}([, ])\d{3}(?:\1\d{3})*(?!\d)/
const withoutBorders = (text: string) =>
  plainSigns(text)
    .trim()
    .replace(THOUSANDS, (start) => start.replace(/[, ]/g, ''))

/** An amount without what is written around it: its currency, its field's unit, or the plus of an entry. */
export function plainAmount(text: string, unit?: string) {
  const amount = withoutBorders(text).replace(/^\+?(-?)¥?\s*/, '$1')
  const end = plainSigns(unit || '元')
  return amount.toLowerCase().endsWith(end.toLowerCase()) ? amount.slice(0, -end.length).trim() : amount
}

/** A number, and at most a word for pieces: none that stands for several, as in "2.5万", "3打" or "2箱(24只)". */
const QUANTITY = /^\+?(-?(?:\d+\.?\d*|\.\d+))[^\d十百千万亿打箱kw]*$/i

/** The quantity that a text is, without decimals that say nothing. */
export const quantityOf = (text: string): string | undefined =>
  QUANTITY.exec(withoutBorders(text))?.[1]?.replace(/\.0*$/, '')

/** A phone number or an account, without the country and the dashes of a copied one. */
export const plainPhone = (text: string) => plainCode(text).replace(/^\+86|-/g, '')

/** The mobile number that a text is, however it was copied. */
export function mobileOf(text: string): string | undefined {
  const phone = plainPhone(text)
  return testPhone(phone) ? phone : undefined
}

/** Replaces all but the first and last characters by "*". */
export function encrypt(value: string | number | null | undefined, head: number, tail: number): string {
  const text = String(value ?? '')
  const hidden = text.length - head - tail
  if (hidden <= 0) return text
  return text.slice(0, head) + '*'.repeat(hidden) + text.slice(head + hidden)
}

/** 1 when the first dotted version is higher, -1 when it is lower. */
export function compareVersion(first: string, second: string): -1 | 0 | 1 {
  const left = first.split('.')
  const right = second.split('.')
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const difference = Number.parseInt(left[i] ?? '0', 10) - Number.parseInt(right[i] ?? '0', 10)
    if (difference) return difference > 0 ? 1 : -1
  }
  return 0
}

/** A random id stamped with the time. */
export const getUdid = () =>
  getFoDateTime(new Date()).replace(/\D/g, '') + Math.random().toString(36).slice(2)

/** Whether a colour, "#" and six hexadecimal digits, is dark enough to need white text. */
export function getIsBright(colour?: string | null): boolean {
  if (!colour || !/^#?[\da-f]{6}/i.test(colour)) return false
  return getLuma(colour) < 0.8
}

/** A text that is to stand inside markup. */
export const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)
