import { shallowRef } from 'vue'
import { POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { LocationRecord } from '@/common/api/address'
import type { SearchBlockEntry } from '@/common/api/home/decoration'
import type { Deferred } from '@/common/deferred'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { shownShopId } from '@/common/store/shop'
import { platform } from '@/platform'
import { type Ask, useRedirect } from './visitor'

type Position = Pick<LocationRecord, 'latitude' | 'longitude'>

interface Host {
  isPage: boolean
  ask: Ask
  getLocation(): Pick<Deferred<Position>, 'done'> | undefined
}

const SHOP_CHOOSER = '/pages/shop/index'
const RESTING = '店铺已休息'
const SWITCH = { title: RESTING, content: '店铺已休息，请切换到其他店吧', confirmText: '去切换' }

/** Business hours are checked once a run for all panes, and once for all pages. */
const checked = { pane: new WeakSet<object>(), page: new WeakSet<object>() }

/** The shop whose page it is. Where a tenant has several, the server says which one serves the user. */
export function useShop({ isPage, ask, getLocation }: Host) {
  const { store, token, $ajax, goPage } = useApp()
  const redirect = useRedirect()
  /** Where the device is. */
  const loc = shallowRef<LocationRecord>()
  const hasSeveral = () => !!store.mine.agent?.mutipleShop

  async function whereabouts() {
    const profile = await store.getProfile().catch(() => {})
    const position = !!token.token && !profile?.info.phone && (await platform.maps.position().catch(() => {}))
    return position ? { latitude: position.latitude, longitude: position.longitude } : {}
  }

  /** Rejects when no shop serves the user, who has to choose one then. */
  async function getCurrentShop(shopId?: Id): Promise<Id | undefined> {
    const body = shopId ? { shopId } : await whereabouts()
    const answer = await $ajax('/api/user/in_shop', body, POST_JSON)
      .promise()
      .catch(() => {})
    if (!answer || answer.data?.shopId) return answer?.data?.shopId ?? undefined
    store.setVal({ key: 'hasDing', val: true })
    redirect(SHOP_CHOOSER)
    return Promise.reject({ msg: '请先选择门店' })
  }

  /** `follows` the link, as is done once: from then on the user stays in the shop that is shown. */
  async function getShop(linked: Id | undefined, { anew, follows }: { anew: boolean; follows: boolean }) {
    const held = store.shop?.shop_id
    const wanted = (follows && linked) || (store.queryVal?.shopId && shownShopId(store)) || linked
    // Asked for no shop, the server would answer with its default one.
    const shop_id = (hasSeveral() && (await getCurrentShop(wanted))) || wanted || held
    const isOther = !!held && !isSameId(held, shop_id)
    await store.getShop({ shop_id, flag: anew || isOther, isPicked: !wanted }).catch(() => {})
    store.getCartList(true)
  }

  function handleAddr() {
    // Without a position, the block shows the address.
    store.getAddress().catch(() => {})
    if (!store.hasDing) loc.value = undefined
    else
      getLocation()?.done(async (position) => {
        store.setVal({ key: 'hasDing', val: true })
        loc.value = await store.getAddrByLoc(position).catch(() => loc.value)
      })
  }

  function handleShop() {
    const { shop } = store
    if (!shop) return
    const offerOthers = (options: Parameters<Ask>[0]) =>
      ask({ ...SWITCH, ...options })?.done(() => goPage(SHOP_CHOOSER))
    if (!shop.shop_state) return void offerOthers({ force: true })
    const runs = checked[isPage ? 'page' : 'pane']
    if (runs.has(store)) return
    runs.add(store)
    if (shop.in_business) return
    if (shop.switchable) offerOthers({ cancelText: '取消' })
    else ask({ content: RESTING, confirmText: '知道了' })
  }

  /** Fetches what the entries of the search blocks show. */
  function handleSearch(entries: SearchBlockEntry[]) {
    const has = (wanted: SearchBlockEntry['type']) => entries.some(({ type }) => type === wanted)
    if (has('message')) store.getUnReadMsg().catch(() => {})
    if (!has('addr') || !hasSeveral()) return
    handleAddr()
    handleShop()
  }

  return { loc, getShop, handleSearch }
}
