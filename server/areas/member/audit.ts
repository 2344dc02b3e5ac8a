/*
 * Leads an applicant to membership through an application that somebody approves or refuses.
 * Opening a world with the social_mall purpose registers one such person. A submitted application
 * waits in state 0, is offered as an errand, and the outcome moves it to 1 with membership or to
 * -1, after which the user may submit again. The applicants map ties these steps together by user
 * id.
 */
import type { AuditAnswer, AuditField } from '@/common/api/member/joining'
import { type Area, type Call, endpoint, json, listOf, oneOf, optional, Refusal, text } from '../../endpoint'
import { nextId } from '../../model/ids'
import { grantMembership, joinTeam } from '../../model/members'
import { worldOpened } from '../../model/signal'
import { findPerson, me, people } from '../../people'
import { errandsWanted } from '../../providers'
import { addDevLogin } from '../../sessions'
import { person } from '../../tenants/people'
import { memory, type Place } from '../../world'
import { findInviter } from '../account/invitation'

const FIELDS: AuditField[] = [
  { fieldId: 1, name: '姓名', type: 0, isMust: 1, placeholder: '请输入您的真实姓名' },
  { fieldId: 2, name: '生日', type: 4, placeholder: '请选择日期' },
  {
    fieldId: 3,
    name: '经营方式',
    type: 5,
    isMust: 1,
    radioList: [
      { val: 1, name: '社群团购' },
      { val: 2, name: '实体门店' },
      { val: 3, name: '仅自用' },
    ],
  },
  { fieldId: 4, name: '门店或社群照片', type: '3' },
]

interface Application {
  id: number
  /** 0 waits, 1 approved, -1 refused. */
  state: number
  /**
   * Undefined when the application came without an inviter; approval then joins no team.
   */
  inviterId?: number
}

/** Those who must be approved first, each with the application once there is one. All others were let in. */
const applicants = memory(() => new Map<number, Application | null>())

/**
 * Asks for the key and not the value, because an applicant who hasn't applied yet is stored with
 * null.
 */
export const isApplicant = (call: Call<unknown>) => applicants(call).has(call.userId)

worldOpened.listen((place) => {
  // In other worlds nobody is put on the list, so everybody there counts as a member already.
  if (place.tenant.config.app?.purpose !== 'social_mall') return
  const userId = place.tenant.companyId + 200
  const info = {
    vip_level: 0,
    level_name: '',
    can_invite: 0,
    invitor_user_id: place.tenant.companyId,
  } as const
  people(place).push(person(userId, '方圆', { face: 'woman-pilot', phone: '13900139200', info }))
  applicants(place).set(userId, null)
  addDevLogin(place, userId)
})

/**
 * The state is set before the check for the person, so an application whose applicant can't be
 * found is closed as well and no longer offered as an errand.
 */
function approve(place: Place, userId: number, application: Application) {
  const applicant = findPerson(place, userId)
  const inviter = findPerson(place, application.inviterId)
  application.state = 1
  if (!applicant) return
  if (inviter) joinTeam(place, applicant, inviter.info)
  grantMembership(place, applicant)
}

errandsWanted.listen((place, errands) => {
  for (const [userId, application] of applicants(place)) {
    // Passes over both those who haven't applied, whose null gives undefined here, and those
    // already decided.
    if (application?.state !== 0) continue
    errands.push({
      id: application.id,
      title: `会员审核 · ${findPerson(place, userId)?.info.nickname}`,
      orderIds: [],
      choices: { approve: '通过', refuse: '驳回' },
      // Works on the stored application itself, so the result endpoint sees the new state at once.
      // Every outcome other than approve counts as a refusal.
      end(outcome) {
        if (outcome === 'approve') approve(place, userId, application)
        else application.state = -1
      },
    })
  }
})

export const endpoints: Area = {
  'GET /api/vip/audit/apply/result': endpoint({
    login: 'optional',
    answer(call) {
      if (!call.userId) return null
      // Three cases follow: someone not on the list is reported as approved, an applicant without
      // an application gets a 404, and the others get their real state.
      if (!isApplicant(call)) return { state: 1 }
      const application = applicants(call).get(call.userId)
      if (!application) throw new Refusal(404, '暂无申请记录')
      const { state } = application
      return { state, reason: state === -1 ? '资料不完整，请补充门店或社群照片' : undefined }
    },
  }),
  'POST /api/vip/audit/getFields': endpoint({
    params: { type: oneOf('vip_audit') },
    answer: () => ({ title: '会员申请', agreementEnable: 1, fields: FIELDS }),
  }),
  'POST /api/vip/audit/apply/submit': endpoint({
    params: { fields: listOf(json<AuditAnswer>()), inviteCode: optional(text()) },
    answer(call) {
      const { fields, inviteCode } = call.params
      // Undefined before the first application and -1 after a refusal; both may submit. Only 0 and
      // 1 are turned away below.
      const state = isApplicant(call) ? applicants(call).get(call.userId)?.state : 1
      if (state === 0 || state === 1) throw new Refusal(1, state ? '您已经是会员了' : '申请正在审核中')
      // An answer with an empty value counts as none. Of several missing fields only the first in
      // FIELDS is named in the refusal.
      const isAnswered = (field: AuditField) =>
        fields.some((one) => one.fieldId === field.fieldId && one.value)
      const missing = FIELDS.find((field) => field.isMust && !isAnswered(field))
      if (missing) throw new Refusal(400, `${missing.name}不能为空`)
      const inviter = inviteCode ? findInviter(call, inviteCode) : undefined
      if (inviter && !inviter.can_invite) throw new Refusal(1, '该会员不能邀请')
      // Replaces a refused application with a new one under a new id, which waits again.
      applicants(call).set(call.userId, { id: nextId(call), state: 0, inviterId: inviter?.user_id })
    },
  }),
  'POST /api/user/gift/fill': endpoint({
    params: {
      name: optional(text()),
      birthday: optional(text(/^\d{4}-\d\d-\d\d$/)),
      gender: optional(oneOf(0, 1, 2)),
    },
    answer(call) {
      const { name, birthday, gender } = call.params
      const { info } = me(call)
      if (!name || !birthday) throw new Refusal(400, '请填写姓名和生日')
      // A birthday already stored is kept, whatever is sent. Gender can be changed, but 0 is falsy
      // and leaves the old value.
      info.birthday ??= birthday
      if (gender) info.gender = gender
    },
  }),
}
