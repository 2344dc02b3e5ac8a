import type { LiveChatLine } from '@/common/api/live/records'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { operation } from './atomically'
import { now } from './clock'
import { nextId } from './ids'
import { signal } from './signal'

/** What a live, or its playback, has drawn. */
export interface Audience {
  views: number
  likes: number
  /** The oldest first. */
  chat: LiveChatLine[]
  /** The viewers that each user's shares have brought. */
  brought: Map<number, number>
  /** Its orders, in fen. */
  sales: { amount: number; isPaid: boolean; orderId?: number }[]
}

/** What an anchor prepares, for now or for later. */
export interface Plan {
  anchorId: number
  title: string
  cover: string
  goodsIds: number[]
  couponIds: number[]
}

export interface Preview extends Plan {
  id: number
  description: string
  startsAt: number
  /** It is a paid live. Without `goodsId`, the ticket isn't sold yet. */
  ticket?: { goodsId?: number }
  /** Once it has begun. */
  liveId?: number
  isCancelled?: boolean
}

export interface RoomCoupon {
  couponId: number
  total: number
  remaining: number
  /** The viewers have been offered it. */
  isPushed: boolean
}

interface Playback extends Audience {
  id: number
  isShelved: boolean
  /** When the recording is made. */
  readyAt: number
}

export interface Live extends Audience, Pick<Plan, 'anchorId' | 'title' | 'cover'> {
  id: number
  startedAt: number
  /** These two come with its end. */
  endedAt?: number
  playback?: Playback
  isObs: boolean
  notice: string
  /** Goods ids: the formal shelf and the pre-sale shelf. */
  shelf: number[]
  preShelf: number[]
  coupons: RoomCoupon[]
  /** User ids. */
  watchers: Set<number>
  muted: Set<number>
  isAllMuted: boolean
}

export type EndedLive = Live & Required<Pick<Live, 'endedAt' | 'playback'>>

const COUPONS_A_LIVE = 100
const RECORDING_MS = 10_000
const NOTICE = '欢迎来到直播间！请文明发言，理性消费，不要私下转账或交易。'

/** The oldest first. */
export const lives = memory((): Live[] => [])
export const previews = memory((): Preview[] => [])
/** The users who may go live. */
export const anchors = memory(() => new Set<number>())
const fans = memory(() => new Map<number, Set<number>>())

export const liveEnded = signal<[live: EndedLive]>()
/** Of some users or, without any, of the whole room. */
export const muteChanged = signal<[live: Live, userIds?: number[]]>()
export const couponPushed = signal<[live: Live, couponId: number]>()

/** An anchor has one room for all their lives. */
export const roomIdOf = (anchorId: number) => anchorId * 10
export const anchorIdOf = (roomId: number) => roomId / 10

export function fansOf(place: Place, anchorId: number): Set<number> {
  const found = fans(place).get(anchorId) ?? new Set()
  fans(place).set(anchorId, found)
  return found
}

export const hasEnded = (live: Live): live is EndedLive => !!live.playback

export const runningLiveOf = (place: Place, anchorId: number) =>
  lives(place).find((live) => live.anchorId === anchorId && !hasEnded(live))

/** The newest first. */
export const endedLives = (place: Place) =>
  lives(place)
    .filter(hasEnded)
    .sort((a, b) => b.endedAt - a.endedAt)

/** Neither begun nor cancelled, the soonest first. */
export const waitingPreviews = (place: Place) =>
  previews(place)
    .filter(({ liveId, isCancelled }) => !liveId && !isCancelled)
    .sort((a, b) => a.startsAt - b.startsAt)

function found<T>(record: T | undefined, name: string): T {
  if (!record) throw new Refusal(404, `${name}不存在`)
  return record
}

export const findLive = (place: Place, liveId: number) =>
  found(
    lives(place).find(({ id }) => id === liveId),
    '直播',
  )

export const findByPlayback = (place: Place, pbId: number) =>
  found(
    endedLives(place).find(({ playback }) => playback.id === pbId),
    '回放',
  )

export const findPreview = (place: Place, previewId: number) =>
  found(
    previews(place).find(({ id, isCancelled }) => id === previewId && !isCancelled),
    '预告',
  )

export function checkAnchor(place: Place, userId: number) {
  if (!anchors(place).has(userId)) throw new Refusal(403, '您还没有直播权限')
}

/** Gives the live or the preview back, if it is the caller's. */
export function owned<T extends { anchorId: number }>({ userId }: { userId: number }, record: T): T {
  if (record.anchorId !== userId) throw new Refusal(403, '只有主播本人可以操作')
  return record
}

const nobody = (): Audience => ({ views: 0, likes: 0, chat: [], brought: new Map(), sales: [] })

export function addCoupons(live: Live, couponIds: number[]) {
  for (const couponId of couponIds)
    if (!live.coupons.some((known) => known.couponId === couponId))
      live.coupons.push({ couponId, total: COUPONS_A_LIVE, remaining: COUPONS_A_LIVE, isPushed: false })
}

/** Moves a goods from the pre-sale shelf to the front of the formal one. */
export function putOnSale(live: Live, goodsId: number) {
  if (!live.preShelf.includes(goodsId)) return
  live.preShelf = live.preShelf.filter((id) => id !== goodsId)
  live.shelf = [goodsId, ...live.shelf]
}

export function startLive(place: Place, plan: Plan & { id?: number; isObs?: boolean }): Live {
  const { anchorId, title, cover, id = nextId(place), isObs = false } = plan
  checkAnchor(place, anchorId)
  if (runningLiveOf(place, anchorId)) throw new Refusal(1, '您有一场直播正在进行')
  const live: Live = {
    id,
    anchorId,
    title,
    cover,
    isObs,
    startedAt: now(place),
    notice: NOTICE,
    ...nobody(),
    shelf: [...new Set(plan.goodsIds)],
    preShelf: [],
    coupons: [],
    watchers: new Set(),
    muted: new Set(),
    isAllMuted: false,
  }
  addCoupons(live, plan.couponIds)
  lives(place).push(live)
  return live
}

/** Its playback is off the shelf until the anchor puts it on. */
export const endLive = operation((place, live: Live, pbId: number = nextId(place)): EndedLive => {
  if (hasEnded(live)) throw new Refusal(1, '直播已结束')
  const playback = { id: pbId, isShelved: false, readyAt: now(place) + RECORDING_MS, ...nobody() }
  const ended = Object.assign(live, { endedAt: now(place), playback })
  liveEnded.tell(place, ended)
  return ended
})
