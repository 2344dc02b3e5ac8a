/*
 * Certifies a user in three calls that must come in order. The first checks the fields and returns
 * a log_id, the second proves the phone number with a code, and the third marks the user as
 * certified and grants membership. The attempts map carries the state between them, with one
 * attempt for each user, so starting again makes the earlier log_id useless.
 */
import type { AuthField } from '@/common/api/member/joining'
import { checkCode } from '../../codes'
import { type Area, type Call, endpoint, id, json, listOf, Refusal, text } from '../../endpoint'
import { nextId } from '../../model/ids'
import { grantMembership, invitersOf } from '../../model/members'
import { findPerson, me } from '../../people'
import { memory } from '../../world'

export const CERTIFICATION_CODE = 'user_vip_auth'

const FIELDS: AuthField[] = [
  { key: 'name', remark: '请输入真实姓名', required: true },
  { key: 'phone', remark: '请输入手机号码', required: true },
  { key: 'card_no', remark: '请输入原会员卡号（选填）', required: false },
]

/** Each user's newest attempt. */
const attempts = memory(() => new Map<number, { id: number; phone?: string; isProven?: boolean }>())

function findAttempt(call: Call<{ log_id: number }>) {
  const attempt = attempts(call).get(call.userId)
  // Covers both a user without an attempt and the id of one since replaced.
  if (attempt?.id !== call.params.log_id) throw new Refusal(404, '认证记录不存在')
  return attempt
}

export const endpoints: Area = {
  'GET /api/vip/get_auth_fields': endpoint({ answer: () => FIELDS }),
  'POST /api/vip/auth': endpoint({
    params: { fields: listOf(json<{ key: string; value: string }>()) },
    answer(call) {
      if ((me(call).info.vip_auth ?? 0) > 0) throw new Refusal(1, '您已完成认证')
      // If a key is given twice, the last value counts.
      const given = Object.fromEntries(call.params.fields.map(({ key, value }) => [key, value]))
      // An empty value counts as missing, and the field's own remark serves as the message.
      const missing = FIELDS.find(({ key, required }) => required && !given[key])
      if (missing) throw new Refusal(400, missing.remark ?? '')
      // phone_code isn't among FIELDS, but it is honoured when sent. With 86 the number needs
      // eleven digits starting with 1, with any other code four to fifteen digits.
      const { phone = '', phone_code = '86' } = given
      if (!(phone_code === '86' ? /^1\d{10}$/ : /^\d{4,15}$/).test(phone))
        throw new Refusal(400, '手机号码不正确')
      const log_id = nextId(call)
      attempts(call).set(call.userId, { id: log_id, phone })
      return { log_id }
    },
  }),
  'POST /api/vip/auth_check': endpoint({
    params: { phone: text(), code: text(), log_id: id() },
    answer(call) {
      const { phone, code } = call.params
      const attempt = findAttempt(call)
      // The code is checked against the phone sent with it, so this must be the number of the
      // attempt; otherwise a code for another number would prove this one.
      if (attempt.phone !== phone) throw new Refusal(400, '手机号码与认证信息不一致')
      checkCode(call, CERTIFICATION_CODE, phone, code)
      // Reached only if checkCode doesn't throw, as its result isn't read.
      attempt.isProven = true
      // The user's first inviter, or the company itself for someone without one.
      const inviter = invitersOf(call, call.userId)[0] ?? findPerson(call, call.tenant.companyId)
      return {
        avatar: inviter?.info.avatar,
        nickname: inviter?.info.nickname,
        number: inviter?.info.invite_code,
      }
    },
  }),
  'POST /api/vip/auth_confirm': endpoint({
    params: { log_id: id() },
    answer(call) {
      if (!findAttempt(call).isProven) throw new Refusal(1, '请先验证手机号码')
      // An attempt serves once: confirming again with the same log_id gives a 404.
      attempts(call).delete(call.userId)
      me(call).info.vip_auth = 1
      grantMembership(call, me(call))
    },
  }),
}
