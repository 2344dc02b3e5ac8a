import type { Coupon } from '@/common/api/coupon'
import { categories, isWithin } from '../../model/categories'
import { allGoods, type Goods } from '../../model/goods'
import type { Place } from '../../world'

/** What the company hands out, with how many a user may take; 0: none are left. */
export interface Offer {
  coupon: Coupon
  /** Its tab in the coupon centre; none: it is only handed out. */
  category?: keyof typeof CATEGORIES
  most: number
  /** How long a copy holds; none: a week. */
  days?: number
  /** None: all goods. */
  scope?: Scope
  /** The provinces whose freight it doesn't pay. */
  notTo?: string[]
  /** What a user types to get it. */
  code?: string
  /** None: it runs. */
  phase?: 'coming' | 'over'
  /** At first only the head shop takes part. */
  isLeftToOwners?: boolean
}

/** Goods by their number within the company, categories of the first level by their position. */
interface Scope {
  by: 'goods' | 'category'
  listed: number[]
  /** It is for all but the listed. */
  excludes?: boolean
}

export const CATEGORIES = { 1: '商品券', 2: '运费券', 3: '会员专享' }

export const PRIZE_COUPON = 608

export const money = (value: number, threshold: number): Partial<Coupon> => ({
  prefix: '¥',
  value: String(value),
  threshold: threshold ? `满${threshold}元可用` : '无门槛',
  coupon_limit_type: threshold ? 2 : 1,
  amt_coupon_limit: threshold * 100,
  amt_coupon_discount: value * 100,
})

export const offers: Offer[] = [
  {
    category: 1,
    most: 1,
    coupon: {
      coupon_id: 601,
      coupon_name: '新人见面礼',
      type_name: '满减券',
      detail: '全场商品可用，特价商品除外',
      n_day: '领取后7天内有效',
      remark:
        '1. 每人限领1张。\n2. 每笔订单限用1张，不可与其他满减券同时使用。\n3. 订单取消后，未过期的券会退回账户。',
      ...money(20, 99),
    },
  },
  {
    category: 1,
    most: 3,
    days: 3,
    coupon: {
      coupon_id: 602,
      coupon_name: '周末随心购',
      type_name: '无门槛券',
      limited_msg: '每人可领3张',
      n_day: '领取后3天内有效',
      ...money(5, 0),
    },
  },
  {
    category: 1,
    most: 0,
    coupon: {
      coupon_id: 603,
      coupon_name: '限时秒杀大额券',
      type_name: '满减券',
      n_day: '领取当日有效',
      ...money(100, 399),
    },
  },
  {
    category: 2,
    days: 30,
    notTo: ['新疆维吾尔自治区', '西藏自治区'],
    most: 1,
    coupon: {
      coupon_id: 604,
      coupon_name: '运费抵扣',
      type: 'logistics',
      type_name: '运费券',
      detail: '仅抵扣快递费用',
      n_day: '领取后30天内有效',
      ...money(8, 39),
    },
  },
  {
    category: 3,
    most: 1,
    isLeftToOwners: true,
    coupon: {
      coupon_id: 605,
      coupon_name: '会员日全场折扣',
      member: true,
      type_name: '折扣券',
      value: '8.5',
      suffix: '折',
      threshold: '满200元可用',
      coupon_limit_type: 2,
      amt_coupon_limit: 20_000,
      n_day: '领取后7天内有效',
    },
  },
  {
    category: 1,
    most: 1,
    scope: { by: 'goods', listed: Array.from({ length: 12 }, (_, number) => number) },
    coupon: {
      coupon_id: 606,
      coupon_name: '精选好物券',
      type_name: '满减券',
      detail: '指定商品可用',
      n_day: '领取后7天内有效',
      ...money(15, 30),
    },
  },
  {
    most: 1,
    code: 'VIP888',
    scope: { by: 'category', listed: [0, 1] },
    coupon: {
      coupon_id: 607,
      coupon_name: '口令专享券',
      type_name: '满减券',
      detail: '指定类别可用',
      n_day: '领取后7天内有效',
      ...money(12.5, 50),
    },
  },
  {
    most: Number.POSITIVE_INFINITY,
    coupon: {
      coupon_id: PRIZE_COUPON,
      coupon_name: '幸运抽奖券',
      type_name: '无门槛券',
      n_day: '领取后7天内有效',
      ...money(10, 0),
    },
  },
  {
    most: 1,
    phase: 'coming',
    scope: { by: 'category', listed: [0, 2], excludes: true },
    coupon: {
      coupon_id: 609,
      coupon_name: '周年庆大额券',
      type_name: '满减券',
      detail: '部分类别不可用',
      ...money(50, 299),
    },
  },
  {
    most: 0,
    phase: 'over',
    code: 'SPRING',
    scope: { by: 'goods', listed: [0, 9, 19], excludes: true },
    coupon: {
      coupon_id: 610,
      coupon_name: '开春尝鲜券',
      type_name: '满减券',
      detail: '部分商品不可用',
      ...money(30, 199),
    },
  },
]

export const offerOf = (couponId: number) => offers.find(({ coupon }) => coupon.coupon_id === couponId)

export const listedGoods = (place: Place, { listed }: Scope) =>
  allGoods(place).filter(({ id }) => listed.includes(id - place.tenant.companyId * 10))

export const listedCategories = (place: Place, { listed }: Scope) =>
  categories(place)
    .filter(({ parentId }) => !parentId)
    .filter((_, position) => listed.includes(position))

/** Whether a goods lies in a coupon's scope. */
export function covers(place: Place, couponId: number, goods: Goods): boolean {
  const scope = offerOf(couponId)?.scope
  if (!scope) return true
  const isListed =
    scope.by === 'goods'
      ? listedGoods(place, scope).some(({ id }) => id === goods.id)
      : listedCategories(place, scope).some(({ id }) => isWithin(place, goods.categoryId, id))
  return scope.excludes ? !isListed : isListed
}
