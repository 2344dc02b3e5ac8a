/*
 * Ties sockets to lives. welcome registers a guest and gives back the handlers; hear deals with
 * joining, leaving and playback views itself and passes the rest to act. A guest's live field is
 * the shared state: join sets it, and tellRoom reaches only guests whose live it is. The listeners
 * pass on what happens in the model to the room, and offer staff their measures on running lives.
 */
import type { LiveMessage } from '@/common/api/live/socket'
import {
  anchorIdOf,
  couponPushed,
  endedLives,
  endLive,
  hasEnded,
  type Live,
  liveEnded,
  muteChanged,
  roomIdOf,
  runningLiveOf,
} from '../../../model/lives'
import { errandsWanted } from '../../../providers'
import type { Place } from '../../../world'
import { offerOf } from '../../coupon/offers'
import { findUnpaid } from '.'
import { nameOf } from './chat'
import { act } from './deeds'
import { type Guest, guestsOf, tellRoom } from './guests'
import { bringToLife } from './life'

const COUPON_SECONDS = 8

function join(guest: Guest, { eventType, roomId }: LiveMessage) {
  const live = runningLiveOf(guest, anchorIdOf(Number(roomId)))
  // Whoever was away when it ended hears of it now.
  if (!live) return guest.send({ eventType: 5, roomId })
  // Dropped without an answer: a user with no ticket, or somebody other than the anchor entering
  // as one. Their live field stays as it was.
  if (findUnpaid(guest, live) || (eventType === 1 && guest.userId !== live.anchorId)) return
  // Set before act, or the guest would miss the message about their own arrival.
  guest.live = live
  act(guest, live, { eventType })
  const muteState = live.muted.has(guest.userId) ? 'muted' : 'unmuted'
  guest.send({ eventType: 17, roomId, muteState, globalMute: live.isAllMuted })
  bringToLife(guest, live)
}

function hear(guest: Guest, message: LiveMessage) {
  const { eventType, roomId, pbId } = message
  const { live } = guest
  // These types work without a current live. Others need one that is still running, and must name
  // its room, so a late message for another room is dropped.
  if (eventType === 1 || eventType === 2) join(guest, message)
  else if (eventType === 3) guest.live = undefined
  else if (eventType === 14) {
    const watched = endedLives(guest).find(({ playback }) => playback.id === pbId)
    if (watched) watched.playback.views++
  } else if (live && !hasEnded(live) && Number(roomId) === roomIdOf(live.anchorId)) act(guest, live, message)
}

/** A guest has connected. Gives what their socket calls. */
export function welcome(guest: Guest) {
  guestsOf(guest).add(guest)
  return {
    hear: (message: LiveMessage) => hear(guest, message),
    // Room messages are sent by going through this set, so a guest taken out of it hears nothing
    // more.
    leave: () => void guestsOf(guest).delete(guest),
  }
}

liveEnded.listen((place, live) => tellRoom(place, live, { eventType: 5 }))

muteChanged.listen((place, live, userIds) => {
  // No user ids means that the whole room was muted or unmuted; otherwise each user named is told
  // of their own state alone.
  if (!userIds) return tellRoom(place, live, { eventType: 17, globalMute: live.isAllMuted })
  for (const userId of userIds)
    tellRoom(place, live, { eventType: 17, muteState: live.muted.has(userId) ? 'muted' : 'unmuted' }, [
      userId,
    ])
})

couponPushed.listen((place, live, couponId) => {
  // A coupon without an offer still goes out, with its details undefined.
  const { coupon_name, prefix, value, suffix, threshold } = offerOf(couponId)?.coupon ?? {}
  const look = { coupon_name, prefix, value, suffix, threshold }
  tellRoom(place, live, { eventType: 18, couponId, showDuration: COUPON_SECONDS, ...look })
})

/** What the platform's staff can do to a live, by the text of its button. */
const MEASURES: Record<string, (place: Place, live: Live) => void> = {
  发送提示: (place, live) => tellRoom(place, live, { eventType: 11, content: '喜欢主播就点个关注吧' }),
  全员刷新: (place, live) => tellRoom(place, live, { eventType: 7 }),
  超时关闭: (place, live) => tellRoom(place, live, { eventType: 16 }),
  禁播(place, live) {
    tellRoom(place, live, { eventType: 8, content: '直播内容涉嫌夸大宣传' })
    endLive(place, live)
  },
}

errandsWanted.listen((place, errands) => {
  for (const guest of guestsOf(place)) {
    const { live, tenant, userId } = guest
    // Guests are kept for the whole world, so those of other tenants are passed over. What remains
    // is anchors connected to their own running live.
    if (tenant !== place.tenant || live?.anchorId !== userId || hasEnded(live)) continue
    errands.push({
      id: live.id,
      title: `直播巡查 · ${nameOf(guest)} ${live.title}`,
      orderIds: [],
      choices: Object.fromEntries(Object.keys(MEASURES).map((text) => [text, text])),
      end: (text) => MEASURES[text]?.(place, live),
    })
  }
})
