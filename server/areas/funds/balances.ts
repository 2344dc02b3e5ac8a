/*
 * Answers the balance requests of users and shops with what each account holds and what is still
 * on its way. A user's answer joins the account's amounts with expected earnings; a shop's joins
 * its account with the balance that bills.ts works out for the kind of account asked for. Both end
 * with the sign that the withdrawal terms call for.
 */
import { type Area, type Call, endpoint, optional } from '../../endpoint'
import { type AccountKey, readAccount, shopAccount, userAccount } from '../../model/accounts'
import { earningsOf, settlesMonthly, totalsOf } from '../../model/earnings'
import type { Shopper } from '../../model/purchases'
import { findOwnShop } from '../../model/shops'
import type { Place } from '../../world'
import { gongmallSignOf } from '../withdraw/signing'
import { accountOf, termsOf } from '../withdraw/terms'
import { accountKind, balanceOfKind } from './bills'

function toBalance(place: Place, account: AccountKey) {
  const { total, available } = readAccount(place, account)
  return { amt_balance: total, amt_available: available }
}

export const ownBalance = (user: Shopper) => toBalance(user, userAccount(user.userId))

/** Nothing for a user without a shop. */
export function shopBalance(call: Call<unknown>) {
  const shop = findOwnShop(call)
  return shop ? toBalance(call, shopAccount(shop.shop_id)) : { amt_balance: 0, amt_available: 0 }
}

/**
 * Gives the same two amounts under a second pair of names, so a change to either pair must reach
 * both.
 */
const withPageNames = (balance: ReturnType<typeof toBalance>) => ({
  ...balance,
  amt_account: balance.amt_balance,
  amt_withdraw: balance.amt_available,
})

/**
 * The two amounts come from different places: one is the total of the user's 'pending' account,
 * the other is the profit summed over earnings still in state 'expected'.
 */
const comingEarnings = (call: Call<unknown>) => ({
  pending_settlement: settlesMonthly(call),
  amt_wait_settlement: readAccount(call, userAccount(call.userId, 'pending')).total,
  amt_not_arrived: totalsOf(earningsOf(call, call.userId).filter(({ state }) => state === 'expected')).profit,
})

const signOf = (call: Call<unknown>, isShop: boolean) =>
  termsOf(call, accountOf(call, isShop)).card === 'gongmall' ? gongmallSignOf(call) : 0

export const endpoints: Area = {
  'GET /api/vip/vip_balance': endpoint({
    answer: (call) => ({
      ...withPageNames(ownBalance(call)),
      ...comingEarnings(call),
      electric_sign: signOf(call, false),
    }),
  }),
  'GET /api/shop/account/balance': endpoint({
    params: { accountType: optional(accountKind) },
    // Only the fields of balanceOfKind follow accountType. For 'wx' amt_account is 0, while
    // amt_balance still shows the shop's default account.
    answer: (call) => ({
      ...shopBalance(call),
      ...balanceOfKind(call, call.params.accountType),
      electric_sign: signOf(call, !!findOwnShop(call)),
    }),
  }),
}
