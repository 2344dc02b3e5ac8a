/*
 * Turns one record of a layout into what is drawn: a text, a picture, the width of a bar or a list
 * of goods. Values come from the loaded data through `readSource` and `readPath`, and each
 * function has a fallback for when nothing is found.
 */
import { withoutShop } from '@/areas/goods/sellingShop'
import type { GoodsRecord } from '@/common/api/goods'
import type { PeltoContent, PeltoLayout } from '@/common/api/layout'
import { readPath } from '@/common/method'
import { type Bound, type PeltoData, readSource } from './data'
import { isSet, toText } from './values'

type Content = Bound & PeltoContent

const AVATAR = '/static/image/me/avatar.png'

/** The text of a bound value. */
function readText(record: Content, data: PeltoData): string {
  const { pn, api, parent, noRead } = record
  // An empty `pn` can still count as set: with `api` it means the whole answer.
  if (noRead || !isSet(pn)) return ''
  const source = readSource(record, data)
  if (api) return toText(source, record)
  return pn && parent ? toText(readPath(source, pn), record) : ''
}

function readField({ lei }: Content, data: PeltoData): string | undefined {
  // Returned as it is, so that an empty level gives way to `text`. Other fields become `- -`,
  // which keeps `text` from showing.
  if (lei === 'level_name') return data.level_name
  return lei && lei !== 'avatar' ? data[lei] || '- -' : undefined
}

export function getText(record: Content, data: PeltoData): string {
  const { lei, text, maxlength } = record
  const found = (lei ? readField(record, data) : readText(record, data)) || (text ?? '')
  // Splits by code points, so an emoji made of a surrogate pair is not cut in half.
  const signs = Array.from(found)
  return maxlength && signs.length > maxlength ? `${signs.slice(0, maxlength).join('')}...` : found
}

export function getImg(record: Content, data: PeltoData): string {
  if (record.lei === 'avatar') return data.avatar || AVATAR
  return readText(record, data) || record.img || ''
}

/** How full a bar is, in percent. */
export function getBarWidth(record: Content, data: PeltoData): string {
  // `pnChu` names a part and a whole: 3 and 4 give 75%, and a whole of 0 gives 0%.
  const { api, pn, pnChu } = record
  const source = readSource(record, data)
  const read = (path = '') => Number(readPath(source, path)) || 0
  if (isSet(pn)) return toPercent(read(api ? '' : pn))
  const [part, whole] = [read(pnChu?.[0]), read(pnChu?.[1])]
  return toPercent(pnChu && whole > 0 ? part / whole : 0)
}

const toPercent = (ratio: number) => `${Math.max(0, ratio * 100)}%`

export function getGoodList(record: Content, { pnData }: PeltoData): GoodsRecord[] {
  const list = readPath(pnData, record._random)
  return Array.isArray(list) ? withoutShop(list) : []
}

/** The text colour of a whole layout. */
export function allColor({ color }: Pick<PeltoLayout, 'color'>, data: PeltoData): string {
  if (!color || typeof color === 'string') return color || '#fff'
  const chosen = new Map(Object.entries(color.obj ?? {})).get(String(readPath(data, color.pn)))
  return chosen || '#fff'
}
