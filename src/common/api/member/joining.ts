import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    /** Refused while there is no application. */
    'GET /api/vip/audit/apply/result': { data: AuditResult | null }
    'POST /api/vip/audit/getFields': { params: { type: 'vip_audit' }; data: AuditForm; changes: false }
    'POST /api/vip/audit/apply/submit': { params: { fields: AuditAnswer[]; inviteCode?: string } }
    'POST /api/user/gift/fill': {
      params: Partial<Record<'name' | 'birthday' | 'gender', AuditAnswer['value']>>
    }

    'GET /api/vip/get_auth_fields': { data: AuthField[] }
    'POST /api/vip/auth': { params: { fields: { key: string; value: string }[] }; data: { log_id: Id } }
    'POST /api/vip/auth_check': { params: { phone: string; code: string; log_id: Id }; data: AuthInviter }
    'POST /api/vip/auth_confirm': { params: { log_id: Id } }
  }
}

export interface AuditResult {
  /** 0 waits, 1 approved, -1 refused. */
  state?: number
  /** Why it was refused. */
  reason?: string
}

export interface AuditForm {
  title?: string
  backgroundUrl?: string
  agreementEnable?: number
  fields?: AuditField[]
}

export interface AuditField {
  fieldId: Id
  name: string
  /** 0 a line of text, 3 photos, 4 a date, 5 a choice. */
  type: number | string
  isMust?: Flag
  placeholder?: string
  radioList?: { val: number | string; name: string }[]
}

export interface AuditAnswer {
  fieldId: Id
  name: string
  /** Photos are joined by "&&". */
  value: number | string
}

export interface AuthField {
  /** "phone" marks the phone number. */
  key: string
  /** Its placeholder, and the message while it is missing. */
  remark?: string
  required?: Flag
}

export interface AuthInviter {
  avatar?: string
  nickname?: string
  number?: string
}
