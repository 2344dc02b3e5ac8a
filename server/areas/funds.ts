import type { WithdrawInfo } from '@/common/api/funds'
import type { CompanyType } from '@/common/api/home'
import { type Area, type Call, endpoint, id, oneOf, optional } from '../endpoint'
import { type AccountKey, readAccount, shopAccount, userAccount } from '../model/accounts'
import { hasSigned, INCOME_CONTRACT } from '../model/contracts'
import { findOwnShop } from '../model/shops'
import { memory, type Place } from '../world'

/** How the accounts of a company pay out: the number of the withdraw road, and whether on the new page. */
const roads: Partial<Record<CompanyType, [withdrawType: WithdrawInfo['withdraw_type'], isNew: boolean]>> = {
  dealer: [1, false],
  commission: [10, false],
  live: [11, false],
  admin: [0, false],
}

const signatures = memory(() => new Map<number, number>())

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

export const endpoints: Area = {
  'GET /api/vip/vip_balance': endpoint({
    answer: (call) => ({ ...ownBalance(call), electric_sign: signatures(call).get(call.userId) ?? 0 }),
  }),
  'GET /api/shop/account/balance': endpoint({
    answer: (call) => ({ ...shopBalance(call), electric_sign: signatures(call).get(call.userId) ?? 0 }),
  }),
  'GET /api/bank/accountinfo/get': endpoint({
    params: { type: optional(oneOf('shop')), account_type: optional(oneOf('shop', 'zj', 'wx')) },
    answer({ tenant, params }) {
      const [withdraw_type, new_cash_out] = roads[tenant.config.app?.purpose ?? 'social_mall'] ?? [1, true]
      return { withdraw_type, new_cash_out, type: 0, customer_type: params.type ?? 'person' }
    },
  }),
  'GET /api/user/electric_sign/state': endpoint({
    params: { sign_type: id() },
    answer: (call) => ({ state: hasSigned(call, INCOME_CONTRACT) ? 7 : 0 }),
  }),
  'GET /api/salary/electric_sign/status': endpoint({
    answer: () => ({ status: 1, url: '' }),
  }),
  'GET /api/bank/card/list/V2': endpoint({
    params: { accountType: id(), customerType: oneOf('shop', 'person') },
    answer: (call) =>
      ownBalance(call).amt_balance
        ? [{ id: 1, bankName: '招商银行', cardNo: '6225 **** **** 8001', state: 1 }]
        : [],
  }),
  'POST /api/gongmall/electric_sign/update': endpoint({
    answer(call) {
      signatures(call).set(call.userId, 1)
      return { electric_sign: 1 }
    },
  }),
}
