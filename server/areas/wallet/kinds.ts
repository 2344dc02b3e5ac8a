/*
 * Settles which accounts a user has, which one a request means, and what may be done with it. The
 * KINDS table gives each kind its name, rights and limits; rightsOf narrows the rights by the
 * state of the pool and by whether the user is a dealer. toFundAccount shows these rights and
 * checkRight enforces them, so what is offered and what is allowed agree. Code that moves money on
 * a user's request has to call checkRight or checkOperator first.
 */
import type { FundAccount } from '@/common/api/wallet'
import { Refusal } from '../../endpoint'
import {
  ACCOUNT_TYPES,
  type AccountKey,
  type AccountType,
  flowsOf,
  readAccount,
  userAccount,
} from '../../model/accounts'
import { pools } from '../../model/pools'
import type { Shopper } from '../../model/purchases'
import { findPerson, me } from '../../people'
import type { Place } from '../../world'
import { withdrawFieldsOf } from '../withdraw/terms'

/** What only dealers do. */
const WITH_TEAM = [
  'transfer',
  'isSameLevelTransfer',
  'applyRecharge',
  'strikeABalanceSub',
  'rechargeToSub',
] as const

/**
 * The names are also the fields that toFundAccount sets to 1, so renaming a right changes the
 * answer.
 */
export type Right = 'recharge' | 'rollOut' | (typeof WITH_TEAM)[number]

interface Kind {
  name: string
  rights: readonly Right[]
  /** Of one recharge, in fen. */
  limits?: [least: number, most: number]
}

/**
 * A kind that is not listed has no rights and cannot be named by number. The order here is the
 * order in which ownAccounts lists them.
 */
const KINDS: Partial<Record<AccountType, Kind>> = {
  common: { name: '普通账户', rights: ['recharge', 'rollOut', ...WITH_TEAM] },
  goods: {
    name: '货款账户',
    rights: ['recharge', 'applyRecharge', 'rechargeToSub'],
    limits: [10_000, 5_000_000],
  },
  freight: { name: '运费账户', rights: ['recharge', 'rollOut'] },
  award: { name: '奖励账户', rights: [] },
  pending: { name: '待收账户', rights: [] },
  whale: { name: '分红账户', rights: [] },
  deposit: { name: '保证金账户', rights: ['recharge'] },
  fee: { name: '服务费账户', rights: ['recharge'] },
  stored: { name: '储值账户', rights: [] },
  zhongjin: { name: '结算账户', rights: [] },
  pool: { name: '政策账户', rights: ['recharge', ...WITH_TEAM] },
}

const TYPES = Object.keys(KINDS) as AccountType[]

export const isDealer = (user: Shopper) => !!findPerson(user, user.userId)?.agent

/** The account that a request names by its number, or by its pool. */
export function namedAccount({ userId, ...place }: Shopper, number: number, poolId?: number): AccountKey {
  // A pool id decides alone; the number is then not read.
  if (poolId) {
    if (!pools(place).some(({ id }) => id === poolId)) throw new Refusal(404, '销售政策不存在')
    return userAccount(userId, 'pool', poolId)
  }
  // Pool accounts are left out because they cannot be told apart without a pool id.
  const type = TYPES.find((name) => name !== 'pool' && ACCOUNT_TYPES[name] === number)
  if (!type) throw new Refusal(404, '账户不存在')
  return userAccount(userId, type)
}

/** Outside the pools: those that the user begins with, and all that have seen money. */
export function ownAccounts(user: Shopper): AccountKey[] {
  // A user who is no dealer and has only received an award sees the common and the award account.
  // Pool accounts stay out even with flows; poolAccounts lists them.
  const usual: AccountType[] = isDealer(user) ? ['common', 'goods', 'freight'] : ['common']
  return TYPES.map((type) => userAccount(user.userId, type)).filter(
    (key) => usual.includes(key.type) || (key.type !== 'pool' && flowsOf(user, key).length),
  )
}

export const poolAccounts = (user: Shopper) =>
  isDealer(user) ? pools(user).map(({ id }) => userAccount(user.userId, 'pool', id)) : []

/**
 * Undefined for accounts outside the pools, which the callers take to mean that no pool sets
 * limits.
 */
export const poolOfAccount = (place: Place, key: AccountKey) =>
  pools(place).find(({ id }) => id === key.poolId)

export const accountName = (place: Place, key: AccountKey) =>
  poolOfAccount(place, key)?.name ?? KINDS[key.type]?.name ?? ''

/**
 * Zeros mean no limits: the recharge endpoint skips the upper one when it is 0.
 */
export const limitsOf = ({ type }: AccountKey) => KINDS[type]?.limits ?? [0, 0]

function rightsOf(user: Shopper, key: AccountKey): readonly Right[] {
  const pool = poolOfAccount(user, key)
  // Tested before the end of the policy, so a pool without funds grants nothing, not even the
  // transfer. Comparing with false lets accounts without a pool pass on to the table.
  if (pool?.hasFunds === false) return []
  // What is left in a policy that has ended can still be handed on.
  if (pool?.isEnabled === false) return ['transfer']
  const rights = KINDS[key.type]?.rights ?? []
  // For the common account, a user who is no dealer keeps recharge and rollOut.
  return isDealer(user) ? rights : rights.filter((right) => !WITH_TEAM.some((one) => one === right))
}

/** Refuses whoever may not move money. */
export function checkOperator(user: Shopper) {
  // A missing permission entry refuses as well.
  if (!me(user).permission?.operate) throw new Refusal(403, '当前暂无账户操作权限，请联系公司')
}

export function checkRight(user: Shopper, key: AccountKey, right: Right) {
  // Comes first, so a user without permission gets the 403 whatever the account supports.
  checkOperator(user)
  if (rightsOf(user, key).includes(right)) return
  if (right !== 'recharge') throw new Refusal(400, '该账户不支持此操作')
  throw key.poolId ? new Refusal(1, '该政策已停止充值') : new Refusal(400, '该账户不支持充值')
}

/** With what `user` may do with an account of this kind. */
export function toFundAccount(user: Shopper, key: AccountKey, giverId?: number): FundAccount {
  // The amounts follow the key and the rights follow `user`, so the two may belong to different
  // people.
  const { id, total, available, credit } = readAccount(user, key)
  const rights = rightsOf(user, key)
  const [minAmtRecharge, maxAmtRecharge] = limitsOf(key)
  const hasFunds = poolOfAccount(user, key)?.hasFunds === false ? 0 : 1
  // The order of the spreads matters. `recharge: 0` is the fallback, and the rights come last to
  // turn their fields to 1; a dealer's goods account gets recharge, applyRecharge and
  // rechargeToSub this way. Placed earlier, the rights would lose recharge again.
  return {
    accountId: id,
    type: ACCOUNT_TYPES[key.type],
    name: accountName(user, key),
    policyId: key.poolId,
    amtTotal: total,
    amtAvailable: available,
    isCredit: credit > 0,
    amtCredit: credit,
    rechargeShow: hasFunds,
    rechargeEnable: rights.includes('recharge') ? 1 : 0,
    minAmtRecharge,
    maxAmtRecharge,
    customerType: key.owner.startsWith('shop') ? 'shop' : 'person',
    transDetail: 1,
    ...withdrawFieldsOf(user, key, giverId),
    recharge: 0,
    ...Object.fromEntries(rights.map((right) => [right, 1])),
  }
}
