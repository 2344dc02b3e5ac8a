/*
 * Records the good news that a dealer announces for a campaign, and reads it back to that dealer
 * alone. The user and campaign are kept beside each record and not inside it, so a record can be
 * answered as it is. The league name is derived from the dealer and copied into the record when it
 * is added.
 */
import type { GoodNewsRecord } from '@/common/api/policy/activity'
import { type Area, endpoint, id, optional, paged, paging, Refusal, text } from '../../endpoint'
import { activeDealer } from '../../model/dealers'
import { nextId } from '../../model/ids'
import { memory } from '../../world'
import { findCampaign, type User, VETERAN } from './campaigns'

const news = memory((): { userId: number; activeId: number; record: GoodNewsRecord }[] => [
  {
    userId: VETERAN,
    activeId: 602,
    record: {
      goodNewsId: 61,
      agentName: '周雨桐',
      leagueName: '晨光战队',
      phone: '13900000061',
      downPayment: 300_000,
      returnAmt: 3_000_000,
    },
  },
])

/**
 * The list and the detail both read through this filter, so another user's news is answered as not
 * found.
 */
const ownNews = (user: User) => news(user).filter(({ userId }) => userId === user.userId)
/**
 * Follows the dealer's present name; records already made keep the name they were given.
 */
const leagueOf = (user: User) => `${activeDealer(user).agent.name}战队`

export const endpoints: Area = {
  'GET /api/policy/active/goodNews': endpoint({
    answer(call) {
      const { name, level } = activeDealer(call).agent
      return { realName: name, leagueName: leagueOf(call), specialIdentity: level === 1 }
    },
  }),
  'GET /api/policy/active/goodNews/list': endpoint({
    params: { activeId: id(), ...paging },
    answer(call) {
      const campaign = findCampaign(call, call.params.activeId)
      const made = ownNews(call).filter(({ activeId }) => activeId === campaign.id)
      // map has made a new array, so reversing in place leaves the stored order alone.
      return paged(made.map(({ record }) => record).reverse(), call.params)
    },
  }),
  'GET /api/policy/active/goodNews/detail': endpoint({
    params: { goodNewsId: id() },
    answer(call) {
      const made = ownNews(call).find(({ record }) => record.goodNewsId === call.params.goodNewsId)
      if (!made) throw new Refusal(404, '喜报不存在')
      return made.record
    },
  }),
  'POST /api/policy/active/goodNews/add': endpoint({
    params: {
      activeId: id(),
      agentName: text(/^.{1,20}$/),
      phone: text(/^1\d{10}$/),
      gradeId: optional(id()),
      downPayment: id(),
      returnAmt: id(),
    },
    answer(call) {
      const { activeId, ...given } = call.params
      // Called only for its refusals: news cannot be added to a campaign the user cannot find.
      findCampaign(call, activeId)
      // The id and league name come after the spread, so they would win over fields of the same
      // name in the request.
      const record = { ...given, goodNewsId: nextId(call), leagueName: leagueOf(call) }
      news(call).push({ userId: call.userId, activeId, record })
    },
  }),
}
