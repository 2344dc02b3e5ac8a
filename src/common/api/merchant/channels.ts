import type { Id, Paging } from '..'

interface PayTypeGroup {
  /** 0: under application. 1: opened. 2: neither. */
  status: number
  /** Joined by "、". */
  payTypeNames?: string
  payTypes?: Id[]
}

export interface PayWayState {
  /** 10: WeChat. 20: Alipay. 40: UnionPay. */
  payWay: number
  /** How many pay types it offers. */
  payLength?: number
  stateList?: PayTypeGroup[]
}

export interface PayChannelApplication {
  id: number
  payName?: string
  /** 0: under application. 1: opened. 2: failed. */
  status?: number
  /** Why it failed. */
  remark?: string
  servicePhone?: string
  createdTime?: string
}

export interface PayChannel {
  payChannelId: Id
  payName?: string
  /** 0: the shop has it. 1: it can be applied for. Any other: it can't. */
  state?: number
  description?: string
}

declare module '..' {
  interface Calls {
    'GET /api/get/pay/channel/getIncomingByPayWay': { data: PayWayState[] }
    'GET /api/get/pay/channel/list': { params: { payWay: Id }; data: PayChannel[] }
    'GET /api/apply/pay/channel/list': { params: Paging & { payWay: Id }; data: PayChannelApplication[] }
    'POST /api/apply/pay/channel': { params: { payChannelIds: Id[]; servicePhone: string } }
    /** The picture of the code with which a merchant is authorised at WeChat. */
    'GET /api/apply/pay/channel/wx/code/url': { data: string | null }
  }
}
