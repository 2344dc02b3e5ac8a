/*
 * Moves money from a user to a junior or peer, back from a junior, or between two of the user's
 * own accounts. Each path names the accounts, checks a right on one of the user's own and then the
 * pay password, and ends in handOver. Every check throws on failure, so money is posted only after
 * all of them have passed.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { ACCOUNT_TYPES, type AccountKey, type Posting, postMoney, readAccount } from '../../model/accounts'
import { checkWhole } from '../../model/amounts'
import { checkPayPassword } from '../../passwords'
import { rollOutTargets } from './accounts'
import { checkRight, namedAccount } from './kinds'
import { checkJunior, checkPeer } from './team'

const SAME_LEVEL = 2

/** A credit line buys goods: it is never handed on. */
export function handOver(call: Pick<Call, 'world' | 'tenant'>, posting: Posting) {
  // Must come before the balance comparison, which an amount of zero or less could pass.
  checkWhole(posting.amount, '金额', 1)
  if (posting.amount > readAccount(call, posting.from).available) throw new Refusal(1, '余额不足')
  postMoney(call, posting)
}

const toMember = { amount: id(), toUserId: id(), toAccountType: id(), payPassword: text() }
/**
 * The spread stands first so that the narrower toAccountType below replaces the plain id from
 * toMember.
 */
const transferRules = {
  ...toMember,
  fromAccountType: id(),
  toAccountType: oneOf(ACCOUNT_TYPES.common),
  customerType: optional(text()),
  transferType: optional(oneOf(SAME_LEVEL)),
}
const juniorRules = { ...toMember, policyId: optional(id()) }

function transfer(call: Call<Values<typeof transferRules>>, poolId?: number) {
  const { amount, toUserId, fromAccountType, toAccountType, transferType, payPassword } = call.params
  const from = namedAccount(call, fromAccountType, poolId)
  // By the rules transferType is either 2 or left out. It picks the right, the relation check and
  // the posting's reason together, so these three must stay in step.
  checkRight(call, from, transferType ? 'isSameLevelTransfer' : 'transfer')
  if (transferType) checkPeer(call, toUserId)
  else checkJunior(call, toUserId)
  checkPayPassword(call, payPassword)
  // The copied call carries the receiver's userId, so the same lookup that found the sender's
  // account now finds the receiver's.
  const to = namedAccount({ ...call, userId: toUserId }, toAccountType, poolId)
  handOver(call, { from, to, amount, reason: transferType ? '平级转账' : '转账' })
}

/** The user's account and the junior's of the same kind. */
function withJunior(
  call: Call<Values<typeof juniorRules>>,
  right: 'rechargeToSub' | 'strikeABalanceSub',
): [own: AccountKey, juniors: AccountKey] {
  const { toUserId, toAccountType, policyId, payPassword } = call.params
  const own = namedAccount(call, toAccountType, policyId)
  // The right is checked on the user's own account in both directions, even when the money will
  // come out of the junior's.
  checkRight(call, own, right)
  checkJunior(call, toUserId)
  checkPayPassword(call, payPassword)
  return [own, namedAccount({ ...call, userId: toUserId }, toAccountType, policyId)]
}

export const endpoints: Area = {
  'GET /api/bank/transfer': endpoint({ params: transferRules, answer: (call) => transfer(call) }),
  'GET /api/policy/bank/transfer': endpoint({
    params: { ...transferRules, policyId: id() },
    answer: (call) => transfer(call, call.params.policyId),
  }),
  'POST /api/bank/transfer': endpoint({
    params: { fromAccountType: id(), toAccountType: id(), amount: id(), pay_password: text() },
    answer(call) {
      const { fromAccountType, toAccountType, amount, pay_password } = call.params
      const from = namedAccount(call, fromAccountType)
      const to = namedAccount(call, toAccountType)
      checkRight(call, from, 'rollOut')
      if (!rollOutTargets(call, from).some(({ type }) => type === to.type))
        throw new Refusal(400, '不能转入该账户')
      checkPayPassword(call, pay_password)
      handOver(call, { from, to, amount, reason: '账户互转' })
    },
  }),
  'POST /api/policy/bank/recharge_to_sub': endpoint({
    params: juniorRules,
    answer(call) {
      const [from, to] = withJunior(call, 'rechargeToSub')
      handOver(call, { from, to, amount: call.params.amount, reason: '上账' })
    },
  }),
  'POST /api/policy/bank/strike_a_balance_sub': endpoint({
    params: juniorRules,
    answer(call) {
      // The pair is unpacked the other way round than for a recharge: the junior's account pays,
      // so handOver compares the amount with the junior's balance.
      const [to, from] = withJunior(call, 'strikeABalanceSub')
      handOver(call, { from, to, amount: call.params.amount, reason: '冲账' })
    },
  }),
}
