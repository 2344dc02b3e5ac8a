/*
 * Fills a newly opened world with past movements for each holder of each card. live runs its steps
 * from the oldest to today, each at its own past time through ago, and posts them by the same
 * functions that requests use.
 */
import { square } from '../../media'
import { OUTSIDE, postMoney } from '../../model/accounts'
import { ago, DAY, HOUR } from '../../model/clock'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { topUp } from './books'
import { balanceOf, type Card, cardAccount, cards } from './cards'
import { activities } from './offers'

/** Two months of a card's use, after which it holds `left`. */
function live(place: Place, card: Card, userId: number, left: number) {
  // On day 60 the first activity was running and on day 16 the second. A card without activities
  // leaves both undefined.
  const [opening, festival] = activities(place).filter(({ cardId }) => cardId === card.id)
  const account = cardAccount(card, userId)
  const spend = (amount: number) =>
    postMoney(place, { from: account, to: OUTSIDE, amount, reason: '到店消费' })
  const byStaff = {
    operatorId: place.tenant.companyId + 4,
    remark: '到店现金储值',
    pic: square('receipt'),
  }
  // The order matters, as the last step spends down to left. The steps before it add up to
  // 149_110, so left may not exceed that.
  const steps: [days: number, act: () => void][] = [
    [
      60,
      () => topUp(place, card, userId, 30_000, { source: 'common', bonus: 6000, activityId: opening?.id }),
    ],
    [41, () => spend(12_880)],
    [
      16,
      () => topUp(place, card, userId, 50_000, { source: 'common', bonus: 8000, activityId: festival?.id }),
    ],
    [9, () => topUp(place, card, userId, 5000, { source: 'redeem' })],
    [5, () => postMoney(place, { from: OUTSIDE, to: account, amount: 2990, reason: '退款' })],
    [1, () => topUp(place, card, userId, 60_000, { source: 'proxy', ...byStaff })],
    [0, () => spend(balanceOf(place, card, userId) - left)],
  ]
  // The last digit of the user's id sets holders hours apart: 3001 by one hour, 3006 by six.
  for (const [days, act] of steps) ago(place, days * DAY + (userId % 10) * HOUR, act)
}

worldOpened.listen((place) => {
  // The first holder gets 2000, 4000 and 6000 on the three cards, the other one 128_050 on the
  // first and 30_000 on the third.
  for (const [at, card] of cards(place).entries())
    for (const userId of card.holderIds)
      live(
        place,
        card,
        userId,
        userId === place.tenant.companyId + 1 ? 2000 * (at + 1) : 128_050 - 49_025 * at,
      )
})
