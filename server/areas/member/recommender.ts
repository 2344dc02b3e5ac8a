/*
 * Shows agents who stands above them and lets them name another agent as their recommender. Search
 * and bind both go through the same check, so whoever the search refuses cannot be bound by id
 * either. The choice is kept apart from the superior, who comes from the person's tie.
 */
import { type Area, type Call, endpoint, id, Refusal, text } from '../../endpoint'
import { findPerson, me, people } from '../../people'
import type { Person } from '../../tenants/tenant'
import { memory } from '../../world'

/** The recommenders that agents have named, by the agent's user id. */
export const recommenders = memory(() => new Map<number, number>())

/** Another agent, as somebody who may have recommended the user. */
function toRecommender(call: Call, person: Person | undefined) {
  // An unknown person and one who is no agent get the same answer.
  if (!person?.agent) throw new Refusal(404, '没有找到该手机号对应的代理，请核对')
  const { user_id, avatar, phone } = person.info
  if (user_id === call.userId) throw new Refusal(1, '不能选择自己')
  return { user_id, avatar, phone, name: person.agent.name, level_name: person.agent.level_name }
}

export const endpoints: Area = {
  /** The people above the signed-in agent. */
  'GET /api/team/superior': endpoint({
    answer(call) {
      const { agent, info } = me(call)
      if (!agent) return null
      const superior = findPerson(call, me(call).tie?.superiorId)
      // Nobody may have been named yet, in which case the referral fields stay undefined.
      const recommendedBy = findPerson(call, recommenders(call).get(call.userId))
      return {
        superior_name: superior?.agent?.name,
        superior_phone: superior?.info.phone,
        superior_pic: superior?.info.avatar,
        inviter_name: info.invitor_nickname,
        referral_user_id: recommendedBy?.info.user_id,
        referral_user_name: recommendedBy?.agent?.name,
      }
    },
  }),
  'GET /api/team/referrer/search': endpoint({
    params: { phone: text(/^\d{6,20}$/) },
    answer(call) {
      const { phone } = call.params
      return toRecommender(
        call,
        people(call).find(({ info }) => info.phone === phone),
      )
    },
  }),
  /** Once and for good. */
  'POST /api/team/referrer/bind': endpoint({
    params: { user_id: id() },
    answer(call) {
      if (!me(call).agent) throw new Refusal(1, '您还不是代理')
      // Setting the map again would replace the earlier choice, so this check is what makes the
      // first one final.
      if (recommenders(call).has(call.userId)) throw new Refusal(1, '推荐人已设置')
      // The check throws before anything is stored, so a refused choice leaves the agent free to
      // try again.
      recommenders(call).set(call.userId, toRecommender(call, findPerson(call, call.params.user_id)).user_id)
    },
  }),
}
