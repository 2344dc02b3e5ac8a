import type { CompanyType } from '@/common/api/home'
import type { WithdrawInfo, WithdrawPayer, WithdrawSettings } from '@/common/api/withdraw'
import { Refusal } from '../../endpoint'
import {
  ACCOUNT_TYPES,
  type AccountKey,
  type AccountType,
  readAccount,
  shopAccount,
  userAccount,
} from '../../model/accounts'
import { sum } from '../../model/amounts'
import type { CardKind } from '../../model/bankCards'
import { dayText, now } from '../../model/clock'
import { superiorOf } from '../../model/dealers'
import type { Shopper } from '../../model/purchases'
import { findOwnShop } from '../../model/shops'
import { isReturned, withdrawals } from '../../model/withdrawals'
import { findPerson } from '../../people'

interface Road {
  withdrawType: WithdrawInfo['withdraw_type']
  /** The kind of card that it pays to. */
  card?: CardKind | 'any'
  audit?: 'company' | 'superior'
  /** Per cent, or fen. */
  rate?: number
  fee?: number
  /** The name under which the fee is told, in place of its height. */
  feeName?: string
  /** Per cent, beside the fee. */
  management?: number
  /** The fen that stay in the account for refunds. */
  reserve?: number
  /** WeChat pays the holder of the card that the app names, and not to that card. */
  isWechat?: boolean
  /** A payroll platform: it wants the income contract, and withholds tax. */
  isPayroll?: boolean
}

const ROADS = {
  closed: { withdrawType: 0 },
  bank: { withdrawType: 1, card: 'any', rate: 0.6 },
  gongmall: { withdrawType: 2, card: 'gongmall', rate: 1, isPayroll: true },
  company: { withdrawType: 3, audit: 'company' },
  companyToCard: { withdrawType: 4, audit: 'company', card: 'any' },
  superior: { withdrawType: 5, audit: 'superior' },
  superiorToCard: { withdrawType: 6, audit: 'superior', card: 'any' },
  zhongjin: { withdrawType: 7, card: 'zhongjin', fee: 200 },
  kuaiqian: { withdrawType: 8, card: 'any', fee: 100, feeName: '按笔计费方式', reserve: 50_000 },
  award: { withdrawType: 9, audit: 'superior' },
  yqh: { withdrawType: 10, card: 'yqh', rate: 2, isPayroll: true },
  lhx: { withdrawType: 11, card: 'lhx', rate: 2, management: 0.5, isPayroll: true },
  wechat: { withdrawType: 12, rate: 0.6, isWechat: true },
  wechatAudited: { withdrawType: 13, audit: 'company', rate: 0.6, isWechat: true },
} satisfies Record<string, Road>

/** On the old page a company may allow only the whole amount. */
type Choice = [road: keyof typeof ROADS, page?: 'old' | 'whole']

/** The road of a company's users, of the user who owns a shop, and of that shop. */
const CHOICES: Record<CompanyType, Record<'user' | 'owner' | 'shop', Choice>> = {
  social_mall: { user: ['bank'], owner: ['wechat'], shop: ['zhongjin'] },
  dealer: { user: ['superiorToCard'], owner: ['companyToCard'], shop: ['bank'] },
  agent: { user: ['gongmall'], owner: ['gongmall', 'old'], shop: ['bank', 'whole'] },
  commission: { user: ['yqh', 'old'], owner: ['yqh', 'old'], shop: ['wechatAudited'] },
  live: { user: ['lhx', 'old'], owner: ['lhx', 'old'], shop: ['kuaiqian'] },
  admin: { user: ['closed'], owner: ['company'], shop: ['superior'] },
}

export const LIMITS = { least: 1000, most: 2_000_000, perDay: 3 }

/** From this total in a month on, a payroll platform wants the self-employed certification. */
export const VERIFY_FROM = 100_000

/** Per cent. */
const TAX = 1.5

export function accountOf(user: Shopper, isShop: boolean, wireType = 0): AccountKey {
  const types = Object.keys(ACCOUNT_TYPES) as AccountType[]
  const type = types.find((name) => ACCOUNT_TYPES[name] === wireType)
  const shop = isShop ? findOwnShop(user) : undefined
  if (!type || (isShop && !shop)) throw new Refusal(404, '账户不存在')
  return shop ? shopAccount(shop.shop_id, type) : userAccount(user.userId, type)
}

function choose(user: Shopper, { owner, type }: AccountKey): Choice {
  if (type === 'zhongjin' && owner.startsWith('shop')) return ['zhongjin']
  if (type !== 'common') return [type === 'award' ? 'award' : 'closed']
  const choices = CHOICES[user.tenant.config.app?.purpose ?? 'social_mall']
  if (owner.startsWith('shop')) return choices.shop
  return user.userId === user.tenant.companyId + 4 ? choices.owner : choices.user
}

/** How an account pays out just now. Where no superior is there to pay, the company does, to a card. */
export function termsOf(user: Shopper, account: AccountKey, giverId?: number) {
  const [name, page] = choose(user, account)
  const road: Road = ROADS[name]
  const payerId = road.audit === 'superior' ? (giverId ?? superiorOf(user, user.userId)) : undefined
  const superior = payerId === user.tenant.companyId ? undefined : payerId
  const isOwn = (other: AccountKey) => other.owner === account.owner && other.type === account.type
  const since = (length: number) =>
    withdrawals(user).filter(
      (one) =>
        isOwn(one.account) &&
        !isReturned(one) &&
        dayText(one.time).startsWith(dayText(now(user)).slice(0, length)),
    )
  return {
    ...road,
    account,
    card: road.card ?? (road.audit === 'superior' && !superior ? ('any' as const) : undefined),
    auditor: road.audit && (superior ?? ('company' as const)),
    isOld: !!page,
    isWhole: page === 'whole',
    least: name === 'award' ? 0 : LIMITS.least,
    withdrawable: Math.max(0, readAccount(user, account).available - (road.reserve ?? 0)),
    today: since('yyyy-mm-dd'.length).length,
    thisMonth: sum(since('yyyy-mm'.length), ({ amount }) => amount),
  }
}

export type Terms = ReturnType<typeof termsOf>

export function chargesOf(terms: Terms, amount: number) {
  const share = (percent = 0) => Math.round((amount * percent) / 100)
  const fee = terms.fee ?? share(terms.rate)
  const management = share(terms.management)
  const tax = terms.isPayroll && terms.isOld ? share(TAX) : 0
  return { fee, management, tax, total: fee + management + tax }
}

function toPayer(user: Shopper, auditor: number | 'company'): WithdrawPayer {
  const { info, agent } = findPerson(user, auditor === 'company' ? user.tenant.companyId : auditor) ?? {}
  return {
    company: auditor === 'company',
    parentName: auditor === 'company' ? '公司总部' : info?.nickname,
    parentAvatar: info?.avatar,
    parentLevelName: agent?.level_name,
    parentPhone: info?.phone,
  }
}

/** What a fund account's record tells of its withdrawals. */
export function withdrawFieldsOf(user: Shopper, account: AccountKey, giverId?: number): WithdrawSettings {
  const terms = termsOf(user, account, giverId)
  const { withdrawType, auditor, fee, feeName, rate = 0, reserve } = terms
  if (!withdrawType) return { withdrawType }
  const examples = [100, 1000, 10_000].map((yuan) => `${yuan}元\t${chargesOf(terms, yuan * 100).fee / 100}元`)
  return {
    withdrawType,
    amtComparedWithdraw: terms.withdrawable,
    parentInfo: auditor ? toPayer(user, auditor) : null,
    cashoutFeeTypeName: feeName,
    cashoutFeeType: fee ? 0 : 1,
    amtCashoutFee: fee ?? rate,
    cashoutFeeDetail: rate ? ['提现金额\t综合服务费', ...examples].join('\n') : undefined,
    amtCashoutDown: terms.least,
    amtCashoutTop: LIMITS.most,
    dayMaxCashoutTimes: LIMITS.perDay,
    isShowReserve: !!reserve,
    reserveAmount: reserve,
  }
}
