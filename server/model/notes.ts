import type { NoteGoods, NoteMedia, NoteType } from '@/common/api/content/notes'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { now } from './clock'
import { nextId } from './ids'
import { type Likeable, withLikes } from './likes'

/** What an author hands in. */
export interface NoteDraft {
  authorId: number
  type: NoteType
  title: string
  /** None: only the first tab lists it. */
  tabId?: number
  textBody?: string
  topicId?: number
  /** The pictures, or the one video. An article's one picture is its cover. */
  media: NoteMedia[]
  /** Beside those that the pictures' tags name. */
  goods?: NoteGoods[]
  /** An article's markup. */
  body?: string
  isWaiting?: boolean
  hasCommentsClosed?: boolean
}

export interface Note extends NoteDraft, Likeable {
  id: number
  publishedAt: number
}

export interface Topic {
  id: number
  title: string
  /** None: the company's own. */
  authorId?: number
}

const MOST_PICTURES = 9

export const NOTE_CATEGORY = 'recommendZone'

export const NOTE_TABS = [
  { id: 1, name: '推荐', allowPublish: false },
  { id: 2, name: '好物开箱', allowPublish: true },
  { id: 3, name: '使用心得', allowPublish: true },
  { id: 4, name: '生活日常', allowPublish: true },
]

export const QUESTION_TABS = [
  { id: 11, name: '全部', allowPublish: false },
  { id: 12, name: '商品咨询', allowPublish: true },
  { id: 13, name: '使用方法', allowPublish: true },
  { id: 14, name: '售后服务', allowPublish: true },
]

/** The newest first. */
export const notes = memory((): Note[] => [])
export const topics = memory((): Topic[] => [])

/** Whatever users write goes through here. */
export function checkWording(...texts: (string | undefined)[]) {
  if (texts.some((text) => /违禁|赌博|加微信/.test(text ?? ''))) throw new Refusal(87014, '内容含有违规信息')
}

export function checkTab(tabs: typeof NOTE_TABS, tabId?: number) {
  if (tabId && !tabs.some(({ id, allowPublish }) => id === tabId && allowPublish))
    throw new Refusal(1, '该分类不能发布')
}

/** A path of the author's phone is no address that others could open. */
export function checkUploaded(...addresses: (string | undefined)[]) {
  if (!addresses.every((address) => /^(https?:\/\/[^/]+)?\/media\//.test(address ?? '')))
    throw new Refusal(400, '资源尚未上传')
}

export function checkPictures(pictures: NoteMedia[]) {
  if (pictures.length > MOST_PICTURES) throw new Refusal(400, `最多上传${MOST_PICTURES}张图片`)
  checkUploaded(...pictures.flatMap(({ originUrl, thumbUrl }) => [originUrl, thumbUrl]))
}

/** A note under review is its author's alone. */
export const isVisibleTo = (userId: number, note: Note) => !note.isWaiting || note.authorId === userId

export function findNote(place: Place, noteId: number): Note {
  const note = notes(place).find(({ id }) => id === noteId)
  if (!note) throw new Refusal(404, '笔记不存在')
  return note
}

export function publishNote(place: Place, draft: NoteDraft, id = nextId(place)): Note {
  const { tabId, topicId, title, textBody } = draft
  checkTab(NOTE_TABS, tabId)
  if (topicId && !topics(place).some((topic) => topic.id === topicId)) throw new Refusal(404, '话题不存在')
  checkWording(title, textBody)
  const note = { ...draft, id, publishedAt: now(place), ...withLikes() }
  notes(place).unshift(note)
  return note
}
