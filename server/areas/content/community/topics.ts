/*
 * Serves the community's settings and its topics: by rank, by search, and creation by users. Rank
 * is worked out from the notes on each request, so no stored count has to be kept in step when a
 * note is published or deleted. Topics leave through toTopic, which drops the author's id.
 */
import { type Area, endpoint, oneOf, optional, paged, paging, Refusal, text } from '../../../endpoint'
import { hero } from '../../../media'
import { nextId } from '../../../model/ids'
import { checkWording, notes, type Topic, topics } from '../../../model/notes'
import type { Place } from '../../../world'

const TOPICS_A_USER = 3

const toTopic = ({ id, title }: Topic) => ({ id, title })

/** Those with the most notes first. */
function ranked(place: Place) {
  // Counts every note of the topic, including those still under review.
  const notesOf = ({ id }: Topic) => notes(place).filter(({ topicId }) => topicId === id).length
  // Sorts a copy, because sort works in place and would otherwise reorder the stored topics.
  // Topics with equally many notes keep their stored order.
  return [...topics(place)].sort((a, b) => notesOf(b) - notesOf(a)).map(toTopic)
}

export const endpoints: Area = {
  'GET /api/moment/config': endpoint({
    login: 'optional',
    answer: (call) => ({
      allowPublish: true,
      showStyle: call.tenant.config.app?.purpose === 'live' ? 2 : 1,
      banner: [
        {
          imageUrl: hero(
            ['camera-with-flash', 'sparkling-heart', 'wrapped-gift'],
            '晒出你的好物',
            '热门话题等你来聊',
            'pink',
          ),
          redirectUrl: '/pages_sub/community/more_topic',
        },
        { imageUrl: hero(['memo', 'sparkles', 'trophy'], '本月种草榜', '优质笔记上首页', 'violet') },
      ],
      topics: ranked(call).slice(0, 10),
    }),
  }),
  'GET /api/moment/topic/list': endpoint({
    params: { ...paging, range: oneOf('all'), title: optional(text()) },
    answer(call) {
      // Matches any part of the title and keeps the stored order, not the rank.
      const found = topics(call).filter(({ title }) => title.includes(call.params.title ?? ''))
      return paged(found.map(toTopic), call.params)
    },
  }),
  'GET /api/moment/topic/list/rank': endpoint({
    login: 'optional',
    params: paging,
    answer: (call) => paged(ranked(call), call.params),
  }),
  'POST /api/moment/topic/create': endpoint({
    params: { title: text(/^.{1,15}$/) },
    answer(call) {
      const { title } = call.params
      // An existing title is answered with its topic before the limit is looked at, so a user who
      // has reached the limit can still pick it. It also keeps titles unique here, which the note
      // search needs to find a topic by title.
      const known = topics(call).find((topic) => topic.title === title)
      if (known) return toTopic(known)
      // Seeded topics have no author and count towards nobody. A user's fourth new topic is
      // refused.
      if (topics(call).filter(({ authorId }) => authorId === call.userId).length >= TOPICS_A_USER)
        throw new Refusal(1003, '暂不支持创建话题')
      checkWording(title)
      const topic = { id: nextId(call), title, authorId: call.userId }
      topics(call).push(topic)
      return toTopic(topic)
    },
  }),
}
