/*
 * Turns applications and people into the shapes that the pages expect. toApplication extends the
 * row of toApplicationRow, and both translate the model's words into numbers through the tables
 * here. People are looked up at the time of the answer, so it shows their current data, while the
 * applicant's name comes from the application.
 */
import type { AgentApplication, AgentPerson, ApplicationRow } from '@/common/api/agent'
import type { Application } from '../../model/applications'
import { timeText } from '../../model/clock'
import { findLevel } from '../../model/levels'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { FIELDS } from './form'

const STATES = { rejected: -1, waiting: 0, passed: 1 }
const TYPES = { join: 0, open: 1, upgrade: 2 }

/** Without an id, the company. */
export function toAgentPerson(place: Place, userId = place.tenant.companyId): AgentPerson {
  // An unknown person gives an empty object, so every field of the answer is undefined instead of
  // the call failing.
  const { info, agent } = findPerson(place, userId) ?? {}
  const name = agent?.name ?? info?.nickname
  return { avatar: info?.avatar, name, phone: info?.phone, level_name: agent?.level_name }
}

export function toApplicationRow(place: Place, application: Application): ApplicationRow {
  // substitute_audit below is true when there is an inviter but somebody else reviews, which
  // includes the company when auditorId is undefined.
  const { id, kind, userId, name, state, level, formerLevel, inviterId, auditorId, time } = application
  return {
    apply_id: id,
    name,
    phone: findPerson(place, userId)?.info.phone,
    type: TYPES[kind],
    state: STATES[state],
    level,
    level_name: findLevel(level).name,
    cur_level_name: formerLevel ? findLevel(formerLevel).name : '',
    t_apply: timeText(time),
    substitute_audit: !!inviterId && inviterId !== auditorId,
  }
}

export function toApplication(
  viewer: Place & { userId: number },
  application: Application,
): AgentApplication {
  const { userId, state, condition, auditorId, formerSuperiorId, isByPurchase, answers } = application
  // Takes name and phone out of the row, as the detail puts them under the applicant. The name
  // from the form then overrides that of the account.
  const { name, phone, ...row } = toApplicationRow(viewer, application)
  // With no auditorId this is the company, through the default of toAgentPerson; the same goes for
  // old_parent without a former superior.
  const auditor = toAgentPerson(viewer, auditorId)
  // A purchase has no auditors to show. Otherwise the auditor's state is 1 while waiting and 2
  // once decided, and "me" is filled in only when the viewer is that auditor.
  return {
    ...row,
    remark: application.remark,
    applicant: { ...toAgentPerson(viewer, userId), name },
    auditors: isByPurchase ? [] : [{ ...auditor, state: state === 'waiting' ? 1 : 2 }],
    condition: { title: condition.title, threshold_goods: condition.pieces ?? 0 },
    need_addr: !!condition.isDelivered,
    pay_evd: application.voucher,
    fields: answers.map((answer) => ({
      ...answer,
      format: FIELDS.find(({ fieldId }) => fieldId === answer.fieldId)?.format,
    })),
    me: viewer.userId === auditorId ? { auto_acct_transfer: !!condition.grant } : null,
    new_parent: auditor,
    old_parent: toAgentPerson(viewer, formerSuperiorId),
  }
}
