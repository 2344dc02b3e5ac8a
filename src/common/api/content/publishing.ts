import type { Id } from '..'
import type { NoteGoods, NoteMedia } from './notes'

declare module '..' {
  interface Calls {
    /** Its goods travel in the tags of its pictures. Code 87014, here and below: against the community's rules. */
    'POST /api/moment/pub/zone/image': { params: NoteWords & { image: NoteMedia[] }; data: Published }
    'POST /api/moment/pub/zone/video': {
      params: NoteWords & { video: NoteMedia; goods?: NoteGoods[] }
      data: Published
    }
  }
}

interface NoteWords {
  title: string
  /** Empty: no category. */
  tabId?: Id
  textBody?: string
  topicId?: Id
}

/** A note, a question or an answer that the server has taken. */
export interface Published {
  id: number
  type?: string
  /** Of a note. */
  category?: string
  /** "wait": under review. */
  status?: 'wait' | 'approved'
}
