/*
 * Types the stock requests: booking batches in and out, counts, the change log, transfers between
 * shops and the scan of a goods code. Nothing here runs; the entries merge into the shared `Calls`
 * map, each keyed by HTTP method and path. The lists are paged, and an id from a row then fetches
 * its detail. The goods of a count or log entry are paged by a further call, while a transfer's
 * detail carries its goods itself.
 */
import type { Flag, Id, Paging } from '.'
import type { ShopGoods } from './shelf'

declare module '.' {
  interface Calls {
    /** `type` 0 books in, 1 out. */
    'POST /api/stock/batch/update': { params: { type: 0 | 1; items: BookedGoods[]; remark?: string } }
    'POST /api/stock/count/add': { params: { countType: 1; items: BookedGoods[] } }
    'GET /api/stock/count/list': { params: Paging; data: StockCount[] }
    'GET /api/stock/count/detail': { params: { countId: Id }; data: StockCount & StockFigures }
    'GET /api/stock/count/item/list': {
      params: Paging & { countId: Id }
      data: RecordedGoods<CountedSpec>[]
    }

    'GET /api/stock/change_log/list': { params: Paging & ChangeFilter; data: StockChangeLog[] }
    'GET /api/stock/change_log/statistic': { params: ChangeFilter; data: ChangeStatistic }
    'GET /api/stock/change_log/detail': { params: { logId: Id }; data: StockChangeLog & { remark?: string } }
    'GET /api/stock/change_log/item/list': {
      params: Paging & { logId: Id }
      data: RecordedGoods<ChangedSpec>[]
    }

    'GET /api/stock/transfer/list': { params: Paging & { type: 'all' | TransferType }; data: StockTransfer[] }
    'GET /api/stock/transfer/detail': { params: { transferId: Id }; data: TransferDetail }
    'POST /api/stock/transfer/preview': {
      params: TransferRequest
      data: { notPass?: Flag; errorItemResults?: TransferObstacle[] | null }
      changes: false
    }
    'POST /api/stock/transfer/add': { params: TransferRequest }

    'GET /api/securityCode/allot/scan': { params: { codeValue: string }; data: ScannedGoods }
  }
}

export interface SpecNumber {
  specId: Id
  num: number
}

export interface BookedGoods {
  goodsId: Id
  /**
   * One goods can carry several specs: 3 pieces of one and 5 of another make a single item with
   * two details.
   */
  details: SpecNumber[]
}

/** The goods of a code, with the pieces of the one spec that the code stands for. */
interface ScannedGoods extends ShopGoods {
  spec?: SpecNumber | null
}

export interface StockCount {
  countId: number
  tOperate?: string
  operatorName?: string
}

/** The pieces that were added, and those that were taken away. */
export interface StockFigures {
  cntInc?: number
  cntDec?: number
}

export interface RecordedGoods<Spec> extends Pick<ShopGoods, 'goodsId' | 'goodsName' | 'img' | 'isOwnGoods'> {
  details?: Spec[] | null
}

export interface CountedSpec {
  specName?: string
  /**
   * Can arrive as text, like `thenNum`, so convert both before comparing them: as strings, "10"
   * sorts before "9".
   */
  countNum: number | string
  /** The stock when the count was made. */
  thenNum: number | string
}

export interface ChangedSpec {
  specName?: string
  /** Below 0: taken away. */
  changeNum: number
  afterNum?: number
}

export type ChangeType =
  | 'in'
  | 'out'
  | 'deliver'
  | 'order_in'
  | 'transfer_in'
  | 'transfer_out'
  | 'count'
  | 'self_use_out'
  | 'scan_sale_out'
  | 'scan_self_out'
  | 'scan_return_in'
  | 'scan_distribution_out'

export interface StockChangeLog extends StockFigures {
  logId: number
  changeType: ChangeType
  orderId?: Id
  countId?: Id
  operatorName?: string
  tOperate?: string
}

/** An empty text filters nothing. Times are "yyyy-MM-dd HH:mm:ss". */
export interface ChangeFilter {
  goodsId?: Id
  operatorId?: Id
  /**
   * A plain string and not `ChangeType`, so that the empty text fits too; the compiler therefore
   * won't catch a misspelt type.
   */
  changeType?: string
  startTime?: string
  endTime?: string
}

interface ChangeStatistic {
  increaseNum?: number
  decreaseNum?: number
}

/** As the user's shop sees it. */
export type TransferType = 'in' | 'out'

export interface StockTransfer {
  transferId: number
  /**
   * A transfer from shop A to shop B reads "out" for a user of A and "in" for a user of B.
   */
  transferType: TransferType
  createAt?: number | string
  fromShopName?: string
  toShopName?: string
  operatorName?: string
  goodsNum?: number
  /** Pieces. */
  transferNum?: number
}

interface TransferredGoods extends Pick<ShopGoods, 'goodsName' | 'isOwnGoods'> {
  pic?: string
  /** The pieces of all its specs. */
  transferSpecNum?: number
  specs?: { specName?: string; num: number }[] | null
}

/**
 * `Partial` makes even `transferId` optional here, so code that needs the id should keep the one
 * it asked with.
 */
interface TransferDetail extends Partial<StockTransfer> {
  remark?: string
  items?: TransferredGoods[] | null
}

export interface TransferRequest {
  toShopId: Id
  items: { goodsId: Id; specs: SpecNumber[] }[]
  remark?: string
}

/** Why a spec can't go to the other shop. */
export interface TransferObstacle {
  /**
   * Together with `specId` it points back to the entry of the request's `items` that was refused.
   */
  goodsId: Id
  specId: Id
  code: number
  msg: string
}
