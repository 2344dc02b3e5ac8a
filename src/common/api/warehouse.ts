import type { Flag, Id, Paging } from '.'
import type { GoodsPicture, SpecConfig } from './goods'
import type { WxpayRecord } from './pay'

type MemberSearch = Paging & { name?: string; phone?: string; customerType?: string }

declare module '.' {
  interface Calls {
    'GET /api/agent/goods/list/homepage': {
      params: Paging & { shop_id?: Id }
      data: { items?: AgentStockGoods[] | null; n_goods_total?: number }
    }
    /** With `shop_id`: that shop's cloud stock. Else what an application may buy; without an id, the user's own. */
    'GET /api/agent/goods/list': { params: Paging & { shop_id?: Id; apply_id?: Id }; data: AgentStockGoods[] }

    'POST /api/agent/stock/create': {
      params: { goods: StockItem[]; addr_id?: Id; remark?: string; receiver_shop_id?: Id; apply_id?: Id }
      data: StockPurchase
    }
    /** Has the server ask the provider, and offers the next payment. */
    'POST /api/agent/stock/pay': { params: { payment: 'wxpay'; transNo: string }; data: StockPurchase }
    'POST /api/agent/stock/move': {
      params: { sender_shop_id: Id; receiver_shop_id: Id; goods: StockItem[]; pay_password: string }
    }
    'GET /api/agent/stock/log/list': {
      params: Paging & {
        shopId?: Id
        type: StockDirection
        startTime?: string
        endTime?: string
        changeType?: string
      }
      data: AgentStockLog[]
    }

    'GET /api/team/junior/list': { params: MemberSearch; data: TeamChoice[] }
    /** `type`: the kind of account that is transferred from. */
    'GET /api/team/parallel/list': { params: MemberSearch & { type?: Id }; data: TeamChoice[] }

    'GET /api/dealer/transfer_spec/list': { data: SpecConversionGoods[] }
    /** `num`: the signed change of a spec. */
    'POST /api/dealer/transfer_spec/confirm': {
      params: { specs: { goodsId: Id; specId: Id; num: number }[] }
    }
    'GET /api/dealer/transfer_spec/log': { params: Paging; data: SpecConversionLog[] }
  }
}

/** One spec of a goods in the cloud warehouse. */
export interface AgentStockGoods {
  goods_id: number
  shop_id?: number
  goods_name?: string
  spec_id: number
  spec_name?: string
  spec_img?: GoodsPicture[] | null
  /** The stock. */
  num?: number
  /** The cost of one piece, in fen. */
  price?: number
  /** The user can't change its quantity. */
  disabled?: Flag
  orderItemSupportRemark?: Flag
  /** One assembly method may cover several units. */
  isMultiple?: Flag
  remark?: string
  spec_config?: SpecConfig | null
  /** The chosen quantity. */
  _num?: number
}

export interface StockItem {
  goods_id: Id
  spec_id: Id
  num: number
}

/** A first purchase, paid in one WeChat payment or in several. Amounts are in fen. */
export interface StockPurchase {
  transNo: string
  amtTotal: number
  /** Paid before the payment that is offered now. */
  amtPayment?: number
  /** The number of the payment that is offered now, from 1. */
  currPayTime?: number
  totalPayTime?: number
  maxEachPayAmt?: number
  /** None: all is paid, or the last payment is still being confirmed. */
  wxpay?: WxpayRecord | null
}

/** A member that stock or money can go to. */
interface TeamChoice {
  userId: number
  shopId?: number
  name?: string
  phone?: string
  pic?: string
  nameLevel?: string
}

/** The other party of a shift or of an account action. */
export interface ShiftMember {
  user_id: Id
  shop_id?: Id
  name?: string | null
  phone?: string | null
  pic?: string | null
  /** The level's name. */
  name_level?: string | null
}

export interface ConvertibleSpec {
  specId: number
  specName?: string
  num: number
}

/** The specs of a goods that share one price. A conversion keeps their `total`. */
export interface SpecPriceGroup {
  /** Fen. */
  price?: number
  total: number
  items?: ConvertibleSpec[] | null
}

export interface SpecConversionGoods {
  goodsId: number
  goodsName?: string
  imgUrl?: string
  specs?: SpecPriceGroup[] | null
}

export interface SpecConversionLog {
  tTransfer?: string
  /** `num`: the signed change. */
  items?: { imgUrl?: string; goodsName?: string; specName?: string; num?: number }[] | null
}

export type StockDirection = 'out' | 'in'

/** "agent_out": picked up. "move": shifted. */
export type StockChange = 'agent_out' | 'move_out' | 'move_in' | 'after_sale_in'

export interface AgentStockLog {
  changeType?: StockChange
  /** The id and the number of the order behind the change; of the after-sale for "after_sale_in". */
  changeForeignKey?: Id | null
  foreignKeyInfo?: string | null
  /** These two: the order of an "after_sale_in". */
  orderId?: Id | null
  orderNo?: string | null
  tOperate?: string
  ext?: {
    moveSenderName?: string
    moveSenderAvatar?: string
    moveSenderLevelName?: string
    moveReceiverName?: string
    moveReceiverAvatar?: string
    moveReceiverLevelName?: string
    /** The addressee of a pick-up. */
    agentAddrName?: string
  } | null
  itemList?:
    | {
        logId?: number
        goodsName?: string
        goodsImageUrl?: string
        /** `cnt` is signed. */
        details?: { id?: number; specName?: string; cnt?: number }[] | null
      }[]
    | null
}
