import type { Flag, Id } from '..'
import type { AddressRecord } from '../address'

declare module '..' {
  interface Calls {
    'GET /api/home/conf': { params: ShopQuery & { onlyshop?: Flag }; data: { shop?: ShopRecord } }
    /** For the company type "agent": a shop, with the user's own beside it. */
    'GET /api/shop/info': { params: ShopQuery; data: { shop?: ShopRecord; my_shop?: ShopRecord | null } }
    'POST /api/shop/switch': { params: { shopId: Id } }
    'POST /api/shop/update/shopName': { params: { name: string; shopId: Id } }
    /** The stores that the user manages. */
    'GET /api/manager/shops': { data: ManagedShop[] }
    'GET /api/seller/profile': { data: SellerProfile }
    /** Whether the user is an agent, with the shop that agents get. */
    'POST /api/agent/auth': { data: { is_agent?: Flag; shop?: ShopRecord | null } }
  }
}

export interface OwnShop {
  shop_id?: number
  company_id?: number
  name?: string
  shop_name?: string
}

export interface ShopRecord {
  shop_id: number
  company_id?: number
  name?: string
  phone?: string
  cover?: string
  shop_logo?: string
  /** Its banners. */
  bg?: { url?: string; link?: string }[] | null
  /** Its owner as an agent. */
  agent?: { level?: { name?: string } | null } | null
  share_title?: string
  province?: string
  city?: string
  county?: string
  detail?: string
  /** Where goods are picked up. */
  address?: Pick<AddressRecord, 'province' | 'city' | 'county' | 'detail' | 'latitude' | 'longitude'> | null
  config?: ShopSwitches | null
  /** The owner. */
  user_id?: number | string
  /** 2: frozen. */
  user_state?: number
  is_delete?: Flag
  shop_state?: Flag
  in_business?: Flag
  switchable?: Flag
  /** The user may manage it. */
  has_manage_auth?: Flag
  company?: {
    company_id?: number
    company_name?: string
    company_code?: string
    /** The company's head shop. */
    shop_id?: number
  }
  /** The user's own shop, for the company type "agent". */
  my_shop?:
    | (OwnShop &
        Pick<ShopRecord, 'user_state' | 'is_delete'> & {
          has_manage_auth?: Flag
          config?: ShopSwitches | null
        })
    | null
}

/** The ways in which a shop delivers. */
export interface DeliverySwitches {
  logistics_express?: Flag
  logistics_self_take?: Flag
  /** Within the city. */
  logistics_store?: Flag
  /** There, through the delivery service too. */
  logistics_dada?: Flag
}

export interface ShopSwitches extends DeliverySwitches {
  /** Its owner may put goods on sale and take them off. */
  modify_shelves?: Flag
  /** May take in goods of the company's catalogue, and delete the shop's own. */
  select_goods?: Flag
  modify_price?: Flag
}

export interface ManagedShop {
  shop_id: number
  shop_name?: string
  /** "toBC": it sells to dealers too; "toC": to consumers only. */
  shop_mode?: string
}

/** What a seller sees of the own shop. Amounts are in fen. */
export interface SellerProfile {
  info?: { level?: { name?: string } }
  account?: { amt_total?: number }
  order?: { to_pay?: number; to_deliver?: number; delivered?: number }
}

interface ShopQuery {
  shop_id?: Id
  company_id?: Id
}
