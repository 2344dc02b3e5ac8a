/*
 * Fills an opened world with twelve questions about its goods, together with their answers, likes
 * and pictures. The data goes through askQuestion and answerQuestion, so seeded entries pass the
 * same checks as those of users. Both functions put new entries at the front of their lists, which
 * is why the loops here run from the oldest entry to the newest. Nothing is random: the index of a
 * question decides its words, author, pictures and answers.
 */
import { thumbnail } from '../../media'
import { ago, HOUR } from '../../model/clock'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { answerQuestion, askQuestion } from './store'

const FIRST_QUESTION = 701
const QUESTION_COUNT = 12

/** What people ask of a goods: the words after its name, their tab, and the text. */
const ASKED = [
  [
    '适合送长辈吗？',
    12,
    '下个月回老家，想给爸妈和几位长辈带点东西。看评价都说不错，就是不知道包装够不够体面，路上要坐五六个小时的车，会不会压坏？有送过的朋友说说真实感受吗？先谢谢大家。',
  ],
  ['平时怎么存放比较好？', 13, '一次买得有点多，怕放坏了'],
  ['收到后不满意可以退吗？', 14, undefined],
  ['不同规格差别大吗？', 12, '第一次买，不知道选哪一种'],
] as const

const ANSWERED = [
  '我前后买过三次，自己用过也送过人。包装是加厚的，路上不怕压；品质一直很稳定，没有踩过雷。建议先买小规格试一试，合适再趁活动多囤一些，有问题直接找客服，处理得很快。',
  '问过客服了，详情页写得很清楚，照着来就行。',
  '可以放心，我家一直在回购。',
  '建议先看看追评，比较真实。',
  '我上周刚收到，比预想的好。',
  '同问，蹲一个官方回复。',
  '找店主聊一下，回复很及时。',
]

const ANSWER_COUNTS = [12, 3, 0, 5, 1, 2]
const LIKES = [12_600, 48, 0, 6, 0]
/** Places among the company's people; the main user is the first. */
const AUTHORS = [3, 0, 5, 8, 6]

function seedQuestion(place: Place, index: number) {
  const { goods, people } = place.tenant
  // Turns beyond the five places start over: turn 6 takes AUTHORS[1], which is people[0], the main
  // user.
  const personAt = (turn: number) => people[AUTHORS[turn % AUTHORS.length] ?? 0]?.info.user_id ?? 0
  // With five goods, question 3 is about goods[6 % 5], the second one. A company without goods
  // gives undefined here, and no question is asked.
  const about = goods[(index * 2) % goods.length]
  const [words, tabId, textBody] = ASKED[index % ASKED.length] ?? []
  if (!about) return
  // Questions 0, 3, 6 and 9 get up to three pictures of the goods, the others none.
  const pictures = index % 3 ? [] : about.pictures.slice(0, 3)
  const image = pictures.map((originUrl) => ({ originUrl, thumbUrl: thumbnail(originUrl) }))
  const draft = {
    authorId: personAt(index),
    title: `${about.name.split(' ')[0]}${words}`,
    tabId,
    textBody,
    image,
  }
  const question = askQuestion(place, draft, FIRST_QUESTION + index)
  // Question 0 gets 12 answers and question 2 none, as its loop starts at -1. The ids are (index +
  // 1) * 20 + turn, so question 0 uses 20 to 31 and question 1 starts at 40; more than 20 answers
  // to a question would make ids collide.
  for (let turn = (ANSWER_COUNTS[index % ANSWER_COUNTS.length] ?? 0) - 1; turn >= 0; turn--) {
    const content = ANSWERED[(index + turn) % ANSWERED.length] ?? ''
    const answer = ago(place, turn * HOUR, () =>
      answerQuestion(
        place,
        { question, authorId: personAt(index + turn + 1), content },
        (index + 1) * 20 + turn,
      ),
    )
    answer.earlierLikes = LIKES[(index + turn) % LIKES.length] ?? 0
  }
  // Closing comes last, because answerQuestion refuses a closed question and question 4 has one
  // answer to receive.
  question.isClosed = index === 4
}

worldOpened.listen((place) => {
  // Question 11 is asked first, 222 hours back, and question 0 last, 2 hours back.
  for (let index = QUESTION_COUNT - 1; index >= 0; index--)
    ago(place, (2 + index * 20) * HOUR, () => seedQuestion(place, index))
})
