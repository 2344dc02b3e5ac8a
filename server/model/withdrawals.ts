import type { WithdrawInfo } from '@/common/api/withdraw'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import {
  type AccountKey,
  companyAccount,
  type Flow,
  flowsOf,
  heldPart,
  OUTSIDE,
  postMoney,
  readAccount,
  userAccount,
} from './accounts'
import { operation } from './atomically'
import { settleAwards } from './awards'
import { type Card, isDeclined } from './bankCards'
import { DAY, now } from './clock'
import { nextId, serialNumber } from './ids'
import { timePassed } from './signal'

export const WITHDRAWAL_STATES = { failed: -1, waiting: 0, approved: 1, paid: 2, refused: 3 } as const

export interface WithdrawalRequest {
  userId: number
  account: AccountKey
  withdrawType: WithdrawInfo['withdraw_type']
  /** What leaves the account, the fee included. */
  amount: number
  fee: number
  /** What of it the user was told as the service fee. The rest is tax and management. */
  serviceFee?: number
  card?: Card
  /** Who audits it; none where a channel pays by itself. */
  auditor?: number | 'company'
}

export interface Withdrawal extends WithdrawalRequest {
  id: number
  number: string
  time: number
  state: keyof typeof WITHDRAWAL_STATES
  flowIds: number[]
  vouchers: string[]
  remark?: string
}

export const withdrawals = memory((): Withdrawal[] => [])

export const isReturned = ({ state }: Withdrawal) => state === 'failed' || state === 'refused'

export const withdrawalOfFlow = (place: Place, flow: Flow) =>
  withdrawals(place).find(({ flowIds }) => flowIds.includes(flow.id))

/** Moves amount and fee between the account and its held part, and notes the account's flows. */
function shift(place: Place, withdrawal: Withdrawal, from: AccountKey, to: AccountKey, suffix = '') {
  const { account, amount, fee } = withdrawal
  const before = flowsOf(place, account).length
  postMoney(
    place,
    { from, to, amount: amount - fee, reason: `提现${suffix}` },
    { from, to, amount: fee, reason: `提现手续费${suffix}` },
  )
  const flows = flowsOf(place, account)
  withdrawal.flowIds.push(...flows.slice(0, flows.length - before).map(({ id }) => id))
}

/** The money is held until the withdrawal ends. A credit line can't be withdrawn. */
export const fileWithdrawal = operation((place, request: WithdrawalRequest) => {
  const { account, amount, card } = request
  if (amount > readAccount(place, account).available) throw new Refusal(1, '可提现金额不足')
  const id = nextId(place)
  const withdrawal: Withdrawal = {
    ...request,
    card: card && { ...card },
    id,
    number: serialNumber(place, id),
    time: now(place),
    state: 'waiting',
    flowIds: [],
    vouchers: [],
  }
  shift(place, withdrawal, account, heldPart(account))
  withdrawals(place).push(withdrawal)
  return withdrawal
})

/** A superior has paid out of their own pocket, and so gets what was held. */
export const endWithdrawal = operation(
  (place, withdrawal: Withdrawal, state: Exclude<Withdrawal['state'], 'waiting'>) => {
    if (withdrawal.state !== 'waiting') throw new Refusal(1, '该申请已处理')
    const { account, amount, fee, auditor } = withdrawal
    const from = heldPart(account)
    const isSuperior = typeof auditor === 'number'
    withdrawal.state = state
    if (isReturned(withdrawal)) shift(place, withdrawal, from, account, '退回')
    else
      postMoney(
        place,
        {
          from,
          to: isSuperior ? userAccount(auditor) : OUTSIDE,
          amount: amount - fee,
          reason: isSuperior ? '下级提现' : '提现到账',
        },
        { from, to: companyAccount('fee'), amount: fee, reason: '提现手续费' },
      )
    settleAwards(place, withdrawal.id, !isReturned(withdrawal))
  },
)

// A channel pays on the next day.
timePassed.listen((place) => {
  for (const one of withdrawals(place))
    if (one.state === 'waiting' && !one.auditor && now(place) - one.time >= DAY)
      endWithdrawal(place, one, one.card && isDeclined(one.card) ? 'failed' : 'paid')
})
