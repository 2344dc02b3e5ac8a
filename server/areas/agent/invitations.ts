/*
 * Issues invitation codes and resolves them again. A code made for a chosen level is stored in
 * issued with its terms and an end time, while a user's own code is looked up among the people and
 * carries no terms. findInvitation serves both kinds, so whoever takes an invitation need not know
 * which one it was.
 */
import { type Area, type Call, endpoint, id, Refusal } from '../../endpoint'
import { DAY, dayText, now } from '../../model/clock'
import { activeDealer } from '../../model/dealers'
import { nextId, serialNumber } from '../../model/ids'
import { findCondition } from '../../model/levels'
import { invitableLevels } from '../../model/members'
import { findShop } from '../../model/shops'
import { me, people } from '../../people'
import { qrCode } from '../../qrCode'
import { memory, type Place } from '../../world'
import { checkOffered } from './levels'

const VALID_DAYS = 7

/**
 * Without a level the invited person chooses one; with a level their application must name the
 * same.
 */
export interface Invitation {
  inviterId: number
  level?: number
  conditionId?: number
}

const issued = memory(() => new Map<string, Invitation & { endTime: number }>())

/** By the code of a poster, or by a user's own code, which names no level. */
export function findInvitation(place: Place, code: string): Invitation {
  const invitation = issued(place).get(code)
  // An expired code is refused here and not searched for among the users' own codes. It still
  // works at the very moment of its end time.
  if (invitation && invitation.endTime < now(place)) throw new Refusal(410, '邀请码已失效')
  if (invitation) return invitation
  // Upper-cased for users' own codes only; the issued codes above must match exactly.
  const inviter = people(place).find(({ info }) => info.invite_code === code.toUpperCase())
  if (!inviter) throw new Refusal(404, '邀请码不存在')
  return { inviterId: inviter.info.user_id }
}

export function checkInviter(call: Call<unknown>) {
  if (!activeDealer(call).permission?.invite) throw new Refusal(403, '当前暂无邀请权限，请联系公司')
}

const termsOf = (place: Place) => ({
  company_name: findShop(place).company?.company_name,
  valid_time: `${VALID_DAYS}天内`,
  end_time: dayText(now(place) + VALID_DAYS * DAY),
})

export const endpoints: Area = {
  'GET /api/vip/audit/getInvite/message': endpoint({
    answer: (call) => invitableLevels(me(call)),
  }),
  'GET /api/vip/audit/invite/generate/qrcode': endpoint({
    params: { inviteLevel: id(), inviteCondition: id() },
    answer(call) {
      // Asks the membership rules for the level, where the agent route below asks checkOffered.
      if (!invitableLevels(me(call)).some(({ level }) => level === call.params.inviteLevel))
        throw new Refusal(403, '不能选择该级别')
      const { invite_code = '' } = me(call).info
      return {
        invite_code,
        url: qrCode(call, `/pages_third/examine/index?invite_code=${invite_code}`),
        ...termsOf(call),
      }
    },
  }),
  'GET /api/agent/get_agent_invite_code': endpoint({
    params: { inviteLevel: id(), inviteCondition: id() },
    answer(call) {
      const { inviteLevel: level, inviteCondition } = call.params
      checkInviter(call)
      checkOffered(call, 'join', level)
      // Stores the id of the condition that was found for this level, and not the raw parameter.
      const conditionId = findCondition(level, inviteCondition).id
      const code = `DL${serialNumber(call, nextId(call))}`
      const endTime = now(call) + VALID_DAYS * DAY
      // The level and condition are kept on the server under the code. The link carries only the
      // code, with the target page encoded so that it stays a single parameter.
      issued(call).set(code, { inviterId: call.userId, level, conditionId, endTime })
      return {
        invite_code: code,
        url: qrCode(
          call,
          `/pages/index?invite_code=${code}&url=${encodeURIComponent('/pages_sub/agent/index')}`,
        ),
        ...termsOf(call),
      }
    },
  }),
}
