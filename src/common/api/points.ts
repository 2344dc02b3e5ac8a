import type { Paging } from '.'

declare module '.' {
  interface Calls {
    'GET /api/sys/dict/item': { params: { dictCode: string }; data: { itemName?: string } }
    'GET /api/integral/describes': { data: PointsTip[] }
    /** The type: 0 what came in, 2 what was spent. */
    'GET /api/integral/details': { params: Paging & { type?: number }; data: PointsDetail[] }
    'GET /api/user/integral/statistics': { data: Pick<PointsStatistics, 'available' | 'beUsed' | 'used'> }
    'GET /api/seller/integral/statistics': { data: Pick<PointsStatistics, 'issue' | 'beCredit' | 'used'> }
    'GET /api/integral/base/info': { data: PointsRules }
    /** The type: "" all, "0" what came in, "1" what was spent. The dates are months or years. */
    'GET /api/integral/trans/records': {
      params: Paging & { type?: string; beginDate?: string; endDate?: string; originType?: string }
      data: PointsTransaction[]
    }
  }
}

interface PointsTip {
  question: string
  answer: string
}

export interface PointsDetail {
  remark: string
  createdAt: string
  /** The change, with its sign. */
  points: number
}

export interface PointsStatistics {
  available?: number
  /** A user's points that are still to be credited. */
  beUsed?: number
  used?: number
  /** All that a shop has issued. */
  issue?: number
  /** What a shop is still to credit. */
  beCredit?: number
}

interface PointsRules {
  /** The company's word for points. */
  name?: string
  description?: string
}

export interface PointsTransaction {
  transNo: string
  originDesc: string
  /** The order's number. */
  businessNo?: string
  createDate: string
  changeScore: number
  /** The balance after the change. */
  totalScore: number
}
