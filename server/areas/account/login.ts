/*
 * Signs users in by code or password, registers those whose phone is new, and changes passwords
 * and phones. Each code is sent for a purpose and a phone and must be checked under the same two,
 * so every sending call has a partner that checks. Changing a phone takes several calls: the old
 * and the new phone are proven first, the proof is kept in `changes`, and the last call uses it
 * up.
 */
import type { PasswordKind } from '@/common/api/account'
import { checkCode, sendCode } from '../../codes'
import { countries } from '../../countries'
import { type Area, type Call, endpoint, id, oneOf, optional, Refusal, text } from '../../endpoint'
import { nextId } from '../../model/ids'
import { hasProgramme, joinTeam, newcomerInvited } from '../../model/members'
import { passwords } from '../../passwords'
import { findPerson, me, people } from '../../people'
import { enterCompany, logIn } from '../../sessions'
import { type Person, tenants } from '../../tenants'
import { person } from '../../tenants/people'
import { memory, type Place } from '../../world'
import { CERTIFICATION_CODE } from '../member/certification'
import { findSubAccount } from '../wallet/subAccounts'

const signed = ['phone', 'salt', 'timestamp']
const digits = () => text(/^\d{6}$/)
const digest = () => text(/^[\da-f]{32}$/)

/**
 * A tenant whose first shop has no company adds nothing to the list.
 */
const brands = tenants.flatMap(({ shops }) => shops[0]?.company ?? [])

/**
 * Counted per user: with `times` at 2 a third change still goes through, and with 3 the next is
 * refused.
 */
const MOST_CHANGES = 3
/** The new phones that users have proven, and how often each has changed. */
const changes = memory(() => new Map<number, { proven?: string; times: number }>())

export const findByPhone = (place: Place, phone: string) =>
  people(place).find(({ info }) => info.phone === phone)

/**
 * With a country code 4 to 15 digits will do; without one it takes 11 digits that begin with 1.
 */
function checkPhone(phone: string, countryCode = '') {
  if (!(countryCode ? /^\d{4,15}$/ : /^1\d{10}$/).test(phone)) throw new Refusal(400, '手机号码不正确')
}

/**
 * A phone that already belongs to the caller passes, so binding it again is no conflict.
 */
function checkFree(call: Call<unknown>, phone: string) {
  const owner = findByPhone(call, phone)
  if (owner && owner.info.user_id !== call.userId) throw new Refusal(409, '该手机号已绑定其他帐号')
}

/** Whoever proves a phone for the first time becomes a user. */
export function register(place: Place, phone: string, invite_code?: string): Person {
  // Nothing here looks for an existing user with this phone: callers must have done so, or the
  // phone gets two users. The inviter is sought before the newcomer is added, so nobody can be
  // found as their own inviter.
  const known = people(place)
  const inviter = known.find(({ info }) => info.invite_code === invite_code)
  const info = {
    invitor_user_id: null,
    invitor_nickname: '',
    invitor_avatar: '',
    vip_level: 0,
    level_name: '',
    // Where members are paid for their teams, only they invite.
    ...(hasProgramme(place) && { can_invite: 0 as const }),
  }
  // The nickname ends in the last four digits: 13900001111 becomes 用户1111.
  const added = person(nextId(place), `用户${phone.slice(-4)}`, { face: 'person', phone, info })
  known.push(added)
  if (inviter) {
    joinTeam(place, added, inviter.info)
    newcomerInvited.tell(place, added, inviter)
  }
  return added
}

/**
 * Tries sub-accounts first and signs in their owner, then users by phone or `primary`. An unknown
 * account and a wrong password get the same answer, so it doesn't tell which accounts exist.
 */
function findByPassword(place: Place, account: string, password = '') {
  const subAccount = findSubAccount(place, account, password)
  const owner = findPerson(place, subAccount?.ownerId)
  const user = owner ?? people(place).find(({ info }) => info.phone === account || info.primary === account)
  // The sub-account was already looked up with the password, so finding its owner is enough.
  // Anyone else must match the stored account password, and a user who has set none is refused.
  const isRight = owner || (password && passwords(place).get(user?.info.user_id ?? 0)?.account === password)
  if (!user || !isRight) throw new Refusal(400, '帐号或密码错误')
  return { info: user.info, subAccount: subAccount?.key }
}

/** Where several brands share an app, the user signs in to the chosen one. */
function chooseBrand(call: Call<{ company_id?: number }>): Place {
  // Returning the call itself keeps the tenant identical, which the login endpoint compares later.
  // `company_id` is ignored here.
  if (!call.tenant.config.mine?.login?.multiBrand) return call
  const tenant = tenants.find(({ companyId }) => companyId === call.params.company_id)
  if (!tenant) throw new Refusal(400, '请选择品牌')
  return { world: call.world, tenant }
}

/** The user whose password a code may change: the signed-in one, else the owner of the phone. */
function ownerOfPassword(call: Call<{ phone?: string }>, isPayment: boolean): Person {
  // A signed-in user comes before any phone in the request. For the payment password there is no
  // other way, so a visitor is refused even with a registered phone.
  if (call.userId) return me(call)
  // Some users have no phone. Without the `-` a request that lacks one would be compared with
  // undefined and find one of them.
  const owner = isPayment ? undefined : findByPhone(call, call.params.phone || '-')
  if (!owner) throw new Refusal(400, '该手机号尚未注册')
  return owner
}

/**
 * These names are also the purposes of the codes: a client sends one as `module` to
 * `/api/captcha/send`, and `/api/password/set` checks the code under the same name.
 */
const modules: Record<PasswordKind, string> = {
  account: 'account_password_set',
  payment: 'set_payment_password',
}

export const endpoints: Area = {
  'GET /api/user/company_list': endpoint({
    login: 'optional',
    answer: ({ tenant }) =>
      brands.map(({ company_id = 0, company_name = '', company_code }) => ({
        companyId: company_id,
        name: company_name,
        isRecent: Number(company_code === tenant.code),
      })),
  }),
  'GET /api/wx_app/international/sms': endpoint({ login: 'optional', answer: () => countries }),
  'POST /api/wx_app/login/send/captcha': endpoint({
    login: 'optional',
    signed,
    params: { phone: text(), countryCode: optional(text()) },
    ignored: ['companyId', 'inviteCode', 'inviteWay'],
    answer(call) {
      const { phone, countryCode } = call.params
      checkPhone(phone, countryCode)
      sendCode(call, 'login', phone)
    },
  }),
  'POST /api/wx_app/login': endpoint({
    login: 'optional',
    params: {
      type: oneOf('captcha', 'password'),
      phone: text(),
      valid_code: optional(digits()),
      password: optional(digest()),
      company_id: optional(id()),
      invite_code: optional(text()),
    },
    ignored: ['country_code', 'invite_way', 'openid', 'unionid'],
    answer(call) {
      const { type, phone, valid_code = '', password, invite_code } = call.params
      // The code is checked in the place of the call, where it was sent, and not in the chosen
      // brand. That has to come before `register`, or an unproven phone would become a user.
      const brand = chooseBrand(call)
      if (type === 'captcha') checkCode(call, 'login', phone, valid_code)
      const { info, subAccount }: Pick<Person, 'info'> & { subAccount?: string } =
        type === 'password'
          ? findByPassword(brand, phone, password)
          : (findByPhone(brand, phone) ?? register(brand, phone, invite_code))
      // A login for the brand that the request came to is an ordinary one; for another brand the
      // user enters that company.
      const enter = brand.tenant === call.tenant ? logIn : enterCompany
      return { token: enter(brand, info.user_id, subAccount) }
    },
  }),
  /** Every WeChat account is that of the user who came without a phone. */
  'POST /api/wx_app/auth': endpoint({
    login: 'optional',
    params: { code: text() },
    answer(call) {
      const user = call.tenant.people.find(({ info }) => !info.phone)
      if (!user) throw new Refusal(400, '登录失败')
      return { token: logIn(call, user.info.user_id) }
    },
  }),
  'POST /api/wechat/send/captcha': endpoint({
    signed,
    params: { phone: text(), countryCode: optional(text()) },
    ignored: ['companyId'],
    answer(call) {
      const { phone, countryCode } = call.params
      checkPhone(phone, countryCode)
      checkFree(call, phone)
      sendCode(call, 'bind', phone)
    },
  }),
  'POST /api/wx_app/bind/userphone': endpoint({
    params: { phone: text(), validCode: digits() },
    ignored: ['countryCode'],
    answer(call) {
      const { phone, validCode } = call.params
      checkCode(call, 'bind', phone, validCode)
      // Asked again after the sending, since another user may have bound the phone in the
      // meantime.
      checkFree(call, phone)
      // `findByPassword` accepts either field, so both change together, or the old phone would go
      // on working as an account name.
      Object.assign(me(call).info, { phone, primary: phone })
    },
  }),
  'POST /api/appPush/save': endpoint({
    params: { clientId: text(), uuid: text() },
    answer: () => null,
  }),

  'GET /api/password/state': endpoint({
    answer(call) {
      const held = passwords(call).get(call.userId)
      return { account: !!held?.account, payment: !!held?.payment }
    },
  }),
  'POST /api/captcha/send': endpoint({
    login: 'optional',
    // For this one module a signature is needed even from signed-in users, and it covers the
    // module and the country code as well.
    signed({ sent, userId }) {
      if (sent.module === CERTIFICATION_CODE) return ['module', 'phone', 'countryCode', 'salt', 'timestamp']
      // A login stands in for the signature.
      return userId ? undefined : signed
    },
    params: { module: text(), phone: optional(text()) },
    ignored: ['countryCode'],
    answer(call) {
      const { module, phone } = call.params
      const owner = ownerOfPassword(call, module === modules.payment)
      // A phone in the request wins over the owner's, but `/api/password/set` looks for the code
      // under the owner's own phone.
      sendCode(call, module, phone ?? owner.info.phone ?? '')
    },
  }),
  'POST /api/password/set': endpoint({
    login: 'optional',
    params: {
      type: oneOf<PasswordKind>('account', 'payment'),
      way: oneOf('captcha'),
      captcha: digits(),
      password: digest(),
      phone: optional(text()),
    },
    answer(call) {
      const { type, captcha, password } = call.params
      const { info } = ownerOfPassword(call, type === 'payment')
      checkCode(call, modules[type], info.phone ?? '', captcha)
      // The spread keeps the other kind of password: setting the payment one leaves the account
      // one as it was.
      passwords(call).set(info.user_id, { ...passwords(call).get(info.user_id), [type]: password })
    },
  }),

  'POST /api/user/change/old/phone/sms': endpoint({
    answer: (call) => sendCode(call, 'old phone', me(call).info.phone ?? ''),
  }),
  'POST /api/user/change/old/phone': endpoint({
    params: { oldCaptcha: digits() },
    // The call that proves the new phone checks the old code again, so a client that sends it to
    // both needs the code to outlive this check.
    answer: (call) => checkCode(call, 'old phone', me(call).info.phone ?? '', call.params.oldCaptcha),
  }),
  'POST /api/user/change/new/phone/sms': endpoint({
    params: { newPhone: text(), countryCode: optional(text()) },
    answer(call) {
      checkPhone(call.params.newPhone, call.params.countryCode)
      sendCode(call, 'new phone', call.params.newPhone)
    },
  }),
  'GET /api/user/change/new/phone': endpoint({
    params: { oldCaptcha: digits(), newCaptcha: digits(), newPhone: text() },
    answer(call) {
      const { oldCaptcha, newCaptcha, newPhone } = call.params
      const { phone = '' } = me(call).info
      checkCode(call, 'old phone', phone, oldCaptcha)
      checkCode(call, 'new phone', newPhone, newCaptcha)
      if (findByPhone(call, newPhone)) {
        const reason = `手机号${newPhone}已被使用，无法换绑`
        throw new Refusal(409, reason, reason)
      }
      // The order of the spread matters: 0 is only the start, a count already held replaces it,
      // and the new proof replaces any earlier one. `{ times: 2 }` becomes `{ times: 2, proven }`.
      changes(call).set(call.userId, { times: 0, ...changes(call).get(call.userId), proven: newPhone })
      return `您的帐号将由${phone}换绑为${newPhone}，换绑后请使用新手机号登录`
    },
  }),
  'POST /api/user/define/change/phone': endpoint({
    params: { newPhone: text() },
    answer(call) {
      const { newPhone } = call.params
      const change = changes(call).get(call.userId)
      // A user who has proven nothing has no entry, so undefined differs from the phone and they
      // are refused too.
      if (change?.proven !== newPhone) throw new Refusal(400, '请先验证新手机号')
      if (change.times >= MOST_CHANGES) throw new Refusal(400, '超出换绑手机号码次数，请联系客服人员')
      // Leaves out `proven`, so one proof serves for one change only.
      changes(call).set(call.userId, { times: change.times + 1 })
      Object.assign(me(call).info, { phone: newPhone, primary: newPhone })
    },
  }),
}
