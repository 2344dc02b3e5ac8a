/*
 * Holds the goods on sale and in pre-sale, and handles pushing and buying them from the panel. A
 * loaded record fills both lists; after that, pushes move goods between them. For a viewer this
 * happens when the message is heard, for the anchor once the push has gone out. Buying announces
 * the tap in the room and then leaves for the goods page.
 */
import { computed, type Ref, reactive, shallowRef } from 'vue'
import { PANEL, type PanelMessage, type PanelOptions } from '@/areas/live/panel'
import type { Id } from '@/common/api'
import type { LiveGoods, LiveRoom } from '@/common/api/live/records'
import type { CouponPush } from '@/common/api/live/socket'
import { pageAddress } from '@/common/method'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'
import { EVENT, type SendMessage } from './socket'
import type { RoomState } from './state'

/** The two shelves, the panel that shows them, and pushing and buying from it. */
export function useShelves(
  room: RoomState,
  { sendMessage, sendSurely }: Record<'sendMessage' | 'sendSurely', SendMessage>,
  panel: Readonly<Ref<{ show(options?: PanelOptions): void; hide(): void } | null>>,
  renew: () => void,
) {
  const { store, goPage } = useApp()
  const goodsList = shallowRef<LiveGoods[]>([])
  const preGoodsList = shallowRef<LiveGoods[]>([])
  /** The ids of those that this anchor has pushed. */
  const pushed = reactive(new Set<Id>())
  /** The goods that was pushed last. */
  const pushData = shallowRef<LiveGoods>()

  const count = computed(() => {
    if (!room.currentAnchor) return goodsList.value.length
    // Goods on both shelves count once: ids 1, 2 and 2, 3 make 3. As strings, 7 and "7" are the
    // same id.
    return new Set([...goodsList.value, ...preGoodsList.value].map(({ goodsId }) => String(goodsId))).size
  })

  function fill({ roomGoods, preGoods }: LiveRoom) {
    goodsList.value = roomGoods ?? []
    preGoodsList.value = preGoods ?? []
  }

  function goodsShelfCtrl() {
    // Not awaited: the panel opens at once with the goods already held.
    renew()
    panel.value?.show()
  }

  function showCoupon({ couponId }: CouponPush = {}) {
    panel.value?.show(couponId ? { couponId } : { onlyCoupon: true })
  }

  function putOnSale(goods: LiveGoods, isFromPreSale: boolean) {
    const isIt = ({ goodsId }: LiveGoods) => isSameId(goodsId, goods.goodsId)
    // Goods already on sale keep their place, so a repeated push makes no duplicate; new ones go
    // first.
    if (!goodsList.value.some(isIt)) goodsList.value = [goods, ...goodsList.value]
    if (isFromPreSale) preGoodsList.value = preGoodsList.value.filter((other) => !isIt(other))
  }

  function hear(goods: LiveGoods, isFromPreSale: boolean) {
    pushData.value = goods
    // The anchor's shelves are left alone here, because `push` moves the goods itself.
    if (!room.currentAnchor) putOnSale(goods, isFromPreSale)
  }

  const push = useAction(async (_, goods: LiveGoods, eventType: 0 | 13) => {
    const { state, shopId, goodsId, goodsName, picThumb, originPrice, price } = goods
    const card = {
      state,
      eventType,
      roomId: room.roomId,
      shopId,
      goodsId,
      goodsName,
      picThumb,
      originPrice,
      price,
    }
    // False when a needed new socket doesn't open in time or the sending fails. The panel then
    // stays open and nothing is marked as pushed, so the anchor can try again.
    if (!(await sendSurely(card))) {
      platform.feedback.toast('推送未成功，请稍后重试')
      return
    }
    pushed.add(goodsId)
    platform.feedback.toast('推送成功', { icon: 'success', duration: 2000 })
    panel.value?.hide()
    // Only a push from pre-sale changes shelves; one of type 0 is of goods already on sale.
    if (eventType === EVENT.preGoodsPushed) putOnSale(goods, true)
  })

  const buyGoods = useAction(async ({ pause }, { goodsId, goodsName, shopId }: LiveGoods, offerId?: Id) => {
    // Not awaited, so a failed announcement doesn't keep the user from buying.
    sendMessage({ eventType: EVENT.buyTap, goodsName, goodsId, shopId, roomId: room.roomId })
    panel.value?.hide()
    await pause(300)
    const detail = (more: Record<string, string>) =>
      pageAddress('/pages/goods/detail', { goods_id: goodsId, shop_id: shopId, ...more })
    const appId = store.mine.live?.goWrapAppId
    if (appId) {
      const invite_code = store.queryVal?.invite_code
      return goPage(pageAddress('mini://', { appId, path: detail(invite_code ? { invite_code } : {}) }))
    }
    const { foreignId, scene } = room.res ?? {}
    // `JSON.stringify` leaves out undefined fields, so a purchase without an offer has no
    // `offerId` in the address.
    platform.pages.navigateTo(detail({ room: JSON.stringify({ foreignId, scene, offerId }) }))
  })

  // The third item depends on the kind: an event type for a push, an offer id for a purchase.
  function pushMsg(...[kind, goods, extra]: PanelMessage) {
    if (kind === PANEL.push) push(goods, extra)
    else if (kind === PANEL.buy) buyGoods(goods, extra)
  }

  return reactive({
    goodsList,
    preGoodsList,
    pushed,
    pushData,
    count,
    fill,
    hear,
    goodsShelfCtrl,
    showCoupon,
    pushMsg,
    buyGoods,
    closePushGoods: () => (pushData.value = undefined),
  })
}

export type Shelves = ReturnType<typeof useShelves>
