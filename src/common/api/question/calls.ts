import type { Id, Paging } from '..'
import type { NoteMedia } from '../content/notes'
import type { Published } from '../content/publishing'
import type { Answer, ListedQuestion, OwnAnswer, Question, QuestionConfig } from './records'

declare module '..' {
  interface Calls {
    'GET /api/moment/question/config': { data: QuestionConfig }
    'GET /api/moment/note/question/list': { params: Paging & { tabId?: Id }; data: ListedQuestion[] }
    'GET /api/moment/question/detail': { params: { id: Id }; data: Question }
    /** The answers to the question `id`, from the position `startIndex` on. */
    'GET /api/moment/react/list': {
      params: Paging & { id: Id; startIndex: number; pageSize: number }
      data: Answer[]
    }
    'GET /api/moment/question/my/list': { params: Paging; data: Question[] }
    'GET /api/moment/react/my/list': { params: Paging; data: OwnAnswer[] }
    /** Code 87014, here and for an answer: against the community's rules. */
    'POST /api/moment/pub/question': {
      params: { title: string; tabId?: Id; textBody?: string; image?: NoteMedia[] }
      data: Published
    }
    /** Answers the question `id`. */
    'POST /api/moment/pub/react': { params: { id: Id; content: string }; data: Published }
    /** Deletes an answer. A question is deleted as a note is. */
    'POST /api/moment/react/delete': { params: { id: Id; type: 'question' } }
  }
}
