import { POST_JSON } from '@/common/ajax/options'
import type { Ajax } from '@/common/ajax/types'
import type { Id } from '@/common/api'
import { DEALER_ACCOUNT_ACTION_TYPE as ACTION } from '@/common/fundsConstants'
import type { AccountAction } from './actions'

interface Transfer {
  type: number
  /** Fen. */
  amount: number
  policyId?: number
  toUserId: Id
  customerType?: string
  payPassword: string
}

const SAME_LEVEL = 2

/** Sends one of the four actions that move money between the user and a member. */
export function sendTransfer($ajax: Ajax, { code, rule }: AccountAction, transfer: Transfer) {
  const { type, customerType, policyId, ...common } = transfer
  if (rule !== 'transfer') {
    const body = { ...common, policyId, toAccountType: type }
    return rule === 'rechargeToSub'
      ? $ajax('/api/policy/bank/recharge_to_sub', body, POST_JSON).promise()
      : $ajax('/api/policy/bank/strike_a_balance_sub', body, POST_JSON).promise()
  }
  const transferType = code === ACTION.IS_SAME_LEVEL_TRANSFER ? SAME_LEVEL : undefined
  const body = { ...common, fromAccountType: type, toAccountType: 0, customerType, transferType }
  const manner = { loading: true }
  return policyId
    ? $ajax('/api/policy/bank/transfer', { ...body, policyId }, manner).promise()
    : $ajax('/api/bank/transfer', body, manner).promise()
}
