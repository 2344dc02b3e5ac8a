import type { FundAccount } from '@/common/api/wallet'
import { DEALER_ACCOUNT_ACTION_TYPE as ACTION, WITHDRAW_TYPE } from '@/common/fundsConstants'
import { pageAddress } from '@/common/method'

/** A button of an account: it opens a page of its own, or the page of the account actions. */
export type AccountButton = { name: string } & ({ page: string } | { action: number })

export const RECHARGE_BUTTON = { name: '充值', action: ACTION.RECHAGE }

const ROW_LIMIT = 4

/** What the other actions move is the user's own, also when they are tapped in a member's accounts. */
const WITH_MEMBER: number[] = [
  ACTION.TRANSFER,
  ACTION.IS_SAME_LEVEL_TRANSFER,
  ACTION.STRIKE_A_BALANCE,
  ACTION.RECHARGE_TO_SUB,
]

export function accountButtons(account: FundAccount, applyText: string, isMembers = false) {
  const isAward = account.withdrawType === WITHDRAW_TYPE.AWARD
  const offers: [unknown, AccountButton][] = [
    [account.withdrawType, isAward ? { name: '兑换', page: 'exchange' } : { name: '提现', page: 'withdraw' }],
    [account.rollOut, { name: '转出', page: 'transfer_funds' }],
    [account.transfer, { name: '转账', action: ACTION.TRANSFER }],
    [account.isSameLevelTransfer, { name: '平级转账', action: ACTION.IS_SAME_LEVEL_TRANSFER }],
    [account.applyRecharge, { name: applyText, action: ACTION.APPLY_RECHARGE }],
    [account.strikeABalanceSub, { name: '给下级冲账', action: ACTION.STRIKE_A_BALANCE }],
    [account.rechargeToSub, { name: '给下级上账', action: ACTION.RECHARGE_TO_SUB }],
  ]
  const isShown = (button: AccountButton) =>
    !isMembers || ('action' in button && WITH_MEMBER.includes(button.action))
  const btnArray = offers.flatMap(([isOffered, button]) => (isOffered && isShown(button) ? button : []))
  const inRow = btnArray.length > ROW_LIMIT ? ROW_LIMIT - 1 : ROW_LIMIT
  return { btnArrayCross: btnArray.slice(0, inRow), btnArrayVertical: btnArray.slice(inRow) }
}

const poolQuery = ({ policyId }: FundAccount) => (policyId ? { policy_id: policyId } : {})

/** `hasMember`: the accounts are those of the member who is held, so nobody has to be chosen. */
export function buttonAddress(account: FundAccount, button: AccountButton, hasMember: boolean) {
  const { type, customerType: ct } = account
  if ('page' in button) return pageAddress(`/pages_sub/account/${button.page}`, { type })
  const { action } = button
  return hasMember || action === ACTION.RECHAGE || action === ACTION.APPLY_RECHARGE
    ? pageAddress('/pages_sub/account/recharge', { type, forother: action, ct, ...poolQuery(account) })
    : pageAddress('/pages_sub/warehouse/choose_sub', { type, sub: action, ct, ...poolQuery(account) })
}

export const flowsAddress = (account: FundAccount) =>
  pageAddress('/pages_sub/account/flow_detail', { type: account.type, ...poolQuery(account) })
