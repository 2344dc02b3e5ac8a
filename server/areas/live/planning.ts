/*
 * Turns an anchor's form into a running live or a preview, and puts more goods into a live on air.
 * readPlan holds the checks common to both forms, and readPreview adds the start time and
 * description. A live started from a preview writes its id there, and findWaiting then refuses to
 * change or start that preview again. Input is read and checked in full before anything is stored.
 */
import type { PlannedGoods } from '@/common/api/live/records'
import {
  type Area,
  type Call,
  endpoint,
  id,
  json,
  listOf,
  oneOf,
  optional,
  Refusal,
  text,
  type Values,
} from '../../endpoint'
import { now, readTime } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { nextId } from '../../model/ids'
import {
  anchorIdOf,
  anchors,
  checkAnchor,
  findPreview,
  owned,
  type Plan,
  previews,
  runningLiveOf,
  startLive,
} from '../../model/lives'
import { filterGoods } from '../goods/catalogue'
import { checkCoupons } from './coupons'
import { pushUrlOf, toLiveGoods } from './records'

const RECOMMENDED = 12

/**
 * Title and cover are optional here because readPlan refuses their absence with its own message.
 * With the u flag the title's length counts code points, so a simple emoji is one of the 30.
 */
const plan = {
  roomTitle: optional(text(/^.{1,30}$/su)),
  roomPic: optional(text()),
  couponIds: optional(listOf(id())),
}

const previewPlan = {
  ...plan,
  roomDesc: optional(text(/^.{1,100}$/su)),
  preGoods: listOf(json<PlannedGoods>()),
  liveTime: text(/^\d{4}-\d\d-\d\d \d\d:\d\d$/),
}

function readPlan(call: Call<Values<typeof plan>>, goods: PlannedGoods[]): Plan {
  const { roomTitle: title, roomPic: cover, couponIds = [] } = call.params
  checkAnchor(call, call.userId)
  if (!title || !cover) throw new Refusal(400, '请填写直播间的名称和封面')
  checkCoupons(couponIds)
  // Goods named twice are kept once, in the order of their first mention: 7, 7, 9 gives 7, 9.
  const goodsIds = [...new Set(goods.map(({ goodsId }) => findGoods(call, Number(goodsId)).id))]
  return { anchorId: call.userId, title, cover, goodsIds, couponIds }
}

function readPreview(call: Call<Values<typeof previewPlan>>) {
  const { liveTime, preGoods, roomDesc = '' } = call.params
  const startsAt = readTime(liveTime)
  // Written as a negation so that NaN is refused too, which a test with <= would let through. A
  // start at this very moment is also too late.
  if (!(startsAt > now(call))) throw new Refusal(400, '开播时间必须晚于当前时间')
  return { ...readPlan(call, preGoods), description: roomDesc, startsAt }
}

function findWaiting(call: Call<unknown>, previewId: number) {
  const preview = owned(call, findPreview(call, previewId))
  if (preview.liveId) throw new Refusal(1, '该预告已开播')
  return preview
}

export const endpoints: Area = {
  'GET /api/live/recommand_goods': endpoint({
    login: 'optional',
    params: { shop_id: id() },
    answer: (call) =>
      filterGoods(call, call.params)
        .slice(0, RECOMMENDED)
        .map(({ id }) => toLiveGoods(call, id, call.userId)),
  }),
  'GET /api/live/obs/get': endpoint({
    // Users who aren't anchors get an empty object, not a refusal.
    answer: (call) => (anchors(call).has(call.userId) ? { pushUrl: pushUrlOf(call.userId) } : {}),
  }),
  'POST /api/live/create': endpoint({
    params: { ...plan, roomGoods: listOf(json<PlannedGoods>()), openObs: oneOf(0, 1), preId: optional(id()) },
    answer(call) {
      const { roomGoods, openObs, preId } = call.params
      // Looked up before the live starts, so a preview that is someone else's or already used
      // stops the call early.
      const preview = preId ? findWaiting(call, preId) : undefined
      const asked = readPlan(call, roomGoods)
      // The preview's coupons come first, then those of the form. Title, cover and goods are taken
      // from the form alone.
      const couponIds = [...(preview?.couponIds ?? []), ...asked.couponIds]
      const live = startLive(call, { ...asked, couponIds, isObs: openObs === 1 })
      // Set once startLive has succeeded, so a refused start leaves the preview waiting.
      if (preview) preview.liveId = live.id
    },
  }),
  'POST /api/live/preacquaint/pub': endpoint({
    params: previewPlan,
    // The form is read before an id is drawn, so a refused one uses up no number.
    answer: (call) => void previews(call).push({ ...readPreview(call), id: nextId(call) }),
  }),
  'POST /api/live/preacquaint/update': endpoint({
    params: { ...previewPlan, id: id() },
    // Both calls finish before Object.assign writes, so a refusal leaves the preview unchanged.
    // The form carries no id, and the preview keeps its own.
    answer: (call) => void Object.assign(findWaiting(call, call.params.id), readPreview(call)),
  }),
  'POST /api/live/addRoomGoodsBatch': endpoint({
    params: { goods: listOf(json<{ goodsId: number; roomId: number }>()) },
    answer(call) {
      const ids = call.params.goods.map(({ goodsId, roomId }) => {
        // Each room named must belong to the caller. This runs for the whole batch before the
        // shelf is touched.
        owned(call, { anchorId: anchorIdOf(Number(roomId)) })
        return findGoods(call, Number(goodsId)).id
      })
      const live = runningLiveOf(call, call.userId)
      if (!live) throw new Refusal(1, '直播已结束')
      // Goods already on either shelf aren't added again: a preShelf of 1, 2 and a shelf of 3,
      // given 2, 3, 4, becomes 1, 2, 4.
      live.preShelf = [...new Set([...live.preShelf, ...ids])].filter((id) => !live.shelf.includes(id))
    },
  }),
}
