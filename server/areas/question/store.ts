/*
 * Keeps the questions and the answers of a place in two lists and holds the rules for adding and
 * deleting them. New entries are checked before they are stored, and they go to the front of their
 * list. An answer points to its question, and the answers to a question are found by comparing
 * that question's id. Deleting starts from a lookup by id, then compares the author with the
 * caller, and only then changes a list.
 */
import type { NoteMedia } from '@/common/api/content/notes'
import { type Call, Refusal } from '../../endpoint'
import { now } from '../../model/clock'
import { nextId } from '../../model/ids'
import { type Likeable, withLikes } from '../../model/likes'
import { checkPictures, checkTab, checkWording, QUESTION_TABS } from '../../model/notes'
import { memory, type Place } from '../../world'

interface QuestionDraft {
  authorId: number
  title: string
  tabId?: number
  textBody?: string
  image?: NoteMedia[]
}

export interface Question extends QuestionDraft {
  id: number
  /** It takes no more answers. */
  isClosed?: boolean
}

export interface Answer extends Likeable {
  id: number
  /**
   * The stored question itself rather than a copy, when it comes from askQuestion or findQuestion,
   * so closing it later also shows here.
   */
  question: Question
  authorId: number
  content: string
  answeredAt: number
}

/** The newest first. */
export const questions = memory((): Question[] => [])
export const answers = memory((): Answer[] => [])

export const answersTo = (place: Place, asked: Question) =>
  answers(place).filter(({ question }) => question.id === asked.id)

export function findQuestion(place: Place, questionId: number): Question {
  const question = questions(place).find(({ id }) => id === questionId)
  if (!question) throw new Refusal(404, '问题不存在')
  return question
}

export function findAnswer(place: Place, answerId: number): Answer {
  const answer = answers(place).find(({ id }) => id === answerId)
  if (!answer) throw new Refusal(404, '回答不存在')
  return answer
}

/**
 * Seeds pass fixed ids; without one the next free id of the place is drawn.
 */
export function askQuestion(place: Place, draft: QuestionDraft, id = nextId(place)): Question {
  checkTab(QUESTION_TABS, draft.tabId)
  checkPictures(draft.image ?? [])
  checkWording(draft.title, draft.textBody)
  const question = { ...draft, id }
  questions(place).unshift(question)
  // This is the object in the list, so a caller can still change it, as the seeds do with
  // isClosed.
  return question
}

export function answerQuestion(
  place: Place,
  draft: Pick<Answer, 'question' | 'authorId' | 'content'>,
  id = nextId(place),
): Answer {
  if (draft.question.isClosed) throw new Refusal(1, '该问题已关闭回答')
  checkWording(draft.content)
  const answer = { ...draft, id, answeredAt: now(place), ...withLikes() }
  answers(place).unshift(answer)
  return answer
}

/**
 * The item must be in the list. For a missing one indexOf gives -1, and splice would then remove
 * the last entry.
 */
const takeOut = <T>(list: T[], item: T) => void list.splice(list.indexOf(item), 1)

/** Its answers go with it. */
export function deleteQuestion(call: Call<unknown>, questionId: number) {
  const question = findQuestion(call, questionId)
  if (question.authorId !== call.userId) throw new Refusal(403, '只能删除自己的提问')
  // answersTo filters into a new array, so taking answers out of the stored list does not disturb
  // this loop.
  for (const answer of answersTo(call, question)) takeOut(answers(call), answer)
  takeOut(questions(call), question)
}

export function deleteAnswer(call: Call<unknown>, answerId: number) {
  const answer = findAnswer(call, answerId)
  if (answer.authorId !== call.userId) throw new Refusal(403, '只能删除自己的回答')
  takeOut(answers(call), answer)
}
