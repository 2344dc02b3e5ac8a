import type { Flag, Id, Paging } from '.'

declare module '.' {
  interface Calls {
    /** The types that stand side by side, and those that stand one under another. */
    'GET /api/notice/station/home/list': {
      data: { horizontals?: MessageGroup[] | null; verticals?: MessageGroup[] | null }
    }
    /** Marks all as read. */
    'GET /api/notice/station/clearUnRead': { data: null; changes: true }
    'GET /api/notice/station/listByMsgTypeId': { params: Paging & { msgTypeId: Id }; data: StationMessage[] }
    /** Marks one as read. */
    'GET /api/notice/station/clearById': { params: { id: Id; msgTypeId: Id }; changes: true }
  }
}

declare module './home' {
  interface MineConfig {
    message?: MessageSettings
  }
}

/** Each by the id of a message type. */
export interface MessageSettings {
  icons?: Record<string, string>
  names?: Record<string, string>
  hide?: Record<string, Flag>
}

/** The messages of one type. */
export interface MessageGroup {
  msgTypeId: number
  name?: string
  unReadNum?: number
  /** Of the newest. */
  title?: string
  createTime?: string
}

export interface StationMessage {
  id: number
  readState?: Flag
  /** The address that it opens. */
  toPage?: string
  title?: string
  /** That of an interactive message holds markup. */
  content?: string
  createTime?: string
}
