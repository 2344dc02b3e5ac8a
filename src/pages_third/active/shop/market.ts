/*
 * Describes a market activity to a shop: its kind, its time, its buttons and its terms. marketKind
 * finds the kind from a type name; marketTerms then uses that kind to choose between the terms of
 * a group purchase and those of a threshold offer. The buttons depend only on the activity itself,
 * and the footer one builds on footerButton, which coupons use as well.
 */
import type { Ajax } from '@/common/ajax/types'
import type { ShopMarketActivity, ShopMarketType } from '@/common/api/shop/activities'
import { serverDate } from '@/common/clock'
import { timeFilter } from '@/common/filters'
import { partsOf } from '@/common/method/instant'
import { hasOwn, isGiven, isOff } from '@/common/method/record'
import { type Enter, footerButton, type JoinButton, type Term } from './joining'

export interface MarketKind {
  marketType: ShopMarketType
  title: string
  /** Begins the heading of its goods, and ends its loop text. */
  word: string
  marketData: { label: string; key: keyof ShopMarketActivity }[]
}

const USAGE: MarketKind['marketData'] = [
  { label: '支付订单', key: 'orderNums' },
  { label: '参与人数', key: 'userNums' },
]

/**
 * The keys are the names that marketKind accepts. They need not equal marketType: present_gap
 * leads to presentGap, the value that thresholdTerms compares with.
 */
const KINDS: Record<string, MarketKind> = {
  seckill: {
    marketType: 'seckill',
    title: '限时秒杀',
    word: '秒杀',
    marketData: [{ label: '下单数量', key: 'orderNums' }],
  },
  group: {
    marketType: 'group',
    title: '拼团活动',
    word: '拼团',
    marketData: [
      { label: '支付订单', key: 'paidNum' },
      { label: '成团订单', key: 'ordersNum' },
      { label: '成团人数', key: 'personNum' },
      { label: '购买数量', key: 'buyNum' },
    ],
  },
  rebate: { marketType: 'rebate', title: '满减活动', word: '满减', marketData: USAGE },
  discount: { marketType: 'discount', title: '满折活动', word: '满折', marketData: USAGE },
  present: { marketType: 'present', title: '满赠活动', word: '满赠', marketData: USAGE },
  present_gap: { marketType: 'presentGap', title: '加价购活动', word: '加价购', marketData: USAGE },
}

/**
 * The own-key check keeps an inherited name such as toString from passing as a kind. An unknown or
 * missing name gives undefined.
 */
export const marketKind = (mt = '') => (hasOwn(KINDS, mt) ? KINDS[mt] : undefined)

export const enterMarket =
  ($ajax: Ajax): Enter<ShopMarketActivity> =>
  ({ marketId }, shopId, joins) =>
    $ajax('/api/shop/market/enterin', { marketId, shopId, state: joins ? 1 : 0 }, { loading: true })

/**
 * Coupons end with state 3, so the two constants can't be shared.
 */
const ENDED = 2
/**
 * Five characters: the four digits of the year and the dot after them.
 */
const YEAR = 'YYYY.'.length

/** A year is told once, and this year not at all. */
export function timeRange({ beginTime, endTime }: Pick<ShopMarketActivity, 'beginTime' | 'endTime'>): string {
  const [begin = '', end = ''] = [beginTime, endTime].map((time) => timeFilter(time, 'YYYY.MM.dd HH:mm'))
  // Without the test for an empty begin, any end would count as the same year, because every
  // string starts with an empty one, and would lose its year. An empty end fails the comparison,
  // so 2020.12.31 10:00 keeps its year and ends with a dash.
  if (!begin || !end.startsWith(begin.slice(0, YEAR))) return `${begin}-${end}`
  // The current year comes from the server's clock, not the device's. In 2020 both years are cut;
  // later, 2020.03.01 10:00-03.05 10:00 keeps the first.
  const isThisYear = begin.startsWith(String(partsOf(serverDate()).year))
  return `${isThisYear ? begin.slice(YEAR) : begin}-${end.slice(YEAR)}`
}

export function marketRowButton(activity: ShopMarketActivity): JoinButton | undefined {
  if (activity.state === ENDED) return { text: '已结束', disabled: true }
  if (activity.joinState) return { text: '已参与', disabled: true }
  // A row relies on unShelveGoods alone; only the footer button also looks through the goods.
  return activity.shopSelectable ? { text: '参与活动', disabled: !!activity.unShelveGoods } : undefined
}

/**
 * The goods may be a list, a single record or missing; flat() makes a list of each, empty for the
 * last.
 */
export const goodsOf = ({ goods }: ShopMarketActivity) => [goods ?? []].flat()

export function marketFooterButton(activity: ShopMarketActivity): JoinButton | undefined {
  if (!activity.shopSelectable) return undefined
  const button = footerButton(activity, activity.state === ENDED)
  // Either sign is enough: the warning, or one goods whose shelvesState isn't 1, which includes a
  // missing state. The button then keeps its text and is only disabled.
  const lacksGoods =
    activity.unShelveGoods || goodsOf(activity).some(({ shelvesState }) => shelvesState !== 1)
  return lacksGoods ? { ...button, disabled: true } : button
}

const TEAM_SETTINGS = ['只可开团邀请他人参团', '可查看进行中的拼团并直接参团']
const MEASURES = { amtDiscount: '按金额', numDiscount: '按件数' }

/**
 * showOtherTeam is used as an index into TEAM_SETTINGS, so it is first checked for being given:
 * Number(null) is 0 and would pick the first setting.
 */
const groupTerms = ({ type, num, duration, limitNum, showOtherTeam }: ShopMarketActivity): Term[] => [
  ['活动类型', type],
  ['参团人数', num && `${num}人`],
  ['参团时效', duration],
  ['限购数量', limitNum],
  ['参团设置', isGiven(showOtherTeam) ? TEAM_SETTINGS[Number(showOtherTeam)] : undefined],
]

function thresholdTerms({ marketType, word }: MarketKind, activity: ShopMarketActivity): Term[] {
  const { minusType, isLoop, offRate, isOneProduce, swapGoods, roleType, threshold } = activity
  const measure: Term = ['门槛类型', minusType && MEASURES[minusType]]
  // An add-on purchase has its own terms and returns before participants and times are worked out.
  if (marketType === 'presentGap')
    return [
      measure,
      ['优惠内容', offRate],
      ['换购方式', isOff(isOneProduce) ? '可选多种商品' : '任选一种商品'],
      ['换购商品', swapGoods],
    ]
  const who: Term[] = marketType === 'rebate' ? [] : [['参与人', roleType || '所有身份']]
  // Without a threshold the value stays undefined, so no limit is claimed.
  const times =
    threshold?.limitedType === 'unlimited'
      ? '不限次数'
      : threshold && `限制每人最多参与${threshold.limitedNum ?? ''}次`
  // The offer is a list of lines, led by a heading such as 循环满减 or 阶梯满减, with the rates after it.
  return [
    measure,
    ['优惠内容', [`${isLoop ? '循环' : '阶梯'}${word}`, ...(offRate ?? [])]],
    ...who,
    ['参与次数', times],
  ]
}

export const marketTerms = (kind: MarketKind, activity: ShopMarketActivity): Term[] => [
  ['活动名称', activity.name],
  ['活动时间', timeRange(activity)],
  ...(kind.marketType === 'group' ? groupTerms(activity) : thresholdTerms(kind, activity)),
]
