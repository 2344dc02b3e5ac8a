/*
 * Turns a role and the viewer's settings into the endpoint, tabs and filters of an order list.
 * `configOf` has `listsOf` build the table, picks the role's entry and adapts it either to selling
 * pools or to the open top bar. `filterOf` then merges one tab, the filter fixed by the address
 * and the search text into what a request sends. No state is kept between calls, so a changed
 * setting needs a new `configOf`.
 */
import type { Id } from '@/common/api'
import type { OrderFilter, OrderListPath } from '@/common/api/order/list'

export interface OrderTab {
  name: string
  val: string
  /** Sent in place of `order_type`. */
  obj?: OrderFilter
}

/**
 * When picked, its `tab` and `showPayState` replace those of the list.
 */
interface TopBar {
  name: string
  tab: OrderTab[]
  showPayState?: boolean
}

export interface OrderListConfig {
  url: OrderListPath
  /** Its path for a dealer who has selling pools. */
  poolUrl?: OrderListPath
  title?: string
  tab: OrderTab[]
  /** Filters that the address can add to every request. */
  fixObj?: Record<string, OrderFilter>
  /** The search text travels as `queryStr`. */
  isQueryTuo?: boolean
  currentTopBar?: TopBar[]
  showPayState?: boolean
}

/** What the lists depend on. */
export interface Setting {
  hasSelfTake?: boolean
  isDealer?: boolean
  /** Of a dealer who has pools: the one picked, or -1 for all. */
  poolId?: Id
  /** The top bar that is open. */
  topBar?: number
}

const NAMES = {
  all: '全部',
  to_pay: '待付款',
  to_confirm: '待确认',
  to_deliver: '待发货',
  to_self_take: '待自提',
  delivering: '待收货',
  delivered: '待收货',
  received: '已完成',
}

/**
 * Falsy values drop out, so a condition can stand inline as `isDealer && 'to_confirm'`. These tabs
 * get no `obj`, and `filterOf` falls back to `order_type`.
 */
const stages = (...values: (keyof typeof NAMES | false | undefined)[]): OrderTab[] =>
  values.flatMap((val) => (val ? { name: NAMES[val], val } : []))

/** Tabs from their names by their values. */
const tabs = (
  names: Record<string, string>,
  filterOf?: (val: string, at: number) => OrderFilter,
): OrderTab[] => Object.entries(names).map(([val, name], at) => ({ name, val, obj: filterOf?.(val, at) }))

/**
 * Copies each tab instead of changing it, because `sold` and `alongChannel` are each used in more
 * than one place.
 */
const sending = (list: OrderTab[], filterOf: (val: string) => OrderFilter) =>
  list.map((tab) => ({ ...tab, obj: filterOf(tab.val) }))

/**
 * The state goes by position, not by the tab's value: the first tab sends none, the second 0, the
 * third 1 and the fourth -1. Reordering the names would therefore change what they filter.
 */
const inMarket = (market_type: 'group' | 'crowd') => (_: string, at: number) => ({
  market_type,
  order_type: 'all',
  ...(at > 0 && { market_state: [0, 1, -1][at - 1] }),
})

/**
 * The keys are sent as `pay_state`, `all` included, and their order is the order of the tabs.
 */
const TILL_BAR: TopBar = {
  name: 'POS订单',
  tab: tabs(
    { all: '全部', to_gathering: '待收款', already_gathering: '已收款', refunded: '退款成功' },
    (pay_state) => ({ type: 'shop_pos', pay_state }),
  ),
  showPayState: true,
}

function listsOf({ hasSelfTake, isDealer }: Setting): Record<string, OrderListConfig> {
  // Either a tab's value or something falsy, which `stages` leaves out.
  const selfTake = hasSelfTake && 'to_self_take'
  const sold = stages('to_deliver', selfTake, 'delivered', 'to_pay', 'all')
  const alongChannel = stages('all', 'to_confirm', 'to_deliver', 'delivering', 'received')
  return {
    me: {
      url: '/api/order/list',
      poolUrl: '/api/policy/order/list',
      tab: stages(
        'all',
        'to_pay',
        isDealer && 'to_confirm',
        'to_deliver',
        selfTake,
        'delivering',
        'received',
      ),
      fixObj: { pos: { type: 'shop_pos' } },
    },
    group: {
      url: '/api/order/list',
      title: '拼团订单',
      tab: tabs(
        { all: '全部', grouping: '拼团中', groupsucc: '拼团成功', grouperror: '拼团失败' },
        inMarket('group'),
      ),
    },
    overgroup: {
      url: '/api/over/order/group/list',
      title: '我的拼团',
      tab: tabs({ all: '全部', grouping: '拼团中', groupsucc: '拼中了', grouperror: '没拼中' }, (_, at) => ({
        groupState: ['all', 'joining', 'success', 'failue'][at],
      })),
      isQueryTuo: true,
    },
    resale: {
      url: '/api/order/resale/list',
      title: '我的转售',
      tab: tabs({ all: '全部', to_resale: '待转售', resaling: '转售中', success: '已转售' }, (val) => ({
        resaleState: val === 'all' ? '' : val,
      })),
      isQueryTuo: true,
    },
    crowd: {
      url: '/api/order/list',
      title: '众筹订单',
      tab: tabs(
        { all: '全部', crowding: '众筹中', crowdsucc: '众筹成功', crowderror: '众筹失败' },
        inMarket('crowd'),
      ),
    },
    other: {
      url: '/api/vip/team/orders',
      title: '团队订单',
      tab: stages('all', 'to_deliver', 'delivering', 'received'),
    },
    seller: {
      url: '/api/agent/order/list',
      tab: isDealer ? sending(sold, (order_type) => ({ order_type, app_type: 'agent' })) : sold,
      fixObj: { team: { query_team: true } },
      currentTopBar: [{ name: '线上订单', tab: sold }, TILL_BAR],
    },
    next: {
      url: '/api/reserve/list',
      poolUrl: '/api/policy/order/reserve/list',
      title: '成员订单',
      tab: alongChannel,
    },
    transfer: {
      url: '/api/order/transfer/list',
      poolUrl: '/api/policy/order/transfer/list',
      title: '我的转单',
      tab: alongChannel,
    },
    delivery: {
      url: '/api/order/deliver/list',
      tab: tabs({ to_deliver: '待配送', delivering: '配送中', received: '已完成', all: '全部' }),
    },
  }
}

/** None for a role that doesn't exist. */
export function configOf(whose: string, setting: Setting): OrderListConfig | undefined {
  const lists = listsOf(setting)
  // A plain lookup would also find what each object inherits, so a role such as `constructor`
  // would yield a function instead of nothing.
  const list = Object.hasOwn(lists, whose) ? lists[whose] : undefined
  if (!list) return undefined
  // Index -1 matches no bar, so the list keeps its own tabs.
  const { poolId, topBar = -1 } = setting
  // Without a `poolUrl` the pool is ignored. With one, the tab's value travels as `orderType`, and
  // `policyId` is added only for a picked pool: 12 is sent, -1 is not.
  if (list.poolUrl && poolId !== undefined) {
    const tab = sending(list.tab, (orderType) => ({
      orderType,
      ...(Number(poolId) > 0 && { policyId: poolId }),
    }))
    return { ...list, url: list.poolUrl, tab, isQueryTuo: true }
  }
  // An open bar brings its own tabs, so a dealer on the first bar sends no `app_type`. With no bar
  // open, `currentTopBar` is taken out of the result.
  const bar = list.currentTopBar?.[topBar]
  return bar
    ? { ...list, tab: bar.tab, showPayState: bar.showPayState }
    : { ...list, currentTopBar: undefined }
}

/**
 * Later spreads win, so a fixed filter overrides the tab's. For the role `seller` without bars or
 * dealer, the second tab with `team` gives `order_type: 'delivered'` and `query_team: true`. An
 * empty search or an unknown `fixed` adds nothing.
 */
export const filterOf = (
  config: OrderListConfig,
  tab: OrderTab,
  fixed: string,
  search: string,
): OrderFilter => ({
  ...(tab.obj ?? { order_type: tab.val }),
  ...config.fixObj?.[fixed],
  ...(search && (config.isQueryTuo ? { queryStr: search } : { query_str: search })),
})
