/*
 * Keeps one timer for each live that has been joined. At each tick the turn number picks an extra
 * and a scene, and the scene's messages go through act as a guest's would. The timer stops itself
 * once the live has ended or no guest is in it.
 */
import type { LiveMessage } from '@/common/api/live/socket'
import { hasEnded, type Live } from '../../../model/lives'
import { findPerson } from '../../../people'
import type { Place } from '../../../world'
import { act } from './deeds'
import { guestsIn } from './guests'

const PAUSE_MS = 4000
/** The people who play the audience, by their last digit. */
const EXTRAS = [5, 6, 7, 8]
const REMARKS = [
  '来了来了',
  '主播讲得好细',
  '1 号还有别的规格吗？',
  '刚拍了两件',
  '什么时候发货呀',
  '回购第三次了',
]

const say = (turn: number): LiveMessage[] => [{ eventType: 4, content: REMARKS[turn % REMARKS.length] }]
/**
 * Five scenes against four extras make the pairs shift: turn 0 is extra 5 with the first scene,
 * turn 4 is extra 5 with the last.
 */
const SCENES: ((turn: number, live: Live) => LiveMessage[])[] = [
  say,
  () => Array(4).fill({ eventType: 10 }),
  () => [{ eventType: 2 }],
  say,
  (turn, { shelf }) => [{ eventType: 12, goodsId: shelf[turn % shelf.length] }],
]

const lively = new WeakSet<Live>()

/** Lets a made-up audience come, chat, like and buy for as long as somebody real is in the room. */
export function bringToLife({ world, tenant }: Place, live: Live) {
  // Each join calls this, and without the check each would start another timer.
  if (lively.has(live)) return
  lively.add(live)
  let turn = 0
  const timer = setInterval(() => {
    // An extra is never added to the guests, so it can't keep the room going by itself.
    const extra = { world, tenant, userId: tenant.companyId + (EXTRAS[turn % EXTRAS.length] ?? 0) }
    const guests = guestsIn(extra, live)
    if (!guests.length || hasEnded(live)) {
      lively.delete(live)
      return clearInterval(timer)
    }
    // If the same person is really connected, their turn is skipped.
    if (findPerson(extra, extra.userId) && !guests.some(({ userId }) => userId === extra.userId))
      for (const message of SCENES[turn % SCENES.length]?.(turn, live) ?? []) act(extra, live, message)
    turn++
  }, PAUSE_MS).unref()
}
