import type { Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/contact/chat/group/list': { params: Paging & ChatGroupQuery; data: ChatGroup[] }
    /** `timeType` is 1 for today, 2 for all time. */
    'GET /api/workwx/delete_contacts/list': { params: Paging & { timeType: number }; data: DeletedContact[] }
    'GET /api/wechat/jsapi': { params: { url: string; type?: 'direct' }; data: PageSignature }
  }
}

interface ChatGroupQuery {
  /** Part of the name of a group, its owner or a member. */
  content?: string
  /** By 1 creation, 2 members, 3 joined today, 4 left today. */
  sortType: number
  /** 1 rising, 2 falling. */
  sortDirection: number
}

export interface ChatGroup {
  name: string
  totalPersonNum: number
  ownerName: string
  clientNum: number
  todayJoinNum: number
  todayExitNum: number
}

export interface DeletedContact {
  id: Id
  contactsAvatar?: string
  contactsName: string
  delTime: string
  /** The colleague whose contact it was. */
  followerName: string
}

/** Proves to the chat client that a page is the company's. */
interface PageSignature {
  corpId: string
  agentId: Id
  timestamp: number | string
  nonceStr: string
  signature: string
}
