/*
 * Types the calls that book coded goods without naming an order, and those that list past bookings
 * and the agents. Codes are gathered first and then sent together as pairs of code and spec; the
 * route decides whether they go out, to an agent or back.
 */
import type { Id, Paging } from '..'
import type { CodeMove, CodeOfSpec } from '.'

declare module '..' {
  interface Calls {
    'GET /api/antifake/display/shipmentCode': { data: { showSalesCode?: boolean } }
    'GET /api/securityCode/getgoodsbyid': {
      params: { goodsId: Id; specId: Id }
      data: { specs?: { spec_id: Id; spec_stock_num: number }[] | null }
      atWork: true
    }
    'POST /api/securityCode/mix/logistics': {
      /**
       * Sales and self use share this route, so the type must tell them apart; distribution has
       * its own and requires a buyer's id.
       */
      params: Booking & { logisticsType: 'out' | 'self'; buyerName?: string }
      atWork: true
    }
    'POST /api/securityCode/split/distribution/logistics': { params: Booking & { buyerUserId: Id } }
    'POST /api/securityCode/return/logistics': { params: { codeIds: CodeOfSpec[] } }
    /** "out" holds self use too. */
    'GET /api/securityCode/logistics/record/list': {
      params: Paging & { type: FreeScanMode }
      data: FreeScanRecord[]
    }
    'GET /api/agent/list/new': { params: Paging & { queryStr?: string }; data: AgentListItem[] }
  }
}

interface Booking {
  codeIds: CodeOfSpec[]
  sellerUserId?: Id
}

/**
 * Narrower than `CodeMove`: "self" can't be asked for.
 */
export type FreeScanMode = 'out' | 'distribution' | 'return'

export interface FreeScanRecord {
  id: Id
  /**
   * Tells self use from a sale in an "out" list.
   */
  logistics: CodeMove
  sn: string
  unit?: string
  scanCount?: number
  goodsName?: string
  specName?: string
  pic?: string
  /** Who got the goods, or gave them back. */
  userName?: string
  time?: string
}

export interface AgentListItem {
  userId: Id
  name?: string
  phone?: string
  avatar?: string
  levelName?: string
}
