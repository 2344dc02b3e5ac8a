import { OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { ago, DAY, HOUR, now } from '../../model/clock'
import { bookEarnings, earningsOf, totalsOf } from '../../model/earnings'
import { allGoods } from '../../model/goods'
import { hasProgramme, joinTeam, joinTimes, MEMBER_LEVELS, salesBefore, setLevel } from '../../model/members'
import { completeOrder, paymentOf, placeOrder, shipOrder } from '../../model/orders'
import { pay, settlePart } from '../../model/payments'
import { timePassed, worldOpened } from '../../model/signal'
import { postStock, shopStock } from '../../model/stock'
import { findPerson, people } from '../../people'
import { addDevLogin } from '../../sessions'
import type { Person } from '../../tenants'
import { person } from '../../tenants/people'
import type { Place } from '../../world'

/** A user's id is the company's plus the number. 1 is the main user. */
const TEAM: [number: number, name: string, face: string, level: number, inviter: number, days: number][] = [
  [201, '苏婉清', 'woman-artist', 3, 1, 76],
  [202, '何志远', 'man-office-worker', 2, 1, 70],
  [203, '爱吃水果的糖糖妈妈（杭州滨江团购）', 'woman-farmer', 2, 1, 61],
  [204, '郑一诺', 'girl', 1, 1, 48],
  [205, '高翔', 'man-pilot', 1, 1, 33],
  [206, '许安然', 'woman-student', 1, 1, 19],
  [207, '小鹿', 'cat-face', 0, 1, 9],
  [208, '唐果', 'woman-singer', 1, 1, 2],
  [209, '阿哲', 'boy', 0, 1, 0],
  [210, '沈佳宜', 'woman-scientist', 2, 201, 66],
  [211, '韩冬', 'man-mechanic', 1, 201, 52],
  [212, '米粒', 'woman-cook', 0, 201, 14],
  [213, '冯凯', 'man-student', 1, 202, 40],
  [214, '叶子', 'woman-health-worker', 1, 203, 25],
  [215, '罗小满', 'man-farmer', 1, 203, 0],
  [216, '蒋文', 'man-teacher', 1, 210, 28],
]

/** Each buys on joining, and then every so many days. */
const BUYS_EVERY = 23

/** A level that was reached by what it takes. */
function beginAtLevel(place: Place, member: Person, level: number) {
  setLevel(place, member, level)
  const { expected = 0 } = MEMBER_LEVELS.find((one) => one.level === level) ?? {}
  salesBefore(place).set(member.info.user_id, expected)
}

function bringTeam(place: Place) {
  const first = place.tenant.companyId
  for (const [number, name, face, level, inviter, days] of TEAM) {
    const info = { wx: number % 4 ? `wx_${first + number}` : undefined }
    const member = person(first + number, name, { face, phone: `13900139${number}`, info })
    const above = findPerson(place, first + inviter)
    people(place).push(member)
    addDevLogin(place, first + number)
    ago(place, days * DAY, () => {
      beginAtLevel(place, member, level)
      if (above) joinTeam(place, member, above.info)
    })
  }
}

function buy(place: Place, buyerId: number, days: number) {
  const goods = allGoods(place).slice(-6)[(buyerId + days) % 6]
  const specId = goods?.specs[0]?.id
  if (!goods || !specId) return
  const count = 2 + (days % 3)
  postStock(place, { to: shopStock(goods.shopId), specId, count, reason: '采购入库' })
  const delivery = { way: 'express', address: place.tenant.people[0]?.addresses[1] } as const
  const order = placeOrder(place, { buyerId, lines: [{ specId, count }], delivery })
  const payment = paymentOf(place, order)
  const part = pay(place, payment, { channel: 'wxpay' })
  if (part) settlePart(place, payment, part, 'paid')
  if (days > 0) ago(place, -5 * HOUR, () => shipOrder(place, order))
  if (days > 2) ago(place, -2 * DAY, () => completeOrder(place, order))
}

function bringPurchases(place: Place) {
  for (let days = 80; days >= 0; days--)
    ago(place, days * DAY, () => {
      for (const [number, , , , , joined] of TEAM)
        if (joined >= days && (joined - days) % BUYS_EVERY === 0)
          buy(place, place.tenant.companyId + number, days)
      bookEarnings(place)
    })
}

/** The main user has taken out what was settled, and so begins with the usual balance. */
function payOut(place: Place, userId: number) {
  const { profit } = totalsOf(earningsOf(place, userId).filter(({ state }) => state === 'settled'))
  postMoney(place, { from: userAccount(userId), to: OUTSIDE, amount: profit, reason: '收益发放至微信零钱' })
}

worldOpened.listen((place) => {
  const first = place.tenant.companyId
  for (const { info } of people(place)) joinTimes(place).set(info.user_id, now(place) - 85 * DAY)
  if (!hasProgramme(place)) return
  Object.assign(findPerson(place, first)?.info ?? {}, { wx: 'velmora_kefu' })
  const main = findPerson(place, first + 1)
  if (main) ago(place, 30 * DAY, () => beginAtLevel(place, main, main.info.vip_level ?? 0))
  bringTeam(place)
  bringPurchases(place)
  payOut(place, first + 1)
})

// Whoever has become a user since the last request joined then.
timePassed.listen((place) => {
  for (const { info } of people(place))
    if (!joinTimes(place).has(info.user_id)) joinTimes(place).set(info.user_id, now(place))
})
