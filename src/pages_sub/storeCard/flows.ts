/*
 * Maps two kinds of flow records to one row shape, and the choices of the filter to the parameters
 * of a flow request. `toStoreLine` and `toCardLine` build rows, sharing the titles and the rule
 * for income. `FILTER_TABS` gives the options, its keys type `FlowChoice`, and `toFilter` turns
 * such a choice into times and words, for which the period values offered must match the keys of
 * `PERIODS`.
 */
import type { CardFlowRecord, StoreFlowFilter, StoreFlowRecord } from '@/common/api/storeCard/flows'
import { serverDate } from '@/common/clock'
import { lastDays, midnight } from '@/common/method/instant'
import { withValues } from '@/common/method/record'
import { getFoDateTime } from '@/common/method/time'

/** A row of any list of flows. Amounts are in fen. */
export interface FlowLine {
  title: string
  isIncome: boolean
  amount?: number
  bonus?: number
  /** Those without a value aren't shown. */
  facts: [label: string, value?: string | false][]
  pic?: string
}

const OPERATIONS: Record<string, string> = { recharge: '充值', pay: '支付', refund: '退款' }
const SOURCES: Record<string, string> = { common: '-客户储值', redeem: '-口令储值', proxy: '-店员储值' }

/**
 * Anything else, a missing type included, counts as outgoing.
 */
const isIncome = (type?: string) => type === 'recharge' || type === 'refund'
/**
 * Unknown codes add nothing: `recharge` by `redeem` gives 储值卡充值-口令储值, `other` by `other` just 储值卡.
 */
const titleOf = (type = '', source = '') => `储值卡${OPERATIONS[type] ?? ''}${SOURCES[source] ?? ''}`

export function toStoreLine(flow: StoreFlowRecord): FlowLine {
  const isByStaff = flow.rechargeType === 'proxy'
  return {
    title: titleOf(flow.operateType, flow.rechargeType),
    isIncome: isIncome(flow.operateType),
    amount: flow.rechargeAccountChange,
    bonus: flow.returnAccountChange,
    facts: [
      ['操作人', isByStaff && flow.operatorName],
      ['持卡人', isByStaff && flow.userName],
      ['操作时间', flow.tradeTime],
      ['备注', flow.remark],
    ],
    pic: flow.pic,
  }
}

/** All rows of an activity are recharges: what tells them apart is whose they are. */
export const toActivityLine = (flow: StoreFlowRecord): FlowLine => ({
  ...toStoreLine(flow),
  ...(flow.userName && { title: flow.userName }),
})

/**
 * No source is passed for the title, so a recharge reads 储值卡充值 whoever made it.
 */
export function toCardLine(flow: CardFlowRecord, isSeller: boolean): FlowLine {
  return {
    title: isSeller && flow.type === 'pay' ? '客户消费' : titleOf(flow.type),
    isIncome: isIncome(flow.type),
    amount: flow.amount,
    bonus: flow.type === 'recharge' ? flow.giveAmount : 0,
    facts: [
      ['操作人', flow.operatorName],
      ['储值时间', flow.tradeTime],
      ['备注', flow.remark],
    ],
    pic: flow.pic,
  }
}

/**
 * The empty value comes first and stands for no restriction.
 */
const choices = (names: Record<string, string>) =>
  Object.entries({ '': '全部', ...names }).map(([value, name]) => ({ value, name }))

export const FILTER_TABS = [
  { key: 'operateType', title: '流水类型', list: choices({ recharge: '入账', pay: '出账' }) },
  { key: 'rechargeType', title: '储值类型', list: choices({ proxy: '店员储值', common: '客户储值' }) },
  {
    key: 'period',
    title: '时间选择',
    list: choices({ today: '今天', yesterday: '昨天', week: '近7天', month: '近30天' }),
  },
] as const

export type FilterTab = (typeof FILTER_TABS)[number]
export type FlowChoice = Record<FilterTab['key'] | 'username', string>

/**
 * Days end at the next midnight: `today` on 1 May runs to 2 May 00:00.
 */
const PERIODS: Record<string, (now: Date) => [begin: Date, end: Date]> = {
  today: (now) => [midnight(now), midnight(now, 1)],
  yesterday: (now) => [midnight(now, -1), midnight(now)],
  week: (now) => lastDays(now, 7),
  month: (now) => lastDays(now, 30),
}

export function toFilter({ period, ...words }: FlowChoice, now = serverDate()): StoreFlowFilter {
  // An empty or unknown period leaves both times undefined, and `withValues` drops them with the
  // empty words.
  const [rechargeBeginTime, rechargeEndTime] = PERIODS[period]?.(now).map(getFoDateTime) ?? []
  const all = { ...words, rechargeBeginTime, rechargeEndTime }
  return withValues(all)
}
