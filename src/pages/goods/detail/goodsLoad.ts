import { computed, ref, shallowRef } from 'vue'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { sellingShopId } from '@/areas/goods/sellingShop'
import type { Id } from '@/common/api'
import type { GoodsQuery } from '@/common/api/goods'
import { serverNow } from '@/common/clock'
import { useApp } from '@/common/services'
import { type LoadTurn, useLoad } from '@/components/page/load'
import { useCountdown } from '@/components/time/countdown'
import { useRepeat, useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { useHostPage, useInSight, usePage } from '@/platform/pages'
import { readLink } from './link'
import { getSchedule, type Schedule } from './schedule'
import { useTeams } from './teams'

/** One answer of the server. Sections that load something of their own do so for each. */
export interface LoadedGoods {
  goods: GoodsDetail
  schedule: Schedule
  /** The user pulled down for it. */
  isForced: boolean
}

/**
 * How long what stands below the teams and the coupons waits for them: if they came later, they would push it down. On a
 * slow line they take as long as the goods has taken.
 */
const graceFor = (goodsTookMs: number) => Math.min(Math.max(600, goodsTookMs * 2), 3000)
const RETRY_MS = 3000

/** Keeps the page's goods current: on each show, on a pull-down and at each of its deadlines. */
export function useGoodsLoad() {
  const services = useApp()
  const { store, warehouse, workplace, $ajax, $report, sendRecord } = services
  const asked = readLink(useHostPage().query)
  /** An agent's customers buy in the shop that they are in, unless a live room has sent them. */
  const link = computed(() =>
    store.companyType === 'agent' && !asked.room ? { ...asked, shop_id: '' } : asked,
  )
  const comeTime = serverNow()
  let isArriving = false

  const { entry } = usePage({
    onShow() {
      isArriving = true
    },
    onPullDownRefresh() {
      if (asked.goods_id || asked.review_key) return void load.retry()
      platform.feedback.toast('网络错误')
      entry.state.refreshing = false
    },
    onUnload() {
      const shop_id = sellingShopId<Id>(load.data?.goods ?? link.value, store, link.value.room)
      sendRecord({ goods_id: asked.goods_id, shop_id, type: 'goods', times: serverNow() - comeTime })
      if (store.groupVal) store.groupVal._firstData = false
    },
  })

  /** An agent's prices depend on the shop. The link's counts where none is shown yet. */
  async function enterShop() {
    await store.getHomeConfig()
    const isAtAgents = store.companyType === 'agent'
    if (isAtAgents) await store.getShop({ shop_id: asked.shop_id || undefined })
    await workplace.leave({ isBuying: isAtAgents })
  }

  /** Without its shop, the goods would be another one's. */
  const isLost = () => store.companyType === 'agent' && !store.shop && !asked.room

  /** A dealer's depend on the level, which may have risen since the page was opened, and the pool. */
  async function meetUser({ isFirst, isForced }: Pick<LoadTurn, 'isFirst' | 'isForced'>) {
    await Promise.all([store.getHomeConfig(), store.getProfile(isForced)])
    store.getAddress().catch(() => {})
    if (store.companyType === 'dealer')
      await Promise.allSettled([warehouse.getAgent(isForced || !isFirst), warehouse.getPolicy()])
  }

  function getQuery(): GoodsQuery {
    const { goods_id, shop_id, crowd_id, group_id, market_id, gb_id, action, review_key } = link.value
    const source = asked.manage_state === -1 ? 'company' : 'goods_manage'
    return {
      goods_id,
      shop_id,
      crowd_id,
      group_id,
      market_id,
      gb_id,
      action,
      review_key,
      read: action === 'select' ? source : null,
    }
  }

  async function arrive(goods: GoodsDetail) {
    isArriving = false
    const { goods_id, goods_name } = goods
    platform.pages.setWindow({ browserTitle: goods_name }, entry)
    await store.getShop({ shop_id: asked.shop_id || undefined }).catch(() => {})
    store.getCartList()
    $report('browse', {
      ct: 'goods',
      dt: 'detail',
      et: 'photo',
      action: 'watch',
      i_val: 0,
      goods_id,
      goods_name,
    })
  }

  let newest: GoodsDetail
  const coupons = useLoad(
    () =>
      $ajax(
        '/api/coupon/goods/list',
        { goodsId: newest.goods_id, catId: newest.cat_id },
        { canNoToken: true, noAlert: true },
      ),
    { on: 'call' },
  )
  const teams = useTeams(() => newest)
  /** The page has all its parts, not only its head. */
  const isWhole = shallowRef(!!asked.review_key)
  const complete = () => {
    isWhole.value = true
  }
  const grace = useTimer()

  function loadOffers(goods: GoodsDetail, tookMs: number) {
    newest = goods
    Promise.all([coupons.reload(), teams.reload()]).then(complete)
    if (!isWhole.value) grace.start(complete, graceFor(tookMs))
  }

  const load = useLoad(
    async ({ wait, isFirst, isForced }): Promise<LoadedGoods> => {
      await wait(Promise.allSettled([enterShop(), meetUser({ isFirst, isForced })]))
      if (isLost()) return Promise.reject()
      const askedAt = performance.now()
      const goods = await wait(getGoodsDetail(getQuery(), services, load.data?.goods).promise())
      const schedule = getSchedule(goods, serverNow())
      if (!asked.review_key) loadOffers(goods, performance.now() - askedAt)
      // Their requests leave before the work of drawing begins.
      if (isFirst) await wait(new Promise((resolve) => setTimeout(resolve)))
      return { goods, schedule, isForced }
    },
    { on: 'show', pull: false, done: ({ goods }) => void (isArriving && arrive(goods)) },
  )

  /** Somebody waits for what a deadline brings: it is asked for until it comes. */
  const hasMissedDeadline = ref(false)
  async function reloadOnTime() {
    await load.reload()
    hasMissedDeadline.value = !!load.failure
  }
  useRepeat(reloadOnTime, RETRY_MS, () => hasMissedDeadline.value)

  const inSight = useInSight()
  function reloadAt(deadline: (schedule: Schedule) => number | undefined) {
    const until = () => (inSight.value && load.data ? deadline(load.data.schedule) : undefined)
    useCountdown({ until, onEnd: reloadOnTime })
  }
  reloadAt(({ countdown }) => countdown?.until)
  reloadAt(({ regularSale }) => regularSale.until)
  reloadAt(({ next }) => next)

  /** A preview whose key has lapsed is shown no longer. */
  const loaded = computed(() => (asked.review_key && load.failure ? undefined : load.data))
  return { link, load, loaded, coupons, teams, isWhole }
}
