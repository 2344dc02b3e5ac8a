import type { Flag, Id, Paging } from '..'

declare module '..' {
  interface Calls {
    'GET /api/agent/get_strategy': { params: { level?: string; step?: string }; data: JoinStrategy }
    'POST /api/agent/join/check_invitation': {
      params: { way: 2; code: string }
      data: InvitationCheck
      changes: false
    }
    'POST /api/agent/join/confirm_change_invitation': { params: { way: 2; code: string } }
    /** `way` 0: the inviter's phone; 1: a user's own code; 2: the code of a poster. */
    'POST /api/agent/bind_invitor': { params: { way: number; code: string | number } }
    'GET /api/agent/get_field': { data: AgentFormRecord }
    'GET /api/agent/level/list': { params: { type: LevelPurpose }; data: AgentLevel[] }
    /** `type` 0 joins, 2 upgrades. */
    'POST /api/agent/apply': {
      params: { type: 0 | 2; level: Id; agentFields?: AgentAnswer[]; condition_id?: Id; pay_evd?: string }
      data: { apply_id?: number }
    }
    /** Without an id: the user's own latest. */
    'GET /api/agent/apply_detail': { params: { apply_id?: Id }; data: AgentApplication }
    'POST /api/agent/apply_reset': { data: null }

    /** `strategy` 1: a first purchase completes the upgrade. */
    'GET /api/agent/get_upgrade_strategy': {
      params: { apply_id?: Id }
      data: { apply_id?: number; strategy?: number }
    }
    'GET /api/agent/upgrade/check_threshold': { params: { conditionId: Id } }
    'GET /api/agent/upgrade/parent': { params: { level: Id }; data: Mentors }
    'POST /api/agent/reset_upgrade': { params: { apply_id: Id } }

    'POST /api/agent/open_preview': {
      params: AgentOpening
      data: { auto_acct_transfer?: Flag }
      changes: false
    }
    /** With a `strategy` the opener pays the first purchase next. */
    'POST /api/agent/open': { params: AgentOpening; data: { apply_id: number; strategy?: number } }
    'GET /api/agent/open_list': { params: Paging; data: ApplicationRow[] }
    'GET /api/agent/audit_list': {
      params: Paging & { state: 'to_handle' | 'handled' }
      data: ApplicationRow[]
    }
    'POST /api/agent/apply_pass': { params: { apply_id: Id } }
    'POST /api/agent/apply_reject': { params: { apply_id: Id; remark: string } }

    /** 0 stands for no level, or no condition. */
    'GET /api/agent/get_agent_invite_code': {
      params: { inviteLevel: Id; inviteCondition: Id }
      data: InviteCodeInfo
    }
    'GET /api/vip/audit/getInvite/message': { data: AgentLevel[] }
    'GET /api/vip/audit/invite/generate/qrcode': Calls['GET /api/agent/get_agent_invite_code']
  }
}

export interface JoinStrategy {
  /** 0: the inviter is named by phone, and a review follows; 1: by code, and a first purchase follows. */
  strategy?: number
  stepTitles?: string[] | null
  /** The step to open: 0 none, 1 bind the inviter, 2 fill the form, 3 submitted. */
  process?: number
}

export interface AgentPerson {
  avatar?: string
  name?: string
  phone?: string
  /** The phone, as the form's inviter carries it. */
  mobile?: string
  level_name?: string
}

export interface InvitationCheck {
  changeable?: Flag
  type?: string
  currentInvitor?: AgentPerson | null
  newInvitor?: AgentPerson | null
  currentLevelName?: string
  newLevelName?: string
}

/** "join" is for inviting. */
export type LevelPurpose = 'apply_join' | 'upgrade' | 'open' | 'join'

export interface AgentLevel {
  level: number
  name: string
  conditions?: AgentCondition[] | null
}

export interface AgentCondition {
  condition_id: number
  title: string
  selectable?: Flag
  /** A picture of the payment voucher must be uploaded. */
  need_pay_evd?: Flag
}

export interface AgentField {
  fieldId: number
  title: string
  /** "text", "date", "number", "id", "radio", "checkbox", "region" or "image". */
  format: string
  /** Of a region: "province", "city" or "area". */
  keyFlag?: string
  required?: Flag
  /** The options, joined by ",". */
  initValue?: string | null
}

export interface AgentAnswer {
  fieldId: number
  name: string
  value: string | number
}

interface AgentFormRecord {
  invitor?: AgentPerson | null
  isFixedInviteLevel?: Flag
  level?: AgentLevel | null
  agentFields?: AgentField[] | null
}

interface AgentOpening {
  phone: string
  level: Id
  condition_id: Id
  fields: AgentAnswer[]
}

export interface Mentors {
  new_parent?: AgentPerson | null
  old_parent?: AgentPerson | null
}

export interface ApplicationRow {
  apply_id: number
  name?: string
  phone?: string
  /** 0 or 1 joins, 2 upgrades. */
  type?: number
  /** -1 rejected, 0 under review, 1 passed. */
  state?: number
  level?: number
  level_name?: string
  cur_level_name?: string
  t_apply?: string
  /** It is audited in place of an inviter whose level is too low. */
  substitute_audit?: Flag
}

export interface AgentApplication extends Omit<ApplicationRow, 'name' | 'phone'>, Mentors {
  /** Why it was rejected. */
  remark?: string
  applicant?: AgentPerson | null
  /** The one with `state` 1 is in charge now. */
  auditors?: (AgentPerson & { state?: number })[] | null
  /** `threshold_goods`: the pieces that the first purchase must reach. */
  condition?: { title?: string; threshold_goods?: number } | null
  /** The first purchase asks for an address. */
  need_addr?: Flag
  pay_evd?: string
  fields?: (AgentAnswer & { format?: string })[] | null
  /** `auto_acct_transfer`: passing it moves funds from the viewer's account to the new agent. */
  me?: { auto_acct_transfer?: Flag } | null
}

export interface InviteCodeInfo {
  invite_code: string
  /** The QR picture. */
  url?: string
  company_name?: string
  valid_time?: string
  end_time?: string
}
