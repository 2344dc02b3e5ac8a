/*
 * Lists the user's awards: by state, summed up by giver, and by the withdrawal they belong to.
 * Awards are turned into records before they are searched, because the search looks at the award
 * number and the giver's nickname, which only the record holds. Paging comes last, so that pages
 * are cut from what was found.
 */
import type { Awarder, AwardRecord } from '@/common/api/wallet/awards'
import { type Area, type Call, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { sum } from '../../model/amounts'
import { AWARD_STATES, type Award, awards } from '../../model/awards'
import { dayText, timeText } from '../../model/clock'
import { findPerson } from '../../people'
import type { Place } from '../../world'

const STATE_NAMES = { open: '待兑换', exchanging: '兑换中', exchanged: '已兑换', unbooked: '待入账' }

/**
 * Whoever has no agent entry, or is not found at all, is shown with the level 公司.
 */
function toAwarder(place: Place, id: number): Awarder {
  const { info, agent } = findPerson(place, id) ?? {}
  return { id, avatar: info?.avatar, nickname: info?.nickname, levelName: agent?.level_name ?? '公司' }
}

/**
 * The award number is made of the day without its dashes and the id: award 57 of 2024-05-01
 * becomes JL2024050157. It is not stored, so a change of the pattern renames old awards too.
 */
const toRecord = (place: Place, { id, state, giverId, amount, kind, orderNo, time }: Award): AwardRecord => ({
  id,
  orderNo,
  amtAward: amount,
  awardType: kind,
  stateName: STATE_NAMES[state],
  awardNum: `JL${dayText(time).replaceAll('-', '')}${id}`,
  giverUser: toAwarder(place, giverId),
  createdAt: timeText(time),
})

function ownAwards(call: Call<{ search?: string }>, state: Award['state'] | undefined) {
  // One match among the three is enough. Without a search the empty text is looked for, which
  // every award number contains.
  const isFound = ({ awardNum, orderNo, giverUser }: AwardRecord) =>
    [awardNum, orderNo, giverUser?.nickname].some((one) => one?.includes(call.params.search ?? ''))
  // An undefined state matches no award and gives an empty list.
  return awards(call)
    .filter((award) => award.userId === call.userId && award.state === state)
    .map((award) => toRecord(call, award))
    .filter(isFound)
}

const from = (giverId: unknown) => (award: AwardRecord) => award.giverUser?.id === giverId

export const endpoints: Area = {
  'GET /api/award/withdraw': endpoint({
    params: {
      ...paging,
      type: oneOf(0),
      state: oneOf(0, 1, 2, 3),
      search: optional(text()),
      giverUserId: optional(id()),
    },
    answer(call) {
      const { state, giverUserId } = call.params
      const own = ownAwards(call, AWARD_STATES[state])
      return paged(giverUserId ? own.filter(from(giverUserId)) : own, call.params)
    },
  }),
  'GET /api/award/withdraw/people': endpoint({
    params: { ...paging, search: optional(text()) },
    answer(call) {
      const open = ownAwards(call, 'open')
      // The Set leaves one row for each giver, in the order in which they first appear.
      const rows = [...new Set(open.map(({ giverUser }) => Number(giverUser?.id)))].map((giverId) => {
        // Sums run over all open awards found, before paging: 30,000 and 12,850 from one giver
        // make one row of 42,850, with each kind named once.
        const given = open.filter(from(giverId))
        return {
          ...toAwarder(call, giverId),
          amtAward: sum(given, ({ amtAward = 0 }) => amtAward),
          awardType: [...new Set(given.map(({ awardType }) => awardType))].join('、'),
        }
      })
      return paged(rows, call.params)
    },
  }),
  'GET /api/award/list/by/withdraw': endpoint({
    params: { ...paging, type: oneOf(0), state: oneOf(0), withdrawId: id() },
    answer(call) {
      // Both the receiver and the giver may look. Anybody else gets an empty list instead of a
      // refusal.
      const rows = awards(call).filter(
        ({ userId, giverId, withdrawId }) =>
          withdrawId === call.params.withdrawId && [userId, giverId].includes(call.userId),
      )
      return paged(
        rows.map((award) => toRecord(call, award)),
        call.params,
      )
    },
  }),
}
