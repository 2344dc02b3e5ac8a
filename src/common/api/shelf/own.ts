import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    'GET /api/shop/goods/getDetailToUpdate': { params: { goodsId: Id }; data: GoodsToUpdate }
    'POST /api/shop/goods/add': { params: OwnGoodsForm }
    'POST /api/shop/goods/updateShopGoods': { params: OwnGoodsForm }
    'POST /api/shop/goods/updateLogistics': { params: DeliveryWays & { goodsId: Id } }
    'POST /api/shop/goods/updateGoodsSet': { params: { goodsId: Id; specSet: SpecCommission[] } }
  }
}

type GoodsFeature = 'practical' | 'virtual'

export interface OwnGoodsPicture {
  img: string
  type: 'HEAD' | 'DETAIL' | 'SPEC'
}

export interface SpecStock {
  stockType: 'local'
  /** The stock. A saved spec sends its change here. */
  num: number | string
  /** The change that is still to be saved. Sent: the stock after it. */
  _num?: number
}

export interface SpecRow {
  /** Once it is saved. */
  specId?: number
  specName: string
  /** In fen. */
  price: number | ''
  /** In yuan, as typed. */
  _price?: string
  /** In grams. */
  weight?: number | '' | null
  /** In kilograms, as typed. */
  _weight?: string
  imageList: OwnGoodsPicture[]
  propertyTagList: string[]
  stockList: SpecStock[]
  /** The commission is 0: a ratio, 1: an amount. */
  profitType?: 0 | 1 | null
  /** Hundredths of a percent, or fen. */
  profitValue?: number | '' | null
}

type SpecCommission = Pick<SpecRow, 'specId' | 'price' | 'profitType' | 'profitValue'>

export interface OwnSpecProperty {
  name: string
  tag: string
  options: { option: string; tag: string }[]
}

/** A template stays chosen while its way is off. None is an empty text. */
export interface DeliveryWays {
  logisticsExpress: Flag
  expressTplId: Id
  logisticsStore: Flag
  shopTplId: Id
  logisticsSelfTake: Flag
}

/** A goods that a shop creates itself. */
export interface OwnGoodsForm extends DeliveryWays {
  goodsId: Id
  goodsName: string
  feature: GoodsFeature
  catId: Id
  /** The head pictures too. */
  detailImage: OwnGoodsPicture[]
  specList: SpecRow[]
  specProperty: OwnSpecProperty[]
}

/** Here the head pictures come apart from those of the detail. */
export interface GoodsToUpdate extends Partial<OwnGoodsForm> {
  headImage?: OwnGoodsPicture[]
  catName?: string
  /** The templates' names. */
  expressTpl?: string
  shopTpl?: string
}

/** The goods that is being created or edited. */
export type GoodsDraft = Omit<GoodsToUpdate, 'goodsName'>
