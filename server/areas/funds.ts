/*
 * Answers two balance requests, one for the caller's own account and one for the account of the
 * shop they own. Both read the account through toBalance, then add electric_sign from the
 * withdrawal terms that apply to it.
 */
import { type Area, type Call, endpoint } from '../endpoint'
import { type AccountKey, readAccount, shopAccount, userAccount } from '../model/accounts'
import { findOwnShop } from '../model/shops'
import type { Place } from '../world'
import { gongmallSignOf } from './withdraw/signing'
import { accountOf, termsOf } from './withdraw/terms'

function toBalance(place: Place, account: AccountKey) {
  const { total, available } = readAccount(place, account)
  return { amt_balance: total, amt_available: available }
}

export const ownBalance = (call: Call<unknown>) => toBalance(call, userAccount(call.userId))

/** Nothing for a user without a shop. */
export function shopBalance(call: Call<unknown>) {
  const shop = findOwnShop(call)
  return shop ? toBalance(call, shopAccount(shop.shop_id)) : { amt_balance: 0, amt_available: 0 }
}

/**
 * The sign is looked up only when the terms name the card 'gongmall'; with other terms it is 0.
 */
const signOf = (call: Call<unknown>, isShop: boolean) =>
  termsOf(call, accountOf(call, isShop)).card === 'gongmall' ? gongmallSignOf(call) : 0

export const endpoints: Area = {
  'GET /api/vip/vip_balance': endpoint({
    answer: (call) => ({ ...ownBalance(call), electric_sign: signOf(call, false) }),
  }),
  'GET /api/shop/account/balance': endpoint({
    // A caller without a shop gets zero amounts and the sign of their user account, as isShop is
    // then false.
    answer: (call) => ({ ...shopBalance(call), electric_sign: signOf(call, !!findOwnShop(call)) }),
  }),
}
