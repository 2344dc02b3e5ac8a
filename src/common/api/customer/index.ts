import type { Flag, Id, Paging } from '..'
import type { OrderRecord } from '../order'

declare module '..' {
  interface Calls {
    'GET /api/customer/list': { params: Paging & Partial<CustomerFilter>; data: CustomerRow[] }
    'GET /api/customer/level/list': { data: { level_id: Id; level_name: string }[] }
    'GET /api/shop/user/permissions': { data: PermissionGroup[] }
    'POST /api/shop/user/create': { params: { pageName: 'create_customer'; extFields: ExtendFieldValue[] } }

    'GET /api/customer/detail': { params: { customer_id: Id }; data: Customer }
    'POST /api/customer/update': { params: { customerId: Id; param: SavedField[] } & ChatContact }
    'GET /api/customer/rfm': { params: { customer_id: Id }; data: RfmSummary }
    'GET /api/customer/order/list': { params: Paging & { customer_id: Id }; data: OrderRecord[] }
    'GET /api/customer/interaction/list': { params: Paging & FollowedUser; data: FollowUp[] }
    'POST /api/customer/interaction/create': { params: FollowedUser & { content: string } }

    'GET /api/customer/detail_external': Calls['GET /api/customer/detail']
    'POST /api/customer/update_external': Calls['POST /api/customer/update']
    'GET /api/customer/rfm_external': Calls['GET /api/customer/rfm']
    'GET /api/customer/order/list_external': Calls['GET /api/customer/order/list']
    'GET /api/customer/interaction/list_external': Calls['GET /api/customer/interaction/list']
    'POST /api/customer/interaction/create_external': Calls['POST /api/customer/interaction/create']
  }
}

/** In enterprise chat: the customer as the page's address names them. */
export interface ChatContact {
  external_user_id?: Id
}

type FollowedUser = ChatContact & { customer_user_id?: Id | null }

export type FilterRange = 'latest_consume' | 'join' | 'bind' | 'upgrade'
export type FilterDate = `${FilterRange}_${'start' | 'end'}_time`
/** Ids, joined by ",". */
export type FilterList = 'level_id_list' | 'label_id_list' | 'enterprise_label_list'

/** Dates are "yyyy-MM-dd". Frequency and volume are lower bounds as typed: the volume is in yuan. */
export type CustomerFilter = Record<
  'name' | 'consume_frequency' | 'consume_volume' | FilterList | FilterDate,
  string
>

export interface CustomerRow {
  customer_id?: Id
  alias?: string
  nickname?: string
  avatar?: string
  /** `is_agent` marks the seller's own labels; the others are the enterprise's. */
  labels?: { name: string; is_agent?: Flag; editable?: Flag }[] | null
}

export interface PermissionGroup {
  list?: { code: string; state?: Flag }[] | null
}

export interface ExtendFieldValue {
  frontFieldName: string
  fieldName: string
  fieldValue: string
}

export interface Customer {
  id: Id
  customer_id: Id
  /** None: the customer has no account. */
  customer_user_id?: Id | null
  /** 1: the seller's own; 2: the company's, in the seller's care. */
  belong_type?: number
  alias?: string
  nickname?: string
  avatar?: string
  vip_level_name?: string
  my_agent?: Flag
  agent_level_name?: string
  invitor_nickname?: string
  invitor_avatar?: string
  source?: string
  base_field_list?: CustomerField[] | null
  /** A region is three rows, titled "省", "市" and "区". */
  other_field_list?: CustomerField[] | null
}

export interface CustomerField {
  id?: Id
  /** Also names the row when it is saved. */
  title: string
  value?: string | number | string[] | null
  format?: 'region' | 'image' | 'radio' | 'date' | (string & {})
  /** What the row holds, as "phone", "email" or "age". */
  keyFlag?: string
  required?: Flag
  /** Binds text rows only. */
  editable?: Flag
  /** Goes back as it came. */
  operationDimension?: string | number
  /** The options of a radio row. */
  initValue?: string[] | null
}

export interface SavedField extends Pick<CustomerField, 'title' | 'keyFlag' | 'operationDimension'> {
  value: string | number
}

/** Recency, frequency and amount (in fen) of the purchases up to yesterday. */
interface RfmSummary {
  recentPayTime?: string
  frequency?: number
  monetary?: number
}

export interface FollowUp {
  content: string
  created_at?: string
}
