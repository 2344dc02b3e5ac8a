import type { MineConfig } from '@/common/api/home'
import type { FundAccount } from '@/common/api/wallet'
import { getYuan } from '@/common/filters'
import { DEALER_ACCOUNT_ACTION_TYPE as ACTION } from '@/common/fundsConstants'
import type { ValidationRule } from '@/common/method'

export interface AccountAction {
  code: number
  title: string
  /** The flag of the accounts that allow it. */
  rule: 'recharge' | 'transfer' | 'rechargeToSub' | 'strikeABalanceSub' | 'applyRecharge'
  name: string
  button?: string
  tip?: string
  sign?: string
  /** Is added to the question before it. */
  warning?: string
  /** What the account's available amount is called; none: it isn't shown. */
  funds?: string
  /** Refuses an amount above the available one. */
  tooMuch?: string
}

export const applyRechargeText = (mine: MineConfig) => mine.warehouse?.account?.applyRechargeTxt || '申请上账'

const TRANSFER = { rule: 'transfer', name: '转账', funds: '可使用金额', tooMuch: '余额不足' } as const

const actionTable = (applyText: string): AccountAction[] => [
  { code: ACTION.RECHAGE, title: '充值', rule: 'recharge', name: '充值', funds: '可使用金额' },
  { code: ACTION.TRANSFER, title: '给成员转账', ...TRANSFER },
  { code: ACTION.IS_SAME_LEVEL_TRANSFER, title: '给平级转账', ...TRANSFER },
  {
    code: ACTION.RECHARGE_TO_SUB,
    title: '给下级上账',
    rule: 'rechargeToSub',
    name: '上账',
    button: '已收款，立即上账',
    tip: '上账将增加对方账户金额',
  },
  {
    code: ACTION.STRIKE_A_BALANCE,
    title: '给下级冲账',
    rule: 'strikeABalanceSub',
    name: '冲账',
    tip: '冲账将减少对方账户金额，请谨慎操作',
    sign: '-',
    warning: '确定后将扣减成员账户余额',
    funds: '成员余额',
    tooMuch: '冲账金额不能超过成员余额',
  },
  {
    code: ACTION.APPLY_RECHARGE,
    title: '上账申请',
    rule: 'applyRecharge',
    name: applyText,
    button: '立即申请',
  },
]

/** None for a code that names no action: money never moves on a guess. */
export const accountAction = (forother: string | undefined, mine: MineConfig) =>
  actionTable(applyRechargeText(mine)).find(({ code }) => code === Number(forother || ACTION.RECHAGE))

/** For the amount in yuan, as typed. The limits hold once the account has come. */
export function amountRules({ rule, name, tooMuch }: AccountAction, account?: FundAccount | null) {
  const rules: ValidationRule[] = [
    { required: true, msg: `请输入${name}金额` },
    { validator: (yuan) => !(Number(yuan) <= 0), msg: '输入金额需大于0' },
    { regexp: 'testMoney', msg: `请输入正确的${name}金额` },
  ]
  if (!account) return rules
  if (tooMuch) rules.push({ max: getYuan(account.amtAvailable), msg: tooMuch })
  if (rule !== 'recharge') return rules
  const [min, max] = [account.minAmtRecharge, account.maxAmtRecharge].map((fen) => getYuan(fen))
  if (Number(min) > 0) rules.push({ min, msg: `最低充值门槛${min}元` })
  if (Number(max) > 0) rules.push({ max, msg: `最大充值上限${max}元` })
  return rules
}

/** Empty when there is nothing to ask. */
export function confirmation(action: AccountAction, yuan: string, other?: { name?: string | null } | null) {
  const question = other ? `是否确认给 ${other.name ?? ''} ${action.name}${yuan} 元？` : ''
  return question + (action.warning ?? '')
}
