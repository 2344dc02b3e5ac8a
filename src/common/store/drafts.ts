import { platform } from '@/platform'

const WRITER_KEY = 'draft_writer'

/** Where each picture of a note, or its video, keeps its goods. */
export const NOTE_GOODS_KEYS = Array.from({ length: 10 }, (_, position) => `c_goods${position}`)

const DRAFT_KEYS = {
  note: ['dy_content', 'dy_title', 'dy_tab', 'topic', 'c_image', ...NOTE_GOODS_KEYS],
  question: ['ex_content', 'ex_title', 'ex_tab', 'ex_image'],
}

export function forgetDraft(kind: keyof typeof DRAFT_KEYS) {
  for (const key of DRAFT_KEYS[kind]) platform.storage.remove(key)
}

/** Drafts wait for their writer, also through a logout. Whoever else logs in finds none. */
export function claimDrafts(user: string) {
  if ((platform.storage.get(WRITER_KEY) ?? user) !== user) {
    forgetDraft('note')
    forgetDraft('question')
  }
  platform.storage.set(WRITER_KEY, user)
}
