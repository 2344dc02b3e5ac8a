/*
 * Keeps what users decide about themselves: nickname and picture, birthday, hidden details, real
 * names, and leaving for good. Hidden details, real names and the progress of leaving each sit in
 * a map of their own, found by user id, while the rest is written straight into the person's
 * `info`. Leaving has a fixed order: prove the phone by code, then apply, and only the application
 * makes the state 1.
 */
import type { PrivacyItem, RealNameRecord } from '@/common/api/account'
import { checkCode, sendCode } from '../../codes'
import { type Area, type Call, endpoint, flag, id, oneOf, optional, Refusal, text } from '../../endpoint'
import { avatar as picture } from '../../media'
import { now, readTime } from '../../model/clock'
import { nextId } from '../../model/ids'
import { isUnderWay, orders } from '../../model/orders'
import { me } from '../../people'
import { memory, type Place } from '../../world'
import { ownBalance } from '../funds/balances'

/** The picture of every user's WeChat profile. */
const WX_AVATAR = picture('cat-face')

const privacyTypes = ['user', 'wx', 'orderInfo'] as const

/** Which of their details users hide, by the user's id and the detail's. */
const hidden = memory(() => new Map<string, 0 | 1>())

/**
 * A detail without an entry counts as shown. The key joins both parts with a space, as in `1004
 * wx`, and the privacy endpoints must build it the same way.
 */
export const hides = (place: Place, userId: number, type: (typeof privacyTypes)[number]) =>
  !!hidden(place).get(`${userId} ${type}`)

/**
 * Starts with one record, held by the first person of the tenant.
 */
const realNames = memory(({ people }) => {
  const owner = people[0]?.info.user_id ?? 0
  const own: RealNameRecord = {
    realname_id: 1,
    username: '林晓晴',
    id_card: '330106199305201227',
    is_default: 1,
  }
  return new Map([[owner, [own]]])
})

/**
 * Users without records get an empty list, so callers can search and filter without a check.
 */
export const ownRealNames = (call: Call<unknown>) => realNames(call).get(call.userId) ?? []

const personFields = {
  username: text(/^[\p{Script=Han}·]{2,20}$/u),
  id_card: text(/^\d{17}[\dXx]$/),
  image_front: optional(text()),
  image_behind: optional(text()),
}
const realNameFields = { ...personFields, is_default: flag() }

/**
 * One weight for each of the first seventeen digits, by position.
 */
const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** The last sign of an identity number follows from the others. */
function checkIdCard(idCard: string) {
  // The weighted sum modulo 11 picks the expected sign: a remainder of 2 asks for X, in either
  // case. This relies on the pattern in `personFields`. With a shorter string both sides would be
  // undefined and it would pass.
  const sum = weights.reduce((total, weight, at) => total + weight * Number(idCard[at]), 0)
  if ('10X98765432'[sum % 11] !== idCard[17]?.toUpperCase()) throw new Refusal(400, '身份证号码有误')
}

function findRealName(call: Call<{ realname_id: number }>): RealNameRecord {
  // Searches only the caller's own records, so the id of someone else's gives the same 404 as an
  // unknown one.
  const found = ownRealNames(call).find(({ realname_id }) => realname_id === call.params.realname_id)
  if (!found) throw new Refusal(404, '实名信息不存在')
  return found
}

/** Puts a record in place of the one with its id, or behind the others. At most one is the default. */
function keepRealName(call: Call<unknown>, kept: RealNameRecord) {
  const others = ownRealNames(call).filter(({ realname_id }) => realname_id !== kept.realname_id)
  // A new default takes the mark from the others: with 1 as the default, keeping 5 as default sets
  // 1 to 0. The sorting then puts a replaced record back in its old position.
  const rest = kept.is_default ? others.map((other) => ({ ...other, is_default: 0 as const })) : others
  const list = [...rest, kept].sort((a, b) => a.realname_id - b.realname_id)
  realNames(call).set(call.userId, list)
}

/** How far users are on their way out. */
const leaving = memory(() => new Map<number, 'proven' | 'applied'>())

function checkOwnPhone(call: Call<{ phone: string }>) {
  if (call.params.phone !== me(call).info.phone) throw new Refusal(400, '手机号与绑定的手机号不一致')
}

/**
 * Both an order under way and money left in the account hold a user back.
 */
function checkMayLeave(call: Call<unknown>) {
  if (orders(call).some((order) => order.buyerId === call.userId && isUnderWay(order)))
    throw new Refusal(400, '您还有未完成的订单，暂时无法注销')
  if (ownBalance(call).amt_balance) throw new Refusal(400, '您的账户还有余额，请先提现或用于购物')
}

export const endpoints: Area = {
  'GET /api/user/info/get': endpoint({
    answer: (call) => ({ wxAvatar: WX_AVATAR, ctmAvatar: me(call).info.avatar }),
  }),
  'POST /api/user/info/set': endpoint({
    params: {
      state: oneOf(1, 2),
      avatar: optional(text(/^(https?:\/)?\/[^\s"'<>]+$/)),
      nickname: optional(text(/^.{1,16}$/u)),
    },
    answer(call) {
      const { state, nickname } = call.params
      const { info } = me(call)
      // State 1 takes the WeChat picture and ignores any `avatar` sent along.
      const avatar = state === 1 ? WX_AVATAR : call.params.avatar
      // The pattern lets blanks through, so a name of spaces alone is caught here. If a nickname
      // is sent, the picture isn't changed in the same call.
      if (nickname !== undefined && !nickname.trim()) throw new Refusal(400, '请输入昵称')
      if (nickname !== undefined) info.nickname = nickname
      else if (avatar) info.avatar = avatar
      else throw new Refusal(400, '请选择头像')
    },
  }),
  'POST /api/user/birthday/set': endpoint({
    params: { date: text(/^\d{4}-\d\d-\d\d$/) },
    answer(call) {
      const { date } = call.params
      const { info } = me(call)
      if (info.birthday) throw new Refusal(400, '生日填写后不能修改')
      // Written as a negation because comparing with NaN is false: a date that reads as NaN is
      // refused just like one in the future.
      if (!(readTime(date) <= now(call))) throw new Refusal(400, '生日不正确')
      info.birthday = date
    },
  }),

  'GET /api/user/privacy/state': endpoint({
    answer: (call) =>
      privacyTypes.map(
        (type, index): PrivacyItem => ({
          id: index + 1,
          type,
          state: hidden(call).get(`${call.userId} ${type}`) ?? 0,
          isHidden: type === 'orderInfo' && call.tenant.config.app?.purpose === 'social_mall',
        }),
      ),
  }),
  'POST /api/user/privacy/update': endpoint({
    params: { id: id(), type: oneOf(...privacyTypes), state: oneOf(0, 1) },
    answer(call) {
      const { id, type, state } = call.params
      // The list gives each type its index plus 1 as id, so 2 only goes with `wx`. A pair that
      // doesn't match is refused.
      if (privacyTypes[id - 1] !== type) throw new Refusal(404, '设置不存在')
      hidden(call).set(`${call.userId} ${type}`, state)
    },
  }),

  'GET /api/user/realname/list': endpoint({ answer: ownRealNames }),
  'GET /api/user/realname/detail': endpoint({
    params: { realname_id: id() },
    answer(call) {
      const found = findRealName(call)
      return { ...found, url_front: found.image_front, url_behind: found.image_behind }
    },
  }),
  'POST /api/user/realname/add': endpoint({
    params: realNameFields,
    answer(call) {
      checkIdCard(call.params.id_card)
      const realname_id = nextId(call)
      keepRealName(call, { ...call.params, realname_id, is_default: call.params.is_default ? 1 : 0 })
      return { realname_id }
    },
  }),
  'POST /api/user/realname/create': endpoint({
    params: personFields,
    answer(call) {
      // Unlike `add`, this takes no `is_default`: the new record becomes the default and the
      // others lose the mark.
      checkIdCard(call.params.id_card)
      keepRealName(call, { ...call.params, realname_id: nextId(call), is_default: 1 })
    },
  }),
  'POST /api/user/realname/update': endpoint({
    params: { ...realNameFields, realname_id: id() },
    answer(call) {
      checkIdCard(call.params.id_card)
      // The default can't be unset here, only handed over by making another record the default.
      // The lookup also refuses unknown ids, which `keepRealName` would otherwise add as new
      // records.
      const is_default = findRealName(call).is_default || call.params.is_default ? 1 : 0
      keepRealName(call, { ...call.params, is_default })
    },
  }),
  'POST /api/user/realname/delete': endpoint({
    params: { realname_id: id() },
    answer(call) {
      const removed = findRealName(call)
      // Compares by identity, which works because `findRealName` returns the very object from this
      // list. Removing the default leaves none; no other record takes its place.
      const left = ownRealNames(call).filter((known) => known !== removed)
      realNames(call).set(call.userId, left)
    },
  }),

  'GET /api/user/deregister/state': endpoint({
    answer: (call) => (leaving(call).get(call.userId) === 'applied' ? 1 : 0),
  }),
  'POST /api/user/deregister/captcha/send': endpoint({
    params: { phone: text() },
    answer(call) {
      checkOwnPhone(call)
      sendCode(call, 'deregister', call.params.phone)
    },
  }),
  'POST /api/user/deregister/captcha/valid': endpoint({
    params: { phone: text(), validCode: text(/^\d{6}$/) },
    answer(call) {
      checkOwnPhone(call)
      checkCode(call, 'deregister', call.params.phone, call.params.validCode)
      leaving(call).set(call.userId, 'proven')
    },
  }),
  'POST /api/user/deregister/apply': endpoint({
    params: { type: oneOf(0, 1, 2, 3, 4), reason: optional(text(/^.{1,200}$/s)) },
    answer(call) {
      // Either state will do, so applying again is allowed. Orders and balance are checked now,
      // since they may have changed after the phone was proven.
      if (!leaving(call).has(call.userId)) throw new Refusal(403, '请先验证手机号')
      checkMayLeave(call)
      leaving(call).set(call.userId, 'applied')
    },
  }),
}
