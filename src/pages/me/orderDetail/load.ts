/*
 * Loads an order and derives from it the view that the buttons and rules read. The id, context and
 * code come decoded from the page's query. The order and its extra fields load when the page
 * shows; an order that arrives goes to `followUp`, which sets the deadline of the count-down and
 * calls the course and live loads if its goods need them. The level is fetched apart from these,
 * so its failure doesn't stop the order.
 */
import { computed, ref } from 'vue'
import { secondsToPay } from '@/areas/order/rules'
import type { OrderRecord } from '@/common/api/order'
import { serverNow } from '@/common/clock'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { useCountdown } from '@/components/time/countdown'
import { usePage } from '@/platform/pages'
import { COURSE, hasVirtualType, LIVE_TICKET, type OrderView, secondsToShip, showPolicy } from './view'

/** The order that the address names, with what is looked up after each load of it. */
export function useOrderDetail() {
  const { store, warehouse, CONFIG, METHOD, $ajax } = useApp()
  // The viewer's level hides some buttons. Without it they are all shown.
  const { entry } = usePage({ onLoad: () => void loadLevel().catch(() => {}) })
  const given = (name: string) => METHOD.decode(entry.query[name] ?? '')
  const orderId = given('id')
  const whose = given('whose') || 'me'
  const deadline = ref(0)

  async function loadLevel() {
    await Promise.all([store.getProfile(), store.getHomeConfig()])
    // Has to wait for the two above, as `companyType` is read from the store.
    if (store.companyType === 'dealer') await warehouse.getAgent()
  }

  function request(loading: boolean) {
    const params = { order_id: orderId }
    const options = { noAlert: true, loading }
    if (whose === 'other')
      return $ajax(
        '/api/vip/vip_team/member_order_detail',
        { ...params, member_user_id: given('m_id') },
        options,
      )
    // `store.mine` picks the endpoint, which is why the order load awaits the home configuration
    // before it calls `request`.
    const isInPool = showPolicy({ whose, mine: store.mine })
    return $ajax(isInPool ? '/api/policy/order/detail' : '/api/order/detail', params, options)
  }

  const order = useLoad(
    async ({ wait, isFirst, isForced }) => {
      // Without an id no request is made, and the null keeps `followUp` from running.
      if (!orderId) return null
      await wait(store.getHomeConfig())
      return (await wait(request(isFirst && !isForced))).data
    },
    { on: 'show', done: (record) => record && followUp(record) },
  )
  const fields = useLoad(
    async ({ wait }) => {
      await wait(store.getHomeConfig())
      return (await wait($ajax('/api/page/extends/fields', { pageName: 'order_info' }, { loading: true })))
        .data
    },
    { on: 'show', pull: false },
  )
  const course = useLoad(
    () => $ajax('/api/moment2/content/content_list_by_order', { order_id: orderId }, { noAlert: true }),
    { on: 'call' },
  )
  const live = useLoad(() => $ajax('/api/order/preacquaint', { orderId }, { noAlert: true, loading: true }), {
    on: 'call',
  })

  function followUp(record: OrderRecord) {
    // The time to pay goes first; the time to ship counts only when that is 0. With 125 seconds
    // the deadline lies 125,000 ms after the server's present time; with both at 0 it is that time
    // itself.
    deadline.value = serverNow() + (secondsToPay(record) || secondsToShip(record)) * 1000
    if (hasVirtualType(record, COURSE) && whose !== 'seller') course.reload()
    if (hasVirtualType(record, LIVE_TICKET)) live.reload()
  }

  const view = computed((): OrderView | undefined => {
    if (!order.data) return undefined
    const { mine, companyType } = store
    // The store's level is passed on only once what it rests on is there: the agent for a dealer,
    // the user's info for others. Until then `level` is undefined, which `hideLink` takes as
    // matching no list.
    const isLevelKnown = companyType === 'dealer' ? warehouse.agent : store.userInfo
    const level = isLevelKnown ? store.level : undefined
    const { isWxwork, isDvBo } = CONFIG
    return { order: order.data, orderId, whose, mine, companyType, level, isWxwork, isDvBo }
  })

  const { left: secondsLeft } = useCountdown({ until: deadline })
  return { order, view, fields, course, live, secondsLeft, scannedCode: given('code') }
}
