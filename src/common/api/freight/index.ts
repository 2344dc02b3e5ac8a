import type { Id, InCamel, Paging } from '..'
import type { GoodsFilter, GoodsRecord } from '../goods'

declare module '..' {
  interface Calls {
    /** `query_company`: the company's templates too. */
    'GET /api/express/template/list': {
      params: { logistics_type?: 'EXPRESS'; query_company?: boolean }
      data: ListedTemplate[]
    }
    'GET /api/express/template/detail': { params: { tpl_id: Id }; data: ExpressTemplate }
    'POST /api/express/template/create': { params: ExpressTerms }
    'POST /api/express/template/update': { params: ExpressTerms & { tpl_id: Id } }
    /** For templates of both kinds. */
    'POST /api/express/template/delete': { params: { tpl_id: Id } }
    /** The goods that can be bound to a template. */
    'GET /api/express/template/goods/add-list': {
      params: Paging & GoodsFilter & { tpl_id: Id }
      data: GoodsRecord[]
    }
    'POST /api/express/template/goods/add': { params: { tpl_id: Id; goods_ids: Id[] } }
    'GET /api/express/template/goods/list': { params: Paging & { tpl_id: Id }; data: TemplateGoods[] }
    'POST /api/express/template/goods/remove': { params: { tpl_id: Id; goods_ids: Id[] } }

    'GET /api/store/template/list': { params: { logistics_type?: 'STORE' }; data: InCamel<ListedTemplate>[] }
    'GET /api/store/template/detail': { params: { tplId: Id }; data: StoreTemplate }
    'POST /api/store/template/create': { params: StoreTerms }
    'POST /api/store/template/update': { params: StoreTerms & { tplId: Id } }
  }
}

type TemplateKind = 'EXPRESS' | 'STORE'
export type ChargingType = 'piece' | 'weight'

export interface ListedTemplate {
  tpl_id: number
  name: string
  /** Of an express template. */
  type?: ChargingType
  /** How many goods are bound to it. */
  num?: number
}

/** `num` and `num_added` are pieces or grams, the others fen. */
export interface FreightRule {
  /** Provinces and cities. */
  region_id: Id[]
  /** What the first fee covers. */
  num: number
  carriage: number
  /** What each further fee covers. */
  num_added: number
  carriage_added: number
}

export interface ExpressTerms {
  name: string
  logistics_type: TemplateKind
  type: ChargingType
  /** "upward": a part of `num_added` costs as much as the whole. */
  calculate_type: string
  /** The regions that it doesn't deliver to. */
  non_deliver: Id[]
  special: FreightRule[]
}

interface ExpressTemplate extends Partial<ExpressTerms> {
  tpl_id: number
}

/** The bounds are metres or grams. */
export interface FeeBand {
  rangeMin: number
  rangeMax: number
  fee: number
}

export interface StoreTerms {
  name: string
  basePrice: number
  distance: FeeBand[]
  weight: FeeBand[]
}

interface StoreTemplate extends Partial<StoreTerms> {
  tplId: number
}

export interface TemplateGoods extends GoodsRecord {
  /** 2: the shop has created it. */
  origin?: number
}
