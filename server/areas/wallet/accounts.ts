/*
 * Answers queries about the balances of a shopper's accounts and lends the wallet's other modules
 * the helpers that pick accounts. A request is first resolved to an AccountKey, which
 * toFundAccount then turns into the answer with its amounts and rights. Where a member id may be
 * given, it passes through `holder`, which has the member checked before any balance is read.
 * Nothing here moves money.
 */
import type { FundAccount, PoolAccount } from '@/common/api/wallet'
import { type Area, endpoint, id, oneOf, optional, Refusal } from '../../endpoint'
import { type AccountKey, readAccount, shopAccount } from '../../model/accounts'
import { sum } from '../../model/amounts'
import type { Shopper } from '../../model/purchases'
import { findOwnShop } from '../../model/shops'
import { ownBalance } from '../funds/balances'
import { isDealer, namedAccount, ownAccounts, poolAccounts, poolOfAccount, toFundAccount } from './kinds'
import { checkJunior } from './team'

/**
 * The defaults count an account that lacks an amount as 0, which keeps the totals from becoming
 * NaN.
 */
const totalsOf = (list: FundAccount[]) => ({
  amtTotal: sum(list, ({ amtTotal = 0 }) => amtTotal),
  amtAvailable: sum(list, ({ amtAvailable = 0 }) => amtAvailable),
})

/** A dealer's wallet adds up several accounts. Only the common one can be withdrawn. */
export const walletOf = (user: Shopper) => ({
  ...ownBalance(user),
  ...(isDealer(user) && { amt_balance: sum(ownAccounts(user), (key) => readAccount(user, key).total) }),
})

/** Whose accounts are read: the user's own, or a junior's. */
function holder(user: Shopper, memberId?: number): Shopper {
  // An id of 0 counts as none, so the user's own accounts are read.
  if (!memberId) return user
  // The result is not looked at, so a refusal has to come as a throw before the id is swapped in.
  checkJunior(user, memberId)
  return { ...user, userId: memberId }
}

/**
 * The keys come from the holder, but toFundAccount gets `user`: the amounts are the junior's,
 * while the rights are worked out for the one who asks.
 */
function poolWallet(user: Shopper, memberId?: number) {
  const policyList = poolAccounts(holder(user, memberId)).flatMap((key): PoolAccount | [] => {
    const pool = poolOfAccount(user, key)
    // An empty array makes flatMap drop the key, so the list and its totals leave it out.
    if (!pool) return []
    return {
      ...toFundAccount(user, key),
      policyId: pool.id,
      policyName: pool.name,
      policyEnable: pool.isEnabled ? 1 : 0,
      hasStock: pool.hasStock ? 1 : 0,
      // What is paid in or applied for would go to the user's own account.
      ...(memberId && { recharge: 0, applyRecharge: 0, isSameLevelTransfer: 0, withdrawType: 0 }),
    }
  })
  return { policyList, ...totalsOf(policyList) }
}

/**
 * Only the type is taken from the account that the number names; its owner is replaced by the
 * shop.
 */
export function shopsAccount(user: Shopper, number: number): AccountKey {
  const shop = findOwnShop(user)
  if (!shop) throw new Refusal(404, '店铺不存在')
  return shopAccount(shop.shop_id, namedAccount(user, number).type)
}

/**
 * The account's own kind is left out, and the common account is no target. For a dealer, goods
 * leads to freight, and to fee once the fee account has seen money.
 */
export const rollOutTargets = (user: Shopper, from: AccountKey) =>
  ownAccounts(user).filter(({ type }) => type !== from.type && ['goods', 'freight', 'fee'].includes(type))

export const endpoints: Area = {
  'GET /api/bank/total_account_info': endpoint({
    answer(call) {
      const list = ownAccounts(call).map((key) => toFundAccount(call, key))
      return { list, ...totalsOf(list) }
    },
  }),
  'GET /api/policy/bank/allaccount': endpoint({ login: 'optional', answer: (call) => poolWallet(call) }),
  'GET /api/policy/bank/allaccount/byUserId': endpoint({
    params: { userId: id() },
    answer: (call) => poolWallet(call, call.params.userId),
  }),
  'GET /api/bank/account_info': endpoint({
    params: {
      type: optional(id()),
      user_id: optional(id()),
      accountType: optional(oneOf('shop')),
      giverUserId: optional(id()),
    },
    answer(call) {
      const { type = 0, user_id, accountType } = call.params
      // With accountType given, the shop's account is read and user_id plays no part.
      const key = accountType ? shopsAccount(call, type) : namedAccount(holder(call, user_id), type)
      return toFundAccount(call, key, call.params.giverUserId)
    },
  }),
  'GET /api/policy/bank/account_info': endpoint({
    params: { type: id(), policyId: id(), user_id: optional(id()) },
    answer(call) {
      const { type, policyId, user_id } = call.params
      return toFundAccount(call, namedAccount(holder(call, user_id), type, policyId))
    },
  }),
  'GET /api/bank/rollout/list/account': endpoint({
    params: { accountType: id() },
    answer: (call) =>
      rollOutTargets(call, namedAccount(call, call.params.accountType)).map((key) =>
        toFundAccount(call, key),
      ),
  }),
}
