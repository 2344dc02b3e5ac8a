/*
 * Finds the person behind an invitation code and lets a member join that person's team. Both calls
 * that take a code go through the same search, so an unknown code gives the same 404 in each. The
 * third call needs no code and starts from the owner of the shop.
 */
import { type Area, type Call, endpoint, oneOf, optional, Refusal, text } from '../../endpoint'
import { joinTeam } from '../../model/members'
import { findShop } from '../../model/shops'
import { findPerson, me, people } from '../../people'

export function findInviter(call: Pick<Call, 'world' | 'tenant'>, code: string) {
  const found = people(call).find(({ info }) => info.invite_code?.toLowerCase() === code.toLowerCase())
  if (!found) throw new Refusal(404, '邀请码不存在')
  return found.info
}

export const endpoints: Area = {
  'GET /api/vip/info': endpoint({
    login: 'optional',
    params: { invite_code: text() },
    answer(call) {
      const { user_id, nickname, avatar, can_invite } = findInviter(call, call.params.invite_code)
      // Users see their own code as one that can't invite, which matches the refusal in the POST
      // below.
      return { nickname, avatar, can_invite: Boolean(can_invite) && user_id !== call.userId }
    },
  }),
  'POST /api/vip/invite_code': endpoint({
    params: { invite_code: text(), type: optional(oneOf(1)) },
    answer(call) {
      const inviter = findInviter(call, call.params.invite_code)
      const { info } = me(call)
      if (!inviter.can_invite || inviter.user_id === info.user_id) throw new Refusal(1, '该会员不能邀请')
      joinTeam(call, me(call), inviter)
    },
  }),
  /** The company's own inviter, for those who have no code. */
  'GET /api/vip/bind/invitor/config/info': endpoint({
    answer(call) {
      // Without such a person the fields are undefined, not an error.
      const { invite_code, avatar, nickname } = findPerson(call, findShop(call).user_id)?.info ?? {}
      return { inviteCode: invite_code, avatar, nickname }
    },
  }),
}
