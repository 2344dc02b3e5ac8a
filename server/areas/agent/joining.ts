/*
 * Leads a user through becoming an agent: bind an inviter, fill in the form, then wait for review
 * or buy. takeInvitation records the inviter on the user and the invitation in taken; fileJoining
 * later reads both, so binding must come first. A user may switch to another invitation, which
 * drops the current application. The same apply route also files upgrades, which it hands to
 * fileUpgrade.
 */
import type { AgentAnswer } from '@/common/api/agent'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  oneOf,
  optional,
  Refusal,
  text,
} from '../../endpoint'
import {
  currentApplication,
  fileApplication,
  findApplication,
  giveUpApplication,
} from '../../model/applications'
import { atomically } from '../../model/atomically'
import { findLevel } from '../../model/levels'
import { me, people } from '../../people'
import { memory } from '../../world'
import { FIELDS, readAnswers } from './form'
import { findInvitation, type Invitation } from './invitations'
import { checkOffered, toAgentLevel } from './levels'
import { toAgentPerson, toApplication } from './records'
import { fileUpgrade } from './upgrading'

/** The invitations that users have taken, by user id. */
const taken = memory(() => new Map<number, Invitation>())

/**
 * A missing, zero or non-numeric id all become undefined, so callers need a single test for "not
 * bound".
 */
const inviterOf = (call: Call<unknown>) => Number(me(call).info.invitor_user_id) || undefined

/**
 * All checks come before the first write, so a refused invitation leaves the former binding as it
 * was.
 */
function takeInvitation(call: Call<unknown>, invitation: Invitation) {
  const { info, agent } = me(call)
  const inviter = me({ ...call, userId: invitation.inviterId })
  if (agent) throw new Refusal(409, '您已经是代理')
  // Nobody can invite themselves, which is seen by both lookups giving the same info object. For a
  // dealer tenant the inviter must also be an activated agent.
  if (inviter.info === info || (call.tenant.config.app?.purpose === 'dealer' && !inviter.agent?.activated))
    throw new Refusal(403, '该用户不能邀请代理')
  const { user_id, nickname, avatar } = inviter.info
  Object.assign(info, { invitor_user_id: user_id, invitor_nickname: nickname, invitor_avatar: avatar })
  // Replaces an earlier invitation, and with it the level and condition it had fixed.
  taken(call).set(call.userId, invitation)
}

function invitationByPhone(call: Call<unknown>, phone: string): Invitation {
  const inviter = people(call).find(({ info }) => info.phone === phone)
  if (!inviter) throw new Refusal(404, '邀请人不存在')
  return { inviterId: inviter.info.user_id }
}

function dropApplication(call: Call<unknown>) {
  const application = currentApplication(call, call.userId)
  if (application) giveUpApplication(call, application)
}

/**
 * Needs a bound inviter. An invitation with a level allows that level only; without one, the level
 * must be among those offered for apply_join.
 */
function fileJoining(call: Call<unknown>, level: number, sent?: AgentAnswer[]) {
  const inviterId = inviterOf(call)
  if (!inviterId) throw new Refusal(400, '请先绑定邀请人')
  const invitation = taken(call).get(call.userId)
  if (!invitation?.level) checkOffered(call, 'apply_join', level)
  else if (invitation.level !== level) throw new Refusal(400, '级别与邀请不符')
  const { userId } = call
  // The condition comes from the invitation and not from the request; it stays undefined for an
  // invitation that named none.
  const terms = { level, conditionId: invitation?.conditionId, isByPurchase: !!me(call).joinsByPurchase }
  return fileApplication(call, { kind: 'join', userId, inviterId, ...terms, ...readAnswers(sent) })
}

const launchCode = { way: oneOf(2), code: text() }

export const endpoints: Area = {
  'GET /api/agent/get_strategy': endpoint({
    answer(call) {
      const application = currentApplication(call, call.userId)
      // Whoever was opened by a dealer may have to buy, too.
      const isByPurchase = application?.isByPurchase ?? me(call).joinsByPurchase
      // An application's own isByPurchase wins even when false, as ?? passes over only null and
      // undefined. The process is 3 with an application, 2 with just an inviter, 1 with neither.
      return {
        strategy: isByPurchase ? 1 : 0,
        stepTitles: ['绑定邀请人', '填写资料', isByPurchase ? '选购商品' : '等待审核'],
        process: application ? 3 : inviterOf(call) ? 2 : 1,
      }
    },
  }),
  'POST /api/agent/join/check_invitation': endpoint({
    params: launchCode,
    answer(call) {
      const { inviterId, level } = findInvitation(call, call.params.code)
      const current = inviterOf(call)
      if (!current) return { changeable: false }
      const application = currentApplication(call, call.userId)
      // The level already applied for counts before the one on the invitation.
      const held = application?.level ?? taken(call).get(call.userId)?.level
      // A code without a level differs only by its inviter. With inviter 2001 and level 3 held, a
      // code from 2001 for level 4 is a change of type 'level', while 2001's own code is no
      // change.
      const isOther = inviterId !== current || (!!level && level !== held)
      // An application that is partly paid for can't be switched.
      return {
        changeable: isOther && !application?.isPartPaid,
        type: inviterId === current ? 'level' : 'invitor',
        currentInvitor: toAgentPerson(call, current),
        newInvitor: toAgentPerson(call, inviterId),
        currentLevelName: held ? findLevel(held).name : '',
        newLevelName: level ? findLevel(level).name : '',
      }
    },
  }),
  'POST /api/agent/join/confirm_change_invitation': endpoint({
    params: launchCode,
    answer: (call) =>
      atomically(call, () => {
        // Taken before the application is dropped, so a refused invitation doesn't cost the user
        // their application.
        takeInvitation(call, findInvitation(call, call.params.code))
        dropApplication(call)
      }),
  }),
  'POST /api/agent/bind_invitor': endpoint({
    params: { way: oneOf(0, 1, 2), code: text() },
    answer(call) {
      const { way, code } = call.params
      if (inviterOf(call)) throw new Refusal(409, '您已绑定邀请人')
      // Way 0 means that the code is the inviter's phone number; 1 and 2 mean an invitation code.
      takeInvitation(call, way ? findInvitation(call, code) : invitationByPhone(call, code))
    },
  }),
  'GET /api/agent/get_field': endpoint({
    answer(call) {
      const inviterId = inviterOf(call)
      // toAgentPerson falls back to the company without an id, so the answer below tests inviterId
      // itself and gives null when nobody is bound.
      const { phone, ...inviter } = toAgentPerson(call, inviterId)
      const level = taken(call).get(call.userId)?.level
      return {
        invitor: inviterId ? { ...inviter, mobile: phone } : null,
        isFixedInviteLevel: level ? 1 : 0,
        level: level ? toAgentLevel(findLevel(level)) : null,
        agentFields: FIELDS,
      }
    },
  }),
  'POST /api/agent/apply': endpoint({
    params: {
      type: oneOf(0, 2),
      level: id(),
      agentFields: optional(listOf(json<AgentAnswer>())),
      condition_id: optional(id()),
      pay_evd: optional(text()),
    },
    answer(call) {
      const { type, level, agentFields, condition_id, pay_evd } = call.params
      // Type 2 is an upgrade, which uses the condition and voucher; type 0 is a joining, which
      // uses the form's answers.
      const filed = type
        ? fileUpgrade(call, level, condition_id, pay_evd)
        : fileJoining(call, level, agentFields)
      return { apply_id: filed.id }
    },
  }),
  'GET /api/agent/apply_detail': endpoint({
    params: { apply_id: optional(id()) },
    answer: (call) => toApplication(call, findApplication(call, call.params.apply_id)),
  }),
  'POST /api/agent/apply_reset': endpoint({
    answer(call) {
      // Only a rejected application may be cleared away to start again.
      if (findApplication(call).state !== 'rejected') throw new Refusal(409, '当前申请不能重新填写')
      dropApplication(call)
    },
  }),
}
