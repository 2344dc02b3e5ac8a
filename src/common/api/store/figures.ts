import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/shop/data/index/type': { data: ShopIndexTypes; atWork: true }
    'GET /api/shop/data/business/index': { params: Days; data: ShopDataIndex[]; atWork: true }
    'GET /api/shop/data/business/history': { params: Days; data: TrendRow[]; atWork: true }
    'GET /api/shop/data/vip': { params: RankingQuery & { guideId?: Id }; data: RankedMember[]; atWork: true }
    'GET /api/shop/data/goods': { params: RankingQuery; data: RankedGoods[]; atWork: true }
  }
}

/** The first and the last day, as "yyyy-MM-dd". */
export interface Days {
  beginDate: string
  endDate: string
}

/** Either two days, or a month as "yyyy-MM". */
export type RankingQuery = Paging & Partial<Days> & { yearMonth?: string; indexType?: string }

export interface ShopIndexType {
  /** The text of its tab. */
  name: string
  /** Its key. One that contains "Amt" is an amount in fen. */
  value: string
  /** The head of its column. */
  label?: string
}

/** What the trend, the members and the goods can be measured by. */
export type ShopIndexTypes = Partial<Record<'history' | 'vip' | 'goods', ShopIndexType[] | null>>

interface IndexValue {
  /** The key of its index. */
  indexType?: string
  label?: string
  value?: number
}

interface ShopDataIndex extends IndexValue {
  /** Of the period before. */
  lastValue?: number
  /** It is shown large. */
  top?: boolean
}

/** A day, with a field for the key of each index. */
export interface TrendRow {
  date?: string
  [indexKey: string]: string | number | null | undefined
}

export interface RankedMember {
  avatar?: string
  name?: string
  indices?: IndexValue[] | null
}

export interface RankedGoods {
  name?: string
  value?: number
}
