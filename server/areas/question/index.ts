/*
 * Serves the community's questions and answers out of `./store`. `toQuestion` and `toAnswer` build
 * what the app is told, and the endpoints differ in what they add as `react`: the best liked
 * answer in the list, the first few in the detail, nothing for one's own questions. Further
 * answers are fetched by offset. New questions and answers are reported as approved at once.
 */
import type { NoteMedia } from '@/common/api/content/notes'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  number,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  text,
} from '../../endpoint'
import { hero } from '../../media'
import { timeText } from '../../model/clock'
import { likeables, likeCountOf, toLikes } from '../../model/likes'
import { QUESTION_TABS } from '../../model/notes'
import { toWriter } from '../content/community/records'
import {
  type Answer,
  answerQuestion,
  answers,
  answersTo,
  askQuestion,
  deleteAnswer,
  findAnswer,
  findQuestion,
  type Question,
  questions,
} from './store'

const FIRST_ANSWERS = 5
/**
 * From 1 to 1000 characters; the s flag lets the dot match line breaks, so texts of several
 * paragraphs pass.
 */
const longText = text(/^.{1,1000}$/s)

// Set when the module loads, so finding an answer under this key depends on the module being
// imported.
likeables.recommendation = findAnswer

const toAnswer = (call: Call<unknown>, answer: Answer) => ({
  id: answer.id,
  content: answer.content,
  reTime: timeText(answer.answeredAt),
  ...toWriter(call, answer.authorId),
  ...toLikes(call, answer),
})

/**
 * `reactCount` covers all the answers that `answersTo` gives, even where only one or a few are
 * sent along.
 */
function toQuestion(call: Call<unknown>, question: Question) {
  const { id, title, textBody, image, authorId, isClosed } = question
  return {
    id,
    type: 'question',
    title,
    textBody,
    image,
    ...toWriter(call, authorId),
    allowReact: !isClosed,
    reactCount: answersTo(call, question).length,
  }
}

/** The best liked answer is the featured one. */
function toListed(call: Call<unknown>, question: Question) {
  // The sort is stable, so with 2, 5 and 5 likes the first of the two with 5 wins. Without answers
  // `best` is undefined and `react` becomes null.
  const [best] = answersTo(call, question).sort((a, b) => likeCountOf(b) - likeCountOf(a))
  return { ...toQuestion(call, question), react: best ? toAnswer(call, best) : null }
}

export const endpoints: Area = {
  'GET /api/moment/question/config': endpoint({
    login: 'optional',
    answer: () => ({
      recommendation: true,
      banner: [
        {
          imageUrl: hero(
            ['light-bulb', 'speech-balloon', 'red-question-mark'],
            '有问必答',
            '看看我的提问和回答',
            'blue',
          ),
          redirectUrl: '/pages_sub/explore/homepage',
        },
      ],
    }),
  }),
  'GET /api/moment/note/question/list': endpoint({
    login: 'optional',
    params: { ...paging, tabId: optional(id()) },
    answer(call) {
      // The first tab gathers the others.
      const { tabId = QUESTION_TABS[0]?.id } = call.params
      // Leaving out `tabId` means the first tab, which lets every question through; any other id
      // takes only the questions filed under it.
      const listed = questions(call).filter((one) => tabId === QUESTION_TABS[0]?.id || one.tabId === tabId)
      return paged(
        listed.map((question) => toListed(call, question)),
        call.params,
      )
    },
  }),
  'GET /api/moment/question/detail': endpoint({
    login: 'optional',
    params: { id: id() },
    answer(call) {
      const question = findQuestion(call, call.params.id)
      // Here `react` is an array, empty if nobody has answered, unlike in the list, where it is
      // one answer or null.
      const first = answersTo(call, question).slice(0, FIRST_ANSWERS)
      return { ...toQuestion(call, question), react: first.map((answer) => toAnswer(call, answer)) }
    },
  }),
  'GET /api/moment/react/list': endpoint({
    login: 'optional',
    params: { id: id(), startIndex: number(0), pageSize: number(1, 100) },
    answer(call) {
      const { id, startIndex, pageSize } = call.params
      const all = answersTo(call, findQuestion(call, id)).map((answer) => toAnswer(call, answer))
      // `startIndex` counts answers, not pages: 5 with a `pageSize` of 10 gives the sixth to the
      // fifteenth, right after those sent with the detail. The total is that of all the question's
      // answers, whatever the slice holds.
      return new Paged(all.slice(startIndex, startIndex + pageSize), all.length)
    },
  }),
  'GET /api/moment/question/my/list': endpoint({
    params: paging,
    answer(call) {
      const own = questions(call).filter(({ authorId }) => authorId === call.userId)
      return paged(
        own.map((question) => toQuestion(call, question)),
        call.params,
      )
    },
  }),
  'GET /api/moment/react/my/list': endpoint({
    params: paging,
    answer(call) {
      const own = answers(call)
        .filter(({ authorId }) => authorId === call.userId)
        .map((answer) => ({
          ...toAnswer(call, answer),
          momentId: answer.question.id,
          title: answer.question.title,
        }))
      return paged(own, call.params)
    },
  }),
  'POST /api/moment/pub/question': endpoint({
    params: {
      title: longText,
      tabId: optional(id()),
      textBody: optional(longText),
      image: optional(listOf(json<NoteMedia>())),
    },
    answer(call) {
      const { title, tabId, textBody, image } = call.params
      const question = askQuestion(call, { authorId: call.userId, title, tabId, textBody, image })
      return { id: question.id, type: 'question', status: 'approved' as const }
    },
  }),
  'POST /api/moment/pub/react': endpoint({
    params: { id: id(), content: longText },
    answer(call) {
      const question = findQuestion(call, call.params.id)
      // The question itself is handed over, not its id; the list of one's own answers reads `id`
      // and `title` from `answer.question`.
      const answer = answerQuestion(call, { question, authorId: call.userId, content: call.params.content })
      return { id: answer.id, type: 'react', status: 'approved' as const }
    },
  }),
  'POST /api/moment/react/delete': endpoint({
    params: { id: id(), type: oneOf('question') },
    // `type` admits 'question' alone and chooses nothing here; only the id is handed on.
    answer: (call) => deleteAnswer(call, call.params.id),
  }),
}
