import type { UserProfile } from '@/common/api/account'
import type { AddressRecord, SavedAddress } from '@/common/api/address'
import type { AgentRecord, SellingPolicy } from '@/common/api/dealer'
import type { GoodsPicture, GoodsRecord } from '@/common/api/goods'
import type { HomeConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'

/** A user with everything that the server knows of them. */
export interface Person extends UserProfile {
  info: UserProfile['info'] & { user_id: number }
  addresses: SavedAddress[]
  /** None: no dealer. */
  agent?: AgentRecord
  /** The page that must be completed before the app can be used. */
  forward?: string
  /** State of the application for a membership: 0 waits, 1 approved, -1 refused. */
  audit?: number
}

export interface Category {
  cat_id: number
  cat_name: string
  /** 0: a category of the first level. */
  parent_id: number
  /** How many goods it holds. */
  num: number
  icon: string
}

export interface OrderLine {
  id: number
  order_id: number
  goods_id: number
  spec_id: number
  shop_id: number
  goods_name: string
  spec_name: string
  price: number
  num: number
  img: GoodsPicture
}

/** Amounts are in fen. */
export interface Order {
  order_id: number
  order_no: string
  /** Who placed it. */
  user_id: number
  order_type: string
  /** 0 cancelled, 1 placed, 2 to ship, 3 shipped, 4 completed. */
  order_state: number
  /** 1 unpaid, 3 paid. */
  pay_state: number
  t_created: string
  amt_total: number
  amt_goods: number
  amt_logistics: number
  items: OrderLine[]
  address?: AddressRecord
  [key: string]: unknown
}

/** A brand company with its made-up data. */
export interface Tenant {
  /** The platform code. */
  code: string
  config: HomeConfig
  companyConfig: Record<string, unknown>
  /** The first is the company's head shop. */
  shops: ShopRecord[]
  /** The first is the main user. */
  people: Person[]
  categories: Category[]
  goods: GoodsRecord[]
  /** The pools of a dealer company. */
  policies: SellingPolicy[]
  orders: Order[]
}
