import { round } from '../method/number'
import { isGiven } from '../method/record'

type Value = number | string | null | undefined

/** Fen as yuan, with at most two decimals; `keepZeros` writes both always. */
export function getYuan(fen: Value, keepZeros = false): string {
  return getNarrow(fen, { times: 100, remainZero: keepZeros })
}

/**
 * A sum or a balance in fen as yuan: "13,969.20". One that hasn't come is no zero, and gets a dash. The price of
 * goods is a `getYuan`.
 */
export function getSum(fen: Value): string {
  return isGiven(fen) ? formatMoney(toNumber(fen)) || '0.00' : '--'
}

/** Yuan as fen. */
export function getFen(yuan: Value): number | '0' {
  return getAmp(yuan, 100)
}

/** A value times a factor, without the dust of binary fractions. */
export function getAmp(value: Value, factor: number): number | '0' {
  const amount = Number.parseFloat(String(value))
  return amount ? Number((amount * factor).toPrecision(12)) : '0'
}

interface Digits {
  /** The number of decimals. */
  mLen?: number
  /** Keeps trailing zeros. */
  remainZero?: boolean
}

/** The whole part of a value divided by `times`. */
export function getNarrow(
  value: Value,
  { times = 1, mLen = 2, remainZero = false }: Digits & { times?: number } = {},
): string {
  const amount = toNumber(value)
  if (!amount) return remainZero ? '0.00' : '0'
  return [getNum(Math.trunc(amount) / times, null, { mLen, remainZero })].flat().join('')
}

/** The integer part (0) or the decimal part with its point (1) of a value, or both as a pair. */
export function getNum(value: Value, part: 0 | 1, digits?: Digits): string
export function getNum(value: Value, part?: null, digits?: Digits): [string, string]
export function getNum(value: Value, part?: 0 | 1 | null, { mLen = 2, remainZero = false }: Digits = {}) {
  if (mLen < 1) return new Error('mLen必须大于0')
  const [whole = '', decimals = ''] = round(toNumber(value), mLen).toFixed(mLen).split('.')
  const kept = remainZero ? decimals : decimals.replace(/0+$/, '')
  const parts = [whole, kept && `.${kept}`]
  return typeof part === 'number' ? parts[part] : parts
}

/**
 * Money with its digits in groups. A number is divided, a text isn't. Without a number of decimals
 * (null) it keeps its own; a group size of null writes no groups.
 */
export function formatMoney(
  value: Value,
  divisor = 100,
  decimals: number | null = 2,
  separator = ',',
  groupSize: number | null = 3,
): string | 0 {
  const amount = toNumber(value) / (typeof value === 'number' ? divisor : 1)
  if (!amount) return 0
  const text = decimals === null ? String(amount) : round(amount, decimals).toFixed(decimals)
  if (groupSize === null) return text
  const [whole = '', fraction] = text.split('.')
  const groupEnds = new RegExp(`\\B(?=(\\d{${groupSize || 3}})+$)`, 'g')
  const grouped = whole.replace(groupEnds, () => separator)
  return fraction ? `${grouped}.${fraction}` : grouped
}

export function getMin(list: readonly number[]): number {
  return list?.length ? Math.min(...list) : 0
}

export function getMax(list: readonly number[]): number {
  return list?.length ? Math.max(...list) : 0
}

function toNumber(value: Value): number {
  return Number(value) || 0
}
