import type { Flag } from '..'
import type { NoteMedia } from '../content/notes'
import type { ContentBanner, Likes, Writer } from '../content/shared'

interface Asked extends Writer {
  id: number
  type?: string
  title?: string
  textBody?: string
  image?: NoteMedia[] | null
  /** Answers may be added. */
  allowReact?: Flag
  /** The number of answers. */
  reactCount?: number
}

export interface Question extends Asked {
  /** The first answers. */
  react?: Answer[] | null
}

/** A question as the feed has it. */
export interface ListedQuestion extends Asked {
  /** One featured answer. */
  react?: Answer | null
}

export interface Answer extends Writer, Likes {
  id: number
  content?: string
  /** Its first ten characters are the date. */
  reTime?: string
}

/** `momentId` and `title` are those of its question. */
export interface OwnAnswer extends Answer {
  momentId?: number
  title?: string
}

export interface QuestionConfig {
  banner?: ContentBanner[] | null
  /** Answering is open. */
  recommendation?: Flag
}
