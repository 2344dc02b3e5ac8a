import { POST_JSON } from '@/common/ajax/options'
import type { Ajax } from '@/common/ajax/types'
import type { Id } from '@/common/api'
import { getYuan } from '@/common/filters'
import { DEALER_ACCOUNT_ACTION_TYPE as ACTION } from '@/common/fundsConstants'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { useSendOnce } from '@/components/action/sendOnce'
import { flowsAddress } from '../wallet/rows'
import type { AccountAction } from './actions'

interface Transfer {
  type: number
  /** Fen. */
  amount: number
  policyId?: Id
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
      ? $ajax('/api/policy/bank/recharge_to_sub', body, POST_JSON)
      : $ajax('/api/policy/bank/strike_a_balance_sub', body, POST_JSON)
  }
  const transferType = code === ACTION.IS_SAME_LEVEL_TRANSFER ? SAME_LEVEL : undefined
  const body = { ...common, fromAccountType: type, toAccountType: 0, customerType, transferType }
  const manner = { loading: true }
  return policyId
    ? $ajax('/api/policy/bank/transfer', { ...body, policyId }, manner)
    : $ajax('/api/bank/transfer', body, manner)
}

/** Sends it once. What it has done shows in the user's own flows, or in the member's account. */
export function useTransfer(action: AccountAction, memberId: Id | undefined, reload: () => unknown) {
  const { $ajax, goPage } = useApp()
  let account: Pick<Transfer, 'type' | 'policyId'> = { type: 0 }
  const ownFlows = { place: '账户流水', open: () => goPage(flowsAddress(account)) }
  const membersPage = pageAddress('/pages_sub/account/index', { name: 'policy', uid: memberId })
  const membersAccount = { place: '成员账户', open: () => goPage(membersPage) }
  const sendOnce = useSendOnce({ ...(action.rule === 'transfer' ? ownFlows : membersAccount), reload })

  return (steps: Pick<Steps, 'ask'>, transfer: Transfer) => {
    const { type, policyId, toUserId, amount } = transfer
    account = { type, policyId }
    const subject = [action.rule, type, policyId, toUserId, amount].join(':')
    const note = `${action.name} ¥${getYuan(amount)}`
    return sendOnce(steps, { subject, note }, () => sendTransfer($ajax, action, transfer))
  }
}
