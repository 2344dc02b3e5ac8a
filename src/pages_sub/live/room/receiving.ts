/*
 * Maps each socket message to its effect on the room, by event type. Handlers write the shared
 * room state or pass the message on to the chat, likes, shelves, video and exits. Several act for
 * one role only, so they depend on `room.currentAnchor` being settled before the message comes.
 */
import type { CouponPush, LiveMessage } from '@/common/api/live/socket'
import { isGiven } from '@/common/method/record'
import type { RoomChat } from './chat'
import type { Exits } from './exits'
import type { RoomLikes } from './likes'
import type { Shelves } from './shelves'
import { EVENT } from './socket'
import type { RoomState } from './state'
import type { Video } from './video'

interface Parts {
  chat: RoomChat
  likes: RoomLikes
  shelves: Shelves
  video: Video
  exits: Exits
  closeSocket(): void
  showEnd(title: string): void
  offerCoupon(coupon: CouponPush): void
  reEnter(): void
}

type Handler = (message: LiveMessage) => void

/** What the room does with each kind of message. Kinds that aren't listed ask nothing of it. */
export function createReceiver(room: RoomState, parts: Parts): Handler {
  const { chat, likes, shelves, video, exits } = parts

  function takeViews({ viewTimes }: LiveMessage) {
    // The count only rises. A message without one gives NaN, which compares as false and changes
    // nothing.
    if (room.res && Number(viewTimes) > (Number(room.res.viewTimes) || 0)) room.res.viewTimes = viewTimes
  }

  function takeGoods({ goodsId, ...message }: LiveMessage) {
    if (goodsId) shelves.hear({ goodsId, ...message }, message.eventType === EVENT.preGoodsPushed)
  }

  const handlers: Partial<Record<LiveMessage['eventType'], Handler>> = {
    [EVENT.goodsPushed]: takeGoods,
    [EVENT.preGoodsPushed]: takeGoods,
    [EVENT.anchorJoined]: takeViews,
    [EVENT.viewerJoined](message) {
      takeViews(message)
      chat.showTip(1, message.content)
    },
    [EVENT.tip]: ({ content }) => chat.showTip(2, content),
    [EVENT.buyTap]: ({ content }) => chat.showTip(3, content),
    [EVENT.chat]: chat.hear,
    // Wrapped so that the focus is read anew for each message.
    [EVENT.like]: (message) => likes.hear(message, chat.focusInput),
    [EVENT.reload]: parts.reEnter,
    [EVENT.ended]() {
      if (room.currentAnchor) return
      exits.dealDialog({ title: '主播已经结束直播，请返回直播列表页' }).done(exits.goList)
      // Closing also stops the heartbeat, which would otherwise open a new socket.
      parts.closeSocket()
      video.dropPlayer()
    },
    [EVENT.banned]({ content }) {
      if (!room.currentAnchor) return
      // Coming back, they needn't hear of another reason.
      if (room.res) room.res.status = 0
      exits.dealDialog({ zhu: '禁播理由', title: content ?? '', confirm: '返回' }).done(exits.backPage)
      video.stop()
    },
    [EVENT.closedByServer]: () =>
      room.currentAnchor && parts.showEnd('由于网络状况不佳，长时间未处理，直播已自动结束！'),
    [EVENT.muteChanged]({ globalMute, muteState }) {
      // A given false or 0 must lift the mute, while a missing value leaves it as it was.
      if (isGiven(globalMute)) room.globalMute = !!globalMute
      if (muteState) room.currentMute = muteState === 'muted'
      if (chat.isMuted) chat.toggleFoucs(false)
    },
    // Strictly false: null stands for a playback or a role not known yet.
    [EVENT.couponPushed]: (message) => room.currentAnchor === false && parts.offerCoupon(message),
  }

  // The type comes from parsed JSON, so a name inherited by every object, such as `toString`, must
  // not pass for a handler.
  return (message) => Object.hasOwn(handlers, message.eventType) && handlers[message.eventType]?.(message)
}
