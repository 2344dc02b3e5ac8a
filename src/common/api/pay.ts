import type { Flag, Id } from '.'

declare module '.' {
  interface Calls {
    'GET /api/user/pay': { params: WaysQuery; data: PayWayEntry[] }
    'GET /api/policy/pay': { params: WaysQuery; data: PayWayEntry[] }
    'GET /api/policy/gift/pay': { params: WaysQuery; data: PayWayEntry[] }
    /** The ways for the orders of forms. */
    'GET /api/config/pay/new': { data: PayWayEntry[] }

    /** Pays nothing: it succeeds when the digest is that of the pay password. */
    'POST /api/user/pay/success': { params: { payPassword: string } }
    /** Binds the WeChat account that has just signed in. */
    'POST /api/wx_app/phone/auth': { params: { code: string; errMsg?: string } }

    /** Pays that order alone, also when it was placed with others. */
    'POST /api/order/pay/new': { params: PayParams & { order_id: Id }; data: PayAnswer }
    /** The same for an order of a selling pool. */
    'POST /api/policy/order/pay': { params: PayParams & { policyId: Id; orderId: Id }; data: PayAnswer }
    /** Closes the attempt that is under way; refused once the payer has paid. The order stays. */
    'POST /api/order/pay/cancel': { params: { order_id: Id } }
    /** Has the server ask the provider. What it has heard then stands in the order. */
    'POST /api/order/pay/state': { params: { order_id: Id } }
    'GET /api/order/unionPay/state': { params: { orderId: Id }; data: UnionPayState }

    'POST /api/order/pay/new/engine': {
      params: {
        orderNo: string
        title?: string
        amountTotal: number
        payTransId: Id
        payment?: string
        paymentDetail?: string
        payPassword?: string
        reverseScanCode?: string
        unionPayParams?: { payment: string; paymentDetail: string; amount: number }[]
      }
      data: PayAnswer
    }
    /** Has the server ask the provider. `state` 1: paid. */
    'GET /api/order/pay/new/getPay': { params: { transId: Id }; data: { state?: number } }

    /** Has the server ask the provider: "successful", "waiting", or any other word for a failure. */
    'GET /api/scan/recharge/result': { params: { transId: Id }; data: string }
  }
}

declare module './order' {
  interface OrderSettings {
    balanceNotEnoughAction?: ShortfallAction[]
    /** A picture on the result page of a paid order, and where it leads. */
    award?: { img?: string; url?: string }
    /** The result page's recommendations, and how many of them stand in a row. */
    hideRecommend?: Flag
    recommendCell?: number
  }
}

/** What a user is told whose balance is too small, and where a dealer is led. */
export interface ShortfallAction {
  /** Whom it is for. None: all others. */
  level?: number[]
  msg?: string
  /** "{_policy_id_}" stands for the current pool. */
  url?: string
}

export interface WaysQuery {
  /** 0: an order. */
  businessType?: number | string
  /** Joined by ",". */
  goodsIds?: string
  /** The kind of order. */
  transType?: string
  policyId?: Id
  /** Of an order: the selling shop. The payer may be in another one. */
  shopId?: Id
}

/** A bank card that is bound for quick pay. */
export interface QuickCard {
  bank_card_no: string
  logo?: string
  account_card_id?: Id
}

/** What a way pays by. A newer server may name one that isn't here. */
export type Channel =
  | 'wxpay'
  | 'alipay'
  /** Alipay's web page. */
  | 'alipayH5'
  /** Quick pay with a bound bank card. */
  | 'zhongjin'
  /** The payer scans a code of the payee. */
  | 'zjScanWxPay'
  | 'ZjScanAliPay'
  /** The payee scans the payer's code. */
  | 'zjReverseScanWxPay'
  | 'balance'
  | 'shopBalance'
  | 'storeCard'
  | 'offline'
  | 'offlineRebate'

/** A way to pay, as the server offers it. Amounts are in fen. */
export interface PayWayEntry {
  name: string
  paymentProcessType?: Channel
  payment?: string
  paymentDetail?: string
  /** Stands for each of the three above that is missing. */
  value?: Channel
  amtAvailable?: number
  bindCardInfo?: QuickCard | null
  bindCardList?: QuickCard[] | null
  /** It can be combined with other ways. */
  isUnion?: Flag
  /** Of a store card: whether it can pay now, and why not. */
  available?: Flag
  notAvailableReason?: string
  /** Of a store card: how many of them one payment may hold. */
  paymentLimitCount?: number
  isCredit?: Flag
  amtCredit?: number
}

export interface ShareParams {
  payment: string
  payment_detail: string
  /** Fen. */
  amount: number
}

/** What the order sheet adds to the body of every call that pays. */
export interface PayParams {
  /** "unionPay": several ways, as `union_pay_params` says. */
  payment?: string
  payment_detail?: string
  union_pay_params?: ShareParams[]
  /** Its MD5 digest. */
  pay_password?: string
  /** The payer's code, as scanned. */
  reverse_scan_code?: string
}

/** What WeChat Pay needs; the fields that aren't named pass through. */
export interface WxpayRecord {
  mch_id: string
  nonce_str: string
  paysign: string
  timestamp: string
  package: string
  signtype: string
}

/** What decides where a paid order leads. The order's own record has it too. */
export interface PaidOrder {
  order_id?: Id
  /** 1 not paid, 2 being paid, 3 paid. */
  pay_state?: number
  group?: { group_id?: Id; og_id?: Id } | null
  over_group?: { market_id?: Id; og_id?: Id } | null
  /** A web page to show once it is paid. */
  free_map?: { redirect_url?: string } | null
}

/** The answer of every call that creates or pays an order. */
export interface PayAnswer extends PaidOrder {
  /** Why it isn't paid. */
  errmsg_pay?: string
  /** `isJumpMini`: it must be paid in the mini program. */
  wxpay?: (WxpayRecord & { isJumpMini?: Flag }) | null
  /** The order text for the Alipay app, or the address of Alipay's page. */
  sign_param?: string
  /** The picture of the payee's code. */
  scan_img_url?: string
}

/** One share of a combined payment. Amounts are in fen. */
export interface UnionPayRecord {
  name: string
  payment: string
  paymentDetail: string
  paymentProcessType: Channel
  bindCardInfo?: QuickCard | null
  amtAvailable?: number
  /** The share, paid or not. */
  amtPaid: number
  /** 0 being paid, 1 paid, 2 failed. */
  payState: number
}

export interface UnionPayState {
  /** Fen that are still unpaid. */
  amount: number
  unionPayResults?: UnionPayRecord[] | null
}

/** How a call that opens a business payment names the way. */
export interface TradeParams {
  payment: string
  paymentDetail: string
  accountCardId?: Id
  /** The MD5 digest of the pay password. */
  password?: string
}

/** A business payment that has been opened. For WeChat Pay it is that provider's record as well. */
export interface Trade extends Partial<WxpayRecord> {
  transId?: Id
  /** The order text for the Alipay app. */
  sign?: string
  /** The address of Alipay's page. */
  jumpUrl?: string
}
