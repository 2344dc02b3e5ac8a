import { POST_JSON, QUIET_MASKED } from '@/common/ajax/options'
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

type MovedAccount = Pick<Transfer, 'type' | 'policyId'>

/** The account of a member in which a credit or a strike shows. */
const membersPage = ({ type, policyId }: MovedAccount, uid?: Id) =>
  pageAddress('/pages_sub/account/index', policyId ? { name: 'policy', uid } : { type, uid })

/** Sends it once. What it has done shows in the user's own flows, or in the member's account. */
export function useTransfer(action: AccountAction, memberId: Id | undefined, reload: () => unknown) {
  const { $ajax, goPage } = useApp()
  let account: MovedAccount = { type: 0 }
  const isOwn = action.rule === 'transfer'
  const sendOnce = useSendOnce({
    place: isOwn ? '流水明细' : '成员账户',
    open: () => goPage(isOwn ? flowsAddress(account) : membersPage(account, memberId)),
    reload,
  })

  /** In fen. A member's account tells no more, which says nothing to whoever doesn't know the last one. */
  async function balanceBefore({ type, policyId }: MovedAccount) {
    const asked = { type, user_id: memberId }
    const request = policyId
      ? $ajax('/api/policy/bank/account_info', { ...asked, policyId }, QUIET_MASKED)
      : $ajax('/api/bank/account_info', asked, QUIET_MASKED)
    const answer = await request.promise().catch(() => undefined)
    return answer?.data?.amtTotal
  }

  return async (
    steps: Pick<Steps, 'ask'>,
    transfer: Omit<Transfer, 'payPassword'>,
    /** Is told what the member has. */
    askPassword: (balance?: number) => Promise<string>,
  ) => {
    const { type, policyId, toUserId, amount } = transfer
    account = { type, policyId }
    const subject = [action.rule, type, policyId, toUserId, amount].join(':')
    // Whoever goes back meanwhile calls it off. After the password, the money moves at once.
    const balance = isOwn ? undefined : await steps.ask(balanceBefore(account), { busy: true })
    const payPassword = await askPassword(balance)
    const before = balance === undefined ? '' : `，此前余额 ¥${getYuan(balance)}`
    const note = `${action.name} ¥${getYuan(amount)}${before}`
    return sendOnce(steps, { subject, note }, () => sendTransfer($ajax, action, { ...transfer, payPassword }))
  }
}
