/*
 * Gives a newly opened dealer world a past: payments, purchases and awards for its first person,
 * and some funds for that person's juniors. It runs once worldOpened reports the world, and each
 * posting and award is made inside `ago`, which sets it back in time. Amounts are in fen.
 */
import { companyAccount, grantCredit, OUTSIDE, postMoney, userAccount } from '../../model/accounts'
import { grantAward } from '../../model/awards'
import { ago, DAY, dayText, HOUR, now } from '../../model/clock'
import { directsOf } from '../../model/dealers'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'

const AWARDS = [
  ['推荐奖', 30_000],
  ['平级奖', 12_850],
  ['销售返利', 6690],
  ['团队业绩奖', 158_000],
] as const

/** Months of paying in and buying, which end within the credit line. */
function bringGoodsAccount(place: Place, userId: number) {
  const account = userAccount(userId, 'goods')
  // Granted before the postings, because the very first week spends 528,250 after paying in
  // 500,000.
  grantCredit(place, account, 2_000_000)
  // Counts down so that the oldest week is booked first. Nine weeks bring in 4,500,000 and spend
  // 4,640,850, which leaves the account 140,850 below zero, well within the credit.
  for (let week = 9; week > 0; week--) {
    const paidIn = { from: OUTSIDE, to: account, amount: 500_000, reason: '账户充值' }
    const spent = { from: account, to: companyAccount(), amount: 499_900 + week * 3150, reason: '进货扣款' }
    // Each payment lies two days and three hours before its purchase.
    ago(place, week * 7 * DAY + 3 * HOUR, () => postMoney(place, paidIn))
    ago(place, (week * 7 - 2) * DAY, () => postMoney(place, spent))
  }
}

function bringAwards(place: Place, userId: number) {
  const { companyId } = place.tenant
  // Four rounds make 16 awards, from 848 hours ago down to 53. Every fourth comes from the company
  // and has no order number. The first two are exchanged, the last is unbooked, the rest are open.
  // Each step adds 110, so number 5 is worth 12,850 + 550 = 13,400.
  for (const [at, [kind, amount]] of [...AWARDS, ...AWARDS, ...AWARDS, ...AWARDS].entries())
    ago(place, (16 - at) * 53 * HOUR, () =>
      grantAward(place, {
        userId,
        kind,
        amount: amount + at * 110,
        giverId: at % 4 === 3 ? companyId : companyId + 4,
        orderNo:
          at % 4 === 3 ? undefined : `${dayText(now(place)).replaceAll('-', '')}${4_201_733 + at * 97}`,
        state: at < 2 ? 'exchanged' : at === 15 ? 'unbooked' : 'open',
      }),
    )
}

function bringJuniorsFunds(place: Place, userId: number) {
  const poolId = place.tenant.pools[0]?.id
  // Juniors who are not activated get nothing; the others get 860 yuan in each of two accounts,
  // the second in the first pool.
  for (const { info, agent } of directsOf(place, userId))
    for (const to of agent.activated
      ? [userAccount(info.user_id), userAccount(info.user_id, 'pool', poolId)]
      : [])
      ago(place, 20 * DAY, () => postMoney(place, { from: OUTSIDE, to, amount: 86_000, reason: '账户充值' }))
}

worldOpened.listen((place) => {
  const [main] = place.tenant.people
  // Worlds without people, or not made for dealers, stay empty.
  if (!main || place.tenant.config.app?.purpose !== 'dealer') return
  bringGoodsAccount(place, main.info.user_id)
  bringAwards(place, main.info.user_id)
  bringJuniorsFunds(place, main.info.user_id)
})
