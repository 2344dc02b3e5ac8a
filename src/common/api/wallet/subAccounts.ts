import type { Id, Paging } from '..'

// Passwords travel as their digests.

declare module '..' {
  interface Calls {
    'GET /api/user/sub_account/list': { params: Paging; data: SubAccount[] }
    'GET /api/user/sub_account/info': { params: { acctId: Id }; data: SubAccount }
    'POST /api/user/sub_account/add': { params: { name: string; account: string; password: string } }
    'POST /api/user/sub_account/modify': { params: { acctId: Id; name: string; password?: string } }
    'POST /api/user/sub_account/delete': { params: { acctId: Id } }
  }
}

export interface SubAccount {
  acctId: Id
  /** The person's. */
  name: string
  /** What they log in with. It never changes. */
  account: string
}
