/*
 * Runs a lottery wheel whose awards come in a fixed order for each user. Two logs hold all the
 * state, one of draws and one of extra chances; rows are only ever added, and chances, winners,
 * invitees and a user's awards are worked out from them at each call. A draw checks that the
 * lottery is running and that a chance is left, picks the award by how often the user has drawn,
 * then hands it out and logs it.
 */
import type { DrawResult, UserAward } from '@/common/api/lottery'
import {
  type Area,
  endpoint,
  id,
  number,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../endpoint'
import { banner, square } from '../media'
import { companyAccount, OUTSIDE, postMoney, userAccount } from '../model/accounts'
import { sum } from '../model/amounts'
import { ago, DAY, dayText, now, timeText } from '../model/clock'
import { nextId } from '../model/ids'
import { newcomerInvited } from '../model/members'
import type { Shopper } from '../model/purchases'
import { worldOpened } from '../model/signal'
import { findPerson, me, people } from '../people'
import type { Person } from '../tenants'
import { memory, type Place } from '../world'
import { giveCoupons } from './coupon'
import { PRIZE_COUPON } from './coupon/offers'

type Award = DrawResult & { type?: UserAward['type'] }

const RUNNING = 801
const LOTTERIES = [
  { id: RUNNING, name: '幸运大转盘', state: 1 },
  { id: 802, name: '周年庆抽奖', state: 0 },
  { id: 803, name: '开春抽奖', state: 2 },
]
const DAILY_DRAWS = 3
const DRAWS_PER_INVITEE = 2

/**
 * Amounts are in hundredths of a yuan: 188 is the 1.88 yuan of the first award.
 */
const cash = (cashType: string, amount: number) => ({ type: 'cash', cash: { cashType, amount } }) as const
/**
 * A sector of the wheel like the others, but its id keeps it out of the lists of wins. It has no
 * type, so nothing is given and no code is made.
 */
const MISS: Award = { id: -1, name: '谢谢参与', image: square('smiling-face-with-smiling-eyes') }
const TEA_SET: Award = { id: 3, name: '陶瓷茶具', image: square('teapot'), type: 'other' }
const AWARDS: Award[] = [
  { id: 1, name: '1.88元红包', image: square('coin'), ...cash('balance', 188) },
  { id: 2, name: '10元优惠券', image: square('admission-tickets'), type: 'coupon' },
  TEA_SET,
  { id: 4, name: '微信红包', image: square('red-envelope'), ...cash('wx_cash', 660) },
  { id: 5, name: '神秘礼盒', image: square('wrapped-gift'), type: 'other' },
  MISS,
]
/** No luck is involved: each user's draws go through the sectors in this order, so that all can be tried. */
const TURNS = [4, 1, 3, 5, 0, 2]

/**
 * A code is there only for prizes to be claimed by hand, and so tells waiting awards from issued
 * ones.
 */
const draws = memory((): { userId: number; time: number; award: Award; code?: string }[] => [])
/** Extra draws for the day on which they came, each through an invitee or an anti-counterfeit code. */
const extras = memory(
  (): { userId: number; time: number; count: number; inviteeId?: number; code?: string }[] => [],
)

function findLottery(lotteryId?: number, code?: string) {
  // An id wins over a code. A code alone means the running lottery, and with neither nothing is
  // found.
  const found = LOTTERIES.find(({ id }) => id === (lotteryId ?? (code && RUNNING)))
  if (!found) throw new Refusal(404, '抽奖活动不存在')
  return found
}

function checkRunning({ state }: { state: number }) {
  // State 1 is running, 0 hasn't begun, and anything else is over.
  if (state !== 1) throw new Refusal(1, state ? '活动已结束' : '活动尚未开始')
}

function chancesOf(user: Shopper) {
  // Days are compared as calendar days by the place's clock, so unused chances lapse when the day
  // changes and the daily ones come back without a reset.
  const isToday = ({ userId, time }: { userId: number; time: number }) =>
    userId === user.userId && dayText(time) === dayText(now(user))
  // With one invitee and one code today the total is 3 + 2 + 1 = 6; after two draws, 4 are left.
  const total = DAILY_DRAWS + sum(extras(user).filter(isToday), ({ count }) => count)
  return { todayTotalCount: total, todayAvailableCount: total - draws(user).filter(isToday).length }
}

function handOut(user: Shopper, award: Award) {
  const { userId } = user
  if (award.type === 'coupon') giveCoupons(user, [PRIZE_COUPON])
  if (award.cash) {
    // This kind of cash leaves the books for an outside account, while the other goes to the
    // user's balance. Both are paid by the company.
    const to = award.cash.cashType === 'wx_cash' ? OUTSIDE : userAccount(userId)
    postMoney(user, { from: companyAccount(), to, amount: award.cash.amount, reason: '抽奖红包' })
  }
  const code = award.type === 'other' ? `LJ${nextId(user)}` : undefined
  // Logged last, so if giving the award throws, no draw is recorded and the chance isn't used up.
  draws(user).push({ userId, time: now(user), award, code })
}

/** What people have won before, by their last digits: places on the wheel. */
const WON = { 2: 4, 1: 2, 4: 3, 5: 0 }

worldOpened.listen((place) => {
  // Keys that look like whole numbers are listed in ascending order, not as written, so digit 1
  // won seven days ago and digit 5 four days ago. They come as text, hence Number below.
  for (const [at, [digit, sector]] of Object.entries(WON).entries())
    ago(place, (7 - at) * DAY, () =>
      handOut({ ...place, userId: place.tenant.companyId + Number(digit) }, AWARDS[sector] ?? MISS),
    )
})

function addForCode(user: Shopper, code: string) {
  if (!/^\w{8,}$/.test(code)) throw new Refusal(270012, '防伪码无效，请核对后重试')
  // The rows of all users are searched, on any day, so a code that one user has entered is refused
  // to the others as well.
  if (extras(user).some((extra) => extra.code === code)) throw new Refusal(270013, '该防伪码已参与过抽奖')
  extras(user).push({ userId: user.userId, time: now(user), count: 1, code })
}

/**
 * The row belongs to the inviter and carries today's time, so it is the inviter who can draw more,
 * and only today.
 */
const reward = (place: Place, inviter: Person, inviteeId: number) =>
  extras(place).push({ userId: inviter.info.user_id, time: now(place), count: DRAWS_PER_INVITEE, inviteeId })

newcomerInvited.listen((place, newcomer, inviter) => void reward(place, inviter, newcomer.info.user_id))

function addForInviter(user: Shopper, inviteCode?: string) {
  const inviter = people(user).find(({ info }) => info.invite_code === inviteCode)
  // One's own code is refused in the same words as an unknown one.
  if (!inviter || inviter.info.user_id === user.userId) throw new Refusal(404, '邀请码不存在')
  // Somebody who joined through an invitation, or has already been credited to an inviter here,
  // can't be counted again.
  if (me(user).info.invitor_user_id || extras(user).some(({ inviteeId }) => inviteeId === user.userId))
    throw new Refusal(1, '仅限新用户')
  reward(user, inviter, user.userId)
}

/**
 * The length of all rows gives the page count, not that of the page returned: 23 rows by 10 make 3
 * pages, and no rows make 0.
 */
function inPages<T>(rows: T[], { page, num = 10 }: { page?: number; num?: number }) {
  return new Paged(paged(rows, { page, num }).data, rows.length, Math.ceil(rows.length / num))
}

/** The newest first. */
const wins = (place: Place) =>
  draws(place)
    .filter(({ award }) => award.id !== MISS.id)
    .toReversed()

export const endpoints: Area = {
  'GET /api/lottery': endpoint({
    login: 'optional',
    params: { id: optional(id()), code: optional(text()) },
    // Awards are cut down to what the wheel shows, without their type or cash. A visitor who isn't
    // logged in gets no chances.
    answer: (call) => ({
      ...findLottery(call.params.id, call.params.code),
      awards: AWARDS.map(({ id, name, image }) => ({ id, name, image })),
      decorate: {
        showShareBuddy: true,
        showWinner: true,
        shareTitle: '邀你来转幸运大转盘',
        shareCover: banner(['wrapped-gift', 'red-envelope', 'coin'], '幸运大转盘', '天天抽好礼'),
      },
      userLotteryInfo: call.userId ? chancesOf(call) : undefined,
      useUpPrompt: '今天的机会用完啦，邀请好友可以再抽',
      shareRegisteredObtainNum: DRAWS_PER_INVITEE,
      remark: [
        `每人每天可抽${DAILY_DRAWS}次，当天有效。`,
        `每邀请1位新用户，当天可多抽${DRAWS_PER_INVITEE}次；扫描商品防伪码可多抽1次。`,
        '红包和优惠券自动发放，实物奖品请凭兑换码联系客服。',
      ],
    }),
  }),
  'POST /api/lottery/chance/add': endpoint({
    params: {
      lotteryId: optional(id()),
      inviteCode: optional(text()),
      code: optional(text()),
      type: optional(oneOf('antifake_code')),
    },
    answer(call) {
      const { lotteryId, inviteCode, code = '', type } = call.params
      checkRunning(findLottery(lotteryId, code))
      // The only type accepted is the anti-counterfeit code; without a type the request is taken
      // as an invitation.
      if (type) addForCode(call, code)
      else addForInviter(call, inviteCode)
    },
  }),
  'POST /api/lottery/draw': endpoint({
    params: { id: id(), latitude: optional(number(-90, 90)), longitude: optional(number(-180, 180)) },
    answer(call) {
      checkRunning(findLottery(call.params.id))
      if (chancesOf(call).todayAvailableCount < 1) throw new Refusal(1, '抽奖机会已用完')
      // Draws of all days count, so the order goes on tomorrow where it stopped today. A user's
      // first draw is turn 0, which gives sector 4, the mystery box; the seventh starts the round
      // again. Seeded wins count too, so those users begin at turn 1.
      const turn = draws(call).filter(({ userId }) => userId === call.userId).length
      const award = AWARDS[TURNS[turn % TURNS.length] ?? 0] ?? MISS
      handOut(call, award)
      return award
    },
  }),
  'GET /api/lottery/invitees': endpoint({
    params: { lotteryId: id(), ...paging },
    answer(call) {
      // Extra chances from codes have no invitee and are left out.
      const own = extras(call).filter(({ userId, inviteeId }) => userId === call.userId && inviteeId)
      return inPages(
        own.map(({ inviteeId }) => ({ avatar: findPerson(call, inviteeId)?.info.avatar })),
        call.params,
      )
    },
  }),
  'GET /api/lottery/winners': endpoint({
    login: 'optional',
    params: { lotteryId: id(), ...paging },
    answer(call) {
      // Draws don't say which lottery they belong to, so all wins are shown under the running one
      // and the others have none. Names are cut to their first character.
      const rows = (call.params.lotteryId === RUNNING ? wins(call) : []).map(({ userId, award }) => ({
        userName: `${findPerson(call, userId)?.info.nickname?.[0] ?? ''}**`,
        awardName: award.name,
      }))
      return inPages(rows, call.params)
    },
  }),
  'GET /api/lottery/user/award/list': endpoint({
    params: { state: oneOf(0, 1), ...paging },
    answer(call) {
      // State 0 asks for awards with a code, still to be claimed, and state 1 for those already
      // paid or given.
      const rows = wins(call)
        .filter(({ userId, code }) => userId === call.userId && (code ? 0 : 1) === call.params.state)
        .map(
          ({ award, time, code }): UserAward => ({
            awardName: award.name,
            awardImage: award.image,
            winedTime: timeText(time),
            code,
            type: award.type ?? 'other',
            awardState: code ? 'waiting' : 'issued',
            prizeAmount: award.cash?.amount,
            cashType: award.cash?.cashType,
          }),
        )
      return paged(rows, call.params)
    },
  }),
}
