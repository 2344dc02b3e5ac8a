import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    /** The guides of the current store; without paging, all of them. */
    'GET /api/worker/guide/list': { params: Paging; data: GuideRecord[]; atWork: true }
    /** The user's own record in the current store. */
    'GET /api/worker/guide/curr': { data: GuideRecord | null; atWork: true }
    'GET /api/shop/manage/guide/list': { params: Paging; data: GuideRecord[]; atWork: true }
    /** Gets the path of the invitation page. Answers with its code's picture, and the `page` that the code opens. */
    'POST /api/shop/manage/qrcode': {
      params: { url: string }
      data: { url?: string; page?: string }
      changes: false
    }
    'POST /api/shop/manage/manager/info': { params: GuideInvitation; data: GuideInviter; changes: false }
    'POST /api/shop/manage/guide/create': { params: GuideInvitation & { name: string; phone: string } }
    'POST /api/shop/manage/guide/delete': { params: { userId: Id }; atWork: true }
    'POST /api/shop/manage/guide/permission/list': {
      params: { userId: Id }
      data: GuidePermission[]
      changes: false
      atWork: true
    }
    'POST /api/shop/manage/guide/permission/update': {
      params: { id: Id; state: 0 | 1; userId: Id }
      atWork: true
    }
    /** The stores in which the user works. */
    'GET /api/seller/shops': { data: SellerShop[] }
  }
}

/** Somebody who works in a store. */
export interface GuideRecord {
  userId: number
  name?: string
  avatar?: string
  /** "manager" or "clerk". */
  identity?: string
}

export interface GuideInvitation {
  shopId: Id
  inviteCode: string
  /** By which the server knows the invitation, as its link has it. */
  ddl?: string
}

interface GuideInviter extends GuideRecord {
  shopName?: string
}

/** A group of the things that a guide may be allowed to do. */
interface GuidePermission {
  catId: number
  catName?: string
  list?: PermissionEntry[] | null
}

export interface PermissionEntry {
  id: number
  name?: string
  /** 1 on, 0 off. */
  state?: number
}

export interface SellerShop {
  shop_id: Id
  company_id?: Id
  /** The user's role there, as a guide's. */
  identity?: string
  name?: string
  shop_logo?: string
  company_name?: string
}
