/*
 * Builds what the live API answers with out of the model's lives, previews and goods. Small shapes
 * are spread into larger ones, from a face to a card to a room row to a whole room, and a key set
 * later replaces the one spread in before it. The viewer matters throughout: their id decides the
 * subscription, the mute flag and who is given the push URL, while the anchor's shop decides where
 * goods are bought.
 */
import type {
  LiveCard,
  LiveGoods,
  LivePlayback,
  LivePreview,
  LiveRoom,
  LiveSharer,
  LiveStats,
} from '@/common/api/live/records'
import { LIVE_CLIP } from '../../media'
import { sum } from '../../model/amounts'
import { now, timeText } from '../../model/clock'
import { findGoods, isSoldBy } from '../../model/goods'
import {
  type Audience,
  type EndedLive,
  fansOf,
  findLive,
  hasEnded,
  type Live,
  type Plan,
  type Preview,
  roomIdOf,
} from '../../model/lives'
import { priceFor } from '../../model/prices'
import type { Shopper } from '../../model/purchases'
import { findOwnShop, isOpenShop } from '../../model/shops'
import { shelfOf, stockOf } from '../../model/stock'
import { findPerson } from '../../people'
import type { Place } from '../../world'
import { hasTicket, SCENES } from './orders'

/**
 * A person who isn't found still gives an object with the id, but no nickname or avatar, so a
 * caller that needs a name must bring its own fallback, as nameOf does.
 */
export function toFace(place: Place, userId: number) {
  const { nickname, avatar } = findPerson(place, userId)?.info ?? {}
  return { userId, nickname, avatar }
}

export const pushUrlOf = (anchorId: number) => `rtmp://push.velmora.example/live/room-${roomIdOf(anchorId)}`

/** As the anchor's own shop sells it, if there is one that does. */
export function toLiveGoods(viewer: Shopper, goodsId: number, anchorId: number): LiveGoods {
  const goods = findGoods(viewer, goodsId)
  const { name, pictures, specs, isOnSale } = goods
  // Only the user id is swapped, so the shop is looked up as the anchor's while world and tenant
  // stay the viewer's.
  const own = findOwnShop({ ...viewer, userId: anchorId })
  // The anchor's shop must exist, be open and sell these goods; failing one of these, the goods'
  // own shop is taken. Stock and price below both follow this choice.
  const shopId = own && isOpenShop(own) && isSoldBy(viewer, own.shop_id, goods) ? own.shop_id : goods.shopId
  // Stock is added up over the specs, so goods count as sold out only when the total is 0: specs
  // with 0 and 3 left give navailable 3 and isSoldOut 0.
  const navailable = sum(specs, ({ id }) => stockOf(viewer, shelfOf(viewer, shopId, goods), id))
  return {
    goodsId,
    goodsName: name,
    shopId,
    picThumb: pictures[0],
    goodsCtype: 1,
    price: Math.min(...specs.map(({ id }) => priceFor(viewer, id, { shopId }).price)),
    originPrice: specs[0]?.originPrice,
    state: isOnSale ? 1 : 2,
    isSoldOut: navailable ? 0 : 1,
    navailable,
  }
}

/**
 * Takes just the three fields that lives and previews share, so both can be passed in.
 */
const toCard = (place: Place, { anchorId, title, cover }: Pick<Plan, 'anchorId' | 'title' | 'cover'>) => ({
  ...toFace(place, anchorId),
  companyId: place.tenant.companyId,
  roomTitle: title,
  roomPic: cover,
})

const toLiveCard = (place: Place, live: Live): LiveCard => ({
  ...toCard(place, live),
  roomId: roomIdOf(live.anchorId),
  liveId: live.id,
})

/**
 * The clip is given from the moment readyAt is reached, by the place's own clock.
 */
const recordingOf = (place: Place, { playback }: EndedLive) =>
  playback.readyAt <= now(place) ? LIVE_CLIP : ''

/** As lists show it, and enough to start the video. */
export function toRoomRow(viewer: Shopper, live: Live): LiveRoom {
  const curAnchor = viewer.userId === live.anchorId
  const fans = fansOf(viewer, live.anchorId)
  return {
    ...toLiveCard(viewer, live),
    curAnchor,
    status: hasEnded(live) ? 0 : 1,
    viewTimes: live.views,
    likedNum: live.likes,
    pullUrl: LIVE_CLIP,
    pushUrl: curAnchor ? pushUrlOf(live.anchorId) : undefined,
    isSubscribe: fans.has(viewer.userId),
    fansCount: fans.size,
  }
}

/** The whole room; of a live that has ended, its playback. */
export function toRoom(viewer: Shopper, live: Live): LiveRoom {
  const shelf = (ids: number[]) => ids.map((id) => toLiveGoods(viewer, id, live.anchorId))
  const room = { ...toRoomRow(viewer, live), notice: { content: live.notice }, roomGoods: shelf(live.shelf) }
  if (hasEnded(live)) {
    // These counts replace the live's own from the row. The two chats are joined before the cut:
    // 25 lines from the live and 10 from the playback give the live's last 20, then all 10.
    const { id, views, likes, chat } = live.playback
    return {
      ...room,
      videoUrl: recordingOf(viewer, live),
      foreignId: id,
      scene: SCENES.playback,
      viewTimes: views,
      likedNum: likes,
      chatRecords: [...live.chat, ...chat].slice(-30),
    }
  }
  // Goods still waiting to be pushed are shown to the anchor alone; others get an empty list.
  return {
    ...room,
    foreignId: live.id,
    scene: SCENES.live,
    chatRecords: live.chat.slice(-30),
    preGoods: room.curAnchor ? shelf(live.preShelf) : [],
    currentMute: live.muted.has(viewer.userId),
    globalMute: live.isAllMuted,
    pushedCouponIds: live.coupons.flatMap(({ couponId, isPushed }) => (isPushed ? [couponId] : [])),
  }
}

export function toPreview(viewer: Shopper, preview: Preview): LivePreview {
  const { id, anchorId, startsAt, ticket, liveId } = preview
  // Coupons can only have been pushed once the preview has a live; until then, all of its coupons
  // count as unpushed.
  const pushed = liveId ? findLive(viewer, liveId).coupons.filter(({ isPushed }) => isPushed) : []
  // Without a liveId the spread adds neither liveId nor roomId. The countdown rounds up and stops
  // at 0: a start 1,500 ms away gives 2, one already past gives 0.
  return {
    id,
    ...toCard(viewer, preview),
    roomDesc: preview.description,
    ...(liveId && { liveId, roomId: roomIdOf(anchorId) }),
    preGoods: preview.goodsIds.map((goodsId) => toLiveGoods(viewer, goodsId, anchorId)),
    liveTime: timeText(startsAt),
    liveSecond: Math.max(0, Math.ceil((startsAt - now(viewer)) / 1000)),
    isSubscribe: fansOf(viewer, anchorId).has(viewer.userId),
    free: !ticket,
    shouldOrder: !hasTicket(viewer, preview),
    goodsId: ticket?.goodsId,
    unpushCouponIds: preview.couponIds.filter((id) => !pushed.some(({ couponId }) => couponId === id)),
  }
}

/**
 * A live still running has no endedAt, so its length is measured up to now and grows with each
 * call.
 */
const secondsOf = (place: Place, { startedAt, endedAt = now(place) }: Live) =>
  Math.round((endedAt - startedAt) / 1000)

/**
 * Views of the live and of its playback are added here, whereas toRoom shows the playback's alone.
 */
export const toPlayback = (place: Place, live: EndedLive): LivePlayback => ({
  id: live.playback.id,
  ...toLiveCard(place, live),
  videoUrl: recordingOf(place, live),
  startTime: timeText(live.startedAt),
  createAt: timeText(live.endedAt),
  viewTimes: live.views + live.playback.views,
  duration: secondsOf(place, live),
})

/** Who has brought the most comes first. */
export const toSharers = (place: Place, { brought }: Audience): LiveSharer[] =>
  [...brought]
    .sort(([, a], [, b]) => b - a)
    .map(([userId, num]) => {
      const { nickname, avatar } = toFace(place, userId)
      return { nickname, avatar, num }
    })

/** Of the live itself, unless its playback is named. */
export function toStats(place: Place, live: Live, audience: Audience = live): LiveStats {
  // Unpaid sales count only towards enterAmtTotal: with 100 paid and 50 unpaid, amtTotal is 100,
  // orderNum 1 and enterAmtTotal 150. The duration is the live's even when the audience is its
  // playback's.
  const paid = audience.sales.filter(({ isPaid }) => isPaid)
  return {
    duration: secondsOf(place, live),
    viewTimes: audience.views,
    likedNum: audience.likes,
    amtTotal: sum(paid, ({ amount }) => amount),
    orderNum: paid.length,
    enterAmtTotal: sum(audience.sales, ({ amount }) => amount),
    fissions: toSharers(place, audience),
  }
}
