import type { Id } from '..'

declare module '..' {
  interface Calls {
    'POST /api/securityCode/scan': {
      params: CodeCheck & {
        logisticsType: Exclude<CodeMove, 'return' | 'pos'>
        userId?: Id
      } & Partial<OrderCheck>
      data: ScannedCode
      atWork: true
    }
    'POST /api/securityCode/return/scan': { params: CodeCheck & { userId?: Id }; data: ScannedCode }
    'GET /api/securityCode/subSn/get': { params: { sn: string }; data: { snList?: SubCode[] | null } }
  }
}

/** How coded goods change hands: by an order, to an agent, sold, used up, taken back, or at the till. */
export type CodeMove = 'sell' | 'distribution' | 'out' | 'self' | 'return' | 'pos'

export interface CodeCheck {
  codeValue: string
  /** What the page holds already: serials, but on the handheld code values. */
  scannedSnList: string[]
}

interface OrderCheck {
  orderId: Id
  orderType: string
  orderGoods: { goodsId: Id; specId: Id; totalGoodsNum: number; scanAccumulatedGoodsNum: number }[]
}

export interface ScannedCode {
  sn: string
  codeId: Id
  goodsId: Id
  specId: Id
  /** Further specs that it may count for. */
  compatibleSpecId?: Id[] | null
  /** What it stands on: "箱" for a box, or the word for a piece. */
  unit?: string
  /** The pieces that it stands for. */
  scanCount: number
  goodsName?: string
  specName?: string
  pic?: string
  /** These two for the till: fen a piece, and the pieces in stock. */
  price?: number
  available?: number
  /** The word for a piece, as "件". */
  specNumName?: string
  /** Only of a code that comes back. */
  return_type?: 'purchase' | 'common'
  return_user_name?: string
}

/** The code of something inside a pack. */
export interface SubCode {
  sn: string
  unit?: string
}

/** A free scan sends the empty text for the spec unless the company keeps stock by it. */
export interface CodeOfSpec {
  codeId: Id
  specId: Id
}
