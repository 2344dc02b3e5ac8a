import { platform } from '@/platform'

/** Where each picture of a note, or its video, keeps its goods. */
export const NOTE_GOODS_KEYS = Array.from({ length: 10 }, (_, position) => `c_goods${position}`)

/** What is stored of a text in the making, and goes when it is published. */
const DRAFT_KEYS = {
  note: ['dy_content', 'dy_title', 'dy_tab', 'topic', 'c_image', ...NOTE_GOODS_KEYS],
  question: ['ex_content', 'ex_title', 'ex_tab', 'ex_image'],
}

export function forgetDraft(kind: keyof typeof DRAFT_KEYS) {
  for (const key of DRAFT_KEYS[kind]) platform.storage.remove(key)
}
