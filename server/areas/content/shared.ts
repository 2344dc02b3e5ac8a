/*
 * Answers for what several kinds of content have in common: tab lists, likes and follows. Liking
 * and following both find a set of user ids that another module keeps, then change that set in
 * place through one helper. The checks come before the change, so a refused call leaves the sets
 * as they were.
 */
import { type Area, endpoint, id, oneOf, optional, Refusal } from '../../endpoint'
import { likeables } from '../../model/likes'
import { NOTE_TABS, QUESTION_TABS } from '../../model/notes'
import { findPerson } from '../../people'
import { followersOf } from './community/records'

const tabsOf = (type?: string) => (type === 'question' ? QUESTION_TABS : NOTE_TABS)

/** `action` is the present state: 1 takes the user out. */
function toggle(users: Set<number>, userId: number, action: 0 | 1) {
  // Sending the same action twice does no harm, as adding or deleting again leaves the set
  // unchanged.
  if (action) users.delete(userId)
  else users.add(userId)
}

export const endpoints: Area = {
  'GET /api/moment/tab/list': endpoint({
    login: 'optional',
    params: { type: oneOf('recommend', 'question') },
    answer: ({ params }) => tabsOf(params.type),
  }),
  'GET /api/moment/tab/user/pub/list': endpoint({
    params: { type: optional(oneOf('question')) },
    answer: ({ params }) => tabsOf(params.type).filter(({ allowPublish }) => allowPublish),
  }),
  'POST /api/moment/liked': endpoint({
    params: {
      relateId: id(),
      relateType: oneOf('moment', 'comment', 'reply', 'recommendation'),
      action: oneOf(0, 1),
    },
    answer(call) {
      const { relateId, relateType, action } = call.params
      // A type without an entry and an id that is not found both end in the 404 below.
      const liked = likeables[relateType]?.(call, relateId)
      if (!liked) throw new Refusal(404, '内容不存在')
      toggle(liked.likers, call.userId, action)
    },
  }),
  'POST /api/moment/home/concern': endpoint({
    params: { userId: id(), action: oneOf(0, 1) },
    answer(call) {
      const { userId, action } = call.params
      if (!findPerson(call, userId)) throw new Refusal(404, '用户不存在')
      if (userId === call.userId) throw new Refusal(1, '不能关注自己')
      // The set belongs to the person followed, and it is the caller's id that goes in or out.
      toggle(followersOf(call, userId), call.userId, action)
    },
  }),
}
