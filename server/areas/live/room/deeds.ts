/*
 * Carries out what users send in a live: act looks up the event type in a table, and the deed
 * found there changes the live and tells the room. A type with no entry, such as 5, does nothing.
 * The made-up audience goes through act too, so the same checks hold for it.
 */
import type { LiveMessage } from '@/common/api/live/socket'
import { findGoods } from '../../../model/goods'
import { type Live, putOnSale } from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import { toLiveGoods } from '../records'
import { CHAT_LINE, keepLine, nameOf } from './chat'
import { tellRoom } from './guests'

/** What a user does in a live. Whatever they may not do is dropped: a socket has no refusals. */
type Deed = (user: Shopper, live: Live, message: LiveMessage) => void

const isAnchor = ({ userId }: Shopper, live: Live) => userId === live.anchorId

/**
 * The id may arrive as text, so it is converted before comparing. What comes back is the shelf's
 * own number, or undefined if neither shelf has it.
 */
const findOnShelves = ({ shelf, preShelf }: Live, { goodsId }: LiveMessage) =>
  [...shelf, ...preShelf].find((id) => id === Number(goodsId))

const push: Deed = (user, live, message) => {
  const goodsId = findOnShelves(live, message)
  if (!isAnchor(user, live) || !goodsId) return
  putOnSale(live, goodsId)
  tellRoom(user, live, { ...toLiveGoods(user, goodsId, live.anchorId), eventType: message.eventType })
}

const DEEDS: Partial<Record<LiveMessage['eventType'], Deed>> = {
  0: push,
  // An anchor's arrival reports the views without raising them; a viewer's, below, adds one first
  // and reports the new count.
  1: (user, live) => tellRoom(user, live, { eventType: 1, viewTimes: live.views }),
  2(user, live) {
    live.watchers.add(user.userId)
    tellRoom(user, live, { eventType: 2, viewTimes: ++live.views, content: `${nameOf(user)} 来了` })
  },
  4(user, live, { content }) {
    // The anchor can still speak while everyone is muted.
    const isMuted = !isAnchor(user, live) && (live.isAllMuted || live.muted.has(user.userId))
    if (isMuted || typeof content !== 'string' || !CHAT_LINE.test(content)) return
    tellRoom(user, live, { ...keepLine(user, live, content), eventType: 4, msgType: 1, muteState: 'unmuted' })
  },
  10(user, live) {
    tellRoom(user, live, {
      eventType: 10,
      fromId: user.userId,
      fromName: nameOf(user),
      likedNum: ++live.likes,
    })
  },
  12(user, live, message) {
    const goodsId = findOnShelves(live, message)
    // An anchor looking at their own goods isn't announced as a buyer.
    if (!goodsId || isAnchor(user, live)) return
    const content = `${nameOf(user)} 正在购买 ${findGoods(user, goodsId).name}`
    tellRoom(user, live, { eventType: 12, content })
  },
  13: push,
}

export const act: Deed = (user, live, message) => DEEDS[message.eventType]?.(user, live, message)
