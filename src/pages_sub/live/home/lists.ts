/*
 * Holds the state of the live list page: the tab, the search text, the order and what stands above
 * the list. `getData` is the entry for both tabs. It hands the pager an address and a mapper to
 * `LiveItem`, and on the home tab it first reloads the permission and the home data.
 */
import { computed, type Ref, ref } from 'vue'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import { noneIfRefused } from '@/common/ajax/refused'
import type { Id } from '@/common/api'
import type { PlaybackOrder } from '@/common/api/live/home'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { useLoad } from '@/components/page/load'
import { itemAddress, type LiveItem, playbackItem, previewItem, roomItem, subscriptionItems } from './items'

export const HOME_TAB = 0

/** What the two tabs of the live list show. */
export function useLists(companyId: Ref<Id>, pager: Readonly<Ref<PagerHandle<LiveItem> | null>>) {
  const services = useApp()
  const { $ajax } = services

  const current = ref(HOME_TAB)
  const currentSwiper = ref(0)
  const queryName = ref('')
  const orderByCurrent = ref<PlaybackOrder>('hots')
  const companyName = ref('')
  /** The playbacks, or the subscriptions. */
  const list = ref<LiveItem[]>()

  const permission = useLoad(
    ({ wait }) =>
      wait($ajax('/api/live/has_permission', {}, QUIET_PUBLIC)).then(() => true, noneIfRefused(services)),
    { on: 'call' },
  )

  const home = useLoad(
    async ({ wait, isFirst }) => {
      const asked = $ajax(
        '/api/live/home/page',
        { title: queryName.value },
        { canNoToken: true, loading: isFirst },
      )
      // A failure becomes `undefined` here, so the load still resolves, with `isMissing` set.
      // `retryHome` relies on that to know whether to ask again.
      const data = (await wait(asked).catch(() => undefined))?.data
      // A failed reload keeps the name from before; the fallback serves an answer without a name,
      // or a first load that failed.
      if (data || !companyName.value) companyName.value = data?.companyName || '直播'
      if (data?.companyId) companyId.value = data.companyId
      const preacquaint = (data?.preacquaint ?? []).map((preview) =>
        previewItem({ ...preview, roomTitle: preview.roomTitle?.replace(/[\r\n]/g, '') }),
      )
      // The swiper may stand past the end of a shorter answer: at index 2, two previews send it
      // back to 0, three leave it.
      if (preacquaint.length <= currentSwiper.value) currentSwiper.value = 0
      return { preacquaint, live: (data?.live ?? []).map(roomItem), isMissing: !data }
    },
    { on: 'call' },
  )

  function getHome() {
    permission.reload()
    home.reload()
  }

  /** Without a page: those seen so far. */
  function getData(n?: number) {
    const title = queryName.value
    if (current.value !== HOME_TAB) {
      pager.value?.init({
        url: '/api/live/subscribe/list',
        n,
        parm: { title },
        own: { key: itemAddress },
        fn: subscriptionItems,
        ...QUIET_PUBLIC,
      })
      return
    }
    getHome()
    pager.value?.init({
      url: '/api/live/playback/listByApp',
      n,
      parm: { title, orderBy: orderByCurrent.value },
      own: { key: itemAddress },
      // The playback rows come untagged, and `itemAddress`, the pager's key, needs `_status`.
      fn: (rows) => rows.map(playbackItem),
      ...QUIET_PUBLIC,
    })
  }

  return {
    current,
    currentSwiper,
    queryName,
    orderByCurrent,
    companyName,
    list,
    getData,
    /** The pager's retry is the only one on the page. */
    retryHome: () => home.data?.isMissing && getHome(),
    isStreamer: computed(() => !!permission.data),
    previews: computed(() => home.data?.preacquaint ?? []),
    rooms: computed(() => home.data?.live ?? []),
    /** What stands above the list has come. */
    isPlaced: computed(() => current.value !== HOME_TAB || home.hasLoaded),
  }
}
