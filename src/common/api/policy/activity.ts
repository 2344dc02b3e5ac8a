import type { Flag, Id, Paging } from '..'
import type { ImageKind } from './claims'

type OfActivity = { activeId: Id }

declare module '..' {
  interface Calls {
    'GET /api/policy/active/info': { params: OfActivity; data: PolicyActivity }
    /** Numbers by their labels. */
    'GET /api/policy/active/exchange/summary': { params: OfActivity; data: Record<string, number | null> }
    'GET /api/policy/active/exchange/list': { params: OfActivity; data: ExchangeItem[] }
    /** A grade's id stands once for each share. */
    'POST /api/policy/active/exchange/item/save': { params: OfActivity & { gradeIds: number[] } }
    'GET /api/policy/active/recharge/list': {
      params: OfActivity & Paging
      data: { activeName?: string; items?: Repayment[] | null }
    }
    'GET /api/policy/active/goodNews': {
      data: { realName?: string; leagueName?: string; specialIdentity?: Flag }
    }
    'GET /api/policy/active/goodNews/list': { params: OfActivity & Paging; data: GoodNewsRecord[] }
    'GET /api/policy/active/goodNews/detail': { params: { goodNewsId: Id }; data: GoodNewsRecord }
    'POST /api/policy/active/goodNews/add': {
      params: OfActivity & {
        agentName: string
        phone: string
        gradeId?: Id
        downPayment: number
        returnAmt: number
      }
    }
  }
}

/** A campaign for dealers: what they repay into it buys shares of its grades. Amounts are in fen. */
export interface PolicyActivity {
  activeName?: string
  /** A share costs its grade's `gradeAmt`; in a slot-holding activity, its `downPayment`. */
  activeType?: 'common' | 'hold'
  /** 1: open. */
  state?: number
  totalRecharge?: number
  /** Repaid, and not yet spent on shares. */
  availableAmount?: number
  /** Gift-pack money. */
  availablePack?: number
  usedPack?: number
  bagUsages?: { name?: string; availableAmount?: number; usedAmount?: number }[] | null
  rechargePolicyId?: number
  /** The pools with which gift-pack money orders goods. */
  rightsPolicyList?: number[] | null
  /** The web page for signing up to meetings and opening shops. */
  meetingUrl?: string
  gradeList?: ActivityGrade[] | null
}

export interface ActivityGrade {
  gradeId: number
  gradeName?: string
  gradeAmt?: number
  /** The slot deposit. */
  downPayment?: number
  selectable?: Flag
  rightsList?: ActivityRight[] | null
}

export interface ActivityRight {
  rightsId: number
  /** "bag", "meeting", "gift", "shop", "voucher", or another. */
  rightsType?: string
  rightsName?: string
  packNum?: number
  packUse?: number
  /** It can be opened. */
  state?: Flag
  meetingNo?: string
  /** Reimbursements may be filed under it, with these kinds of picture. */
  isAllow?: Flag
  types?: ImageKind[] | null
}

/** A share that the dealer has taken. */
export interface ExchangeItem {
  exchangeItemId: number
  exchangeItemNo?: string
  gradeName?: string
  exchangeTime?: string
  gradeAmt?: number
  downPayment?: number
  /** The share's own rights. */
  gradeList?: ActivityRight[] | null
}

export interface Repayment {
  id: number
  amount?: number
  title?: string
  createTime?: string
}

export interface GoodNewsRecord {
  goodNewsId: number
  agentName?: string
  /** The agent's team. */
  leagueName?: string
  phone?: string
  downPayment?: number
  /** The target, or what was repaid. */
  returnAmt?: number
  gradeId?: number
}
