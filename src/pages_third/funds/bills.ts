/*
 * Gives the funds pages their fixed choices and the wording of a bill: accounts, periods, filters,
 * payers and states. The filter lists are built to be read by `labelOf`, and the periods are
 * defined once and offered again as a filter. `openedBill` carries a tapped row from the list to
 * the detail page.
 */
import { shallowRef } from 'vue'
import type { ShopAccountKind, ShopBill } from '@/common/api/funds'
import { pageAddress } from '@/common/method'
import { rememberForUser } from '@/common/store/memory'
import type { PeriodTab } from '@/components/picker/periods'

export const ACCOUNTS: { kind: ShopAccountKind; title: string; tip?: string }[] = [
  { kind: 'shop', title: '店铺账户' },
  {
    kind: 'zj',
    title: '中金账户',
    tip: '店铺通过中金支付独立收款的订单在结算后将直接打款至对应使用中的中金支付账户余额中，可申请提现到银行卡。',
  },
  { kind: 'wx', title: '微信账户', tip: '店铺通过微信支付独立收款的订单，结算后计入对应的微信账户。' },
]

/**
 * An unknown or missing type falls back to the shop's own account.
 */
export const accountKind = (type?: string) => ACCOUNTS.find(({ kind }) => kind === type)?.kind ?? 'shop'

export const fundsAccountPage = (type: ShopAccountKind) =>
  pageAddress('/pages_third/funds/funds_account', { type })

/**
 * A numeric key counts the days back from today to the first day: -6 gives seven days with today.
 */
export const PERIODS: PeriodTab[] = [
  { title: '今天', key: 0 },
  { title: '昨天', key: -1, isYesterday: true },
  { title: '最近7天', key: -6 },
  { title: '最近30天', key: -29 },
  { title: '自定义', key: 'custom' },
]
/**
 * A place in `PERIODS`, not a key: 2 is the last seven days.
 */
export const FIRST_PERIOD = 2

/**
 * A period's value is its place in `PERIODS`, while the other filters have the values of the
 * bills' own fields.
 */
export const FILTERS = {
  settleState: {
    title: '账单类型',
    list: [
      { name: '待入账', value: 0 },
      { name: '已入账', value: 1 },
    ],
  },
  recordType: {
    title: '订单类型',
    list: [
      { name: '全部', value: '' },
      { name: '快递订单', value: 'express' },
      { name: '门店自提', value: 'self_take' },
      { name: '同城配送', value: 'store' },
      { name: '会员储值', value: 'store_card' },
      { name: '虚拟服务', value: 'virtual' },
    ],
  },
  period: { title: '时间范围', list: PERIODS.map(({ title }, value) => ({ name: title, value })) },
} satisfies Record<string, Filter>

export interface Filter {
  title: string
  list: { name: string; value: string | number }[]
}

/**
 * The empty choice shows the filter's title instead of its name "全部". Values are compared
 * strictly, so the number 0 finds "待入账" and the text "0" would fall back to the title.
 */
export const labelOf = ({ title, list }: Filter, chosen: string | number) =>
  (chosen !== '' && list.find(({ value }) => value === chosen)?.name) || title

/**
 * `payerOf` puts the merchant behind these names, as in "微信：畅享卡"; a source that isn't listed reads
 * "来源".
 */
export const SOURCES = new Map([
  ['shop', '店铺'],
  ['wx', '微信'],
  ['zj', '中金'],
  ['ali', '支付宝'],
])

/** Who has brought the money. */
export const payerOf = ({ source = '', merchantName }: Partial<ShopBill>) =>
  [SOURCES.get(source) ?? '来源', merchantName].filter(Boolean).join('：')

/** The server knows orders, and no single bill: the detail page is handed the tapped row. */
export const openedBill = rememberForUser(() => shallowRef<ShopBill>())

/**
 * Stored-value bills count their states differently from orders: 3 is paid here, but waiting for
 * receipt in `ORDER_STATES`.
 */
const CARD_STATES: Record<number, string> = {
  1: '待支付',
  2: '支付中',
  3: '已支付',
  4: '待退款',
  5: '退款中',
  6: '已退款',
}
const ORDER_STATES: Record<number, string> = { 2: '待发货', 3: '待收货', 4: '已完成' }

/**
 * A missing state counts as 0, which neither table has, so it reads "其他".
 */
export const billState = ({ recordType, orderState = 0 }: Partial<ShopBill>) =>
  (recordType === 'store_card' ? CARD_STATES : ORDER_STATES)[orderState] ?? '其他'
