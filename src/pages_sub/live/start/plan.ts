import type { Id } from '@/common/api'
import type { LiveGoods, LivePreview } from '@/common/api/live/records'
import { serverDate } from '@/common/clock'
import { dateOf, partsOf } from '@/common/method/instant'
import { isSameId, withChanges } from '@/common/method/record'
import { getFoDate, getFoTime } from '@/common/method/time'

export interface Plan {
  roomTitle: string
  roomPic: string
  roomDesc: string
  /** "yyyy-MM-dd HH:mm". */
  time: string
  goods: LiveGoods[]
  couponIds: Id[]
}

const minuteText = (date: Date) => `${getFoDate(date)} ${getFoTime(date)}`

export function nextWholeHour(now: Date) {
  const { year, month, day, hour } = partsOf(now)
  return minuteText(dateOf(year, month, day, hour + 1))
}

export const holds = (list: LiveGoods[], { goodsId }: LiveGoods) =>
  list.some((known) => isSameId(known.goodsId, goodsId))

/** Each goods stays where it first comes up. */
export const mergeGoods = (...lists: LiveGoods[][]) =>
  lists.flat().filter((goods, at, all) => !holds(all.slice(0, at), goods))

export const planOf = (preview: Partial<LivePreview>, proposedTime: string): Plan => ({
  roomTitle: preview.roomTitle ?? '',
  roomPic: preview.roomPic ?? '',
  roomDesc: preview.roomDesc ?? '',
  time: preview.liveTime?.slice(0, 16) ?? proposedTime,
  goods: mergeGoods(preview.preGoods ?? []),
  couponIds: preview.unpushCouponIds ?? [],
})

/** A list as it is now, with what `mine` has added to `before` and taken out of it. */
function withPicks<T>(now: T[], mine: T[], before: T[], idOf: (one: T) => Id) {
  const isIn = (list: T[], one: T) => list.some((known) => isSameId(idOf(known), idOf(one)))
  const kept = now.filter((one) => isIn(mine, one) || !isIn(before, one))
  return [...kept, ...mine.filter((one) => !isIn(before, one) && !isIn(kept, one))]
}

/** The plan as others have left it by now, with what was changed in `mine` since `before`. */
export const withEntries = (now: Plan, mine: Plan, before: Plan): Plan => ({
  ...withChanges(now, mine, before),
  goods: withPicks(now.goods, mine.goods, before.goods, ({ goodsId }) => goodsId),
  couponIds: withPicks(now.couponIds, mine.couponIds, before.couponIds, (id) => id),
})

/** The first thing that keeps a plan from being sent. */
export function findFault({ roomTitle, roomPic, goods, time }: Plan, isPreview: boolean, now = serverDate()) {
  if (!roomTitle.trim()) return '直播间名称不为空'
  if (!roomPic) return '直播间图片不为空'
  if (isPreview) return minuteText(now) >= time ? '请选择当前之后的时间' : undefined
  return goods.length ? undefined : '直播商品不为空'
}

/** A push address as an encoder asks for it. */
export function splitPushUrl(address: string) {
  const cut = address.lastIndexOf('/') + 1
  return { server: address.slice(0, cut), key: address.slice(cut) }
}
