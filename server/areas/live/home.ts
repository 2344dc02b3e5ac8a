/*
 * Serves the lists around lives: previews to come, lives on air, shelved playbacks, and the
 * anchors that a user follows. Small filters pick the records, titled narrows them by the words
 * searched for, and the functions from records turn what is left into rows. Following an anchor
 * changes the fan set that the list of followed anchors reads later. Cancelling a preview is
 * checked here and carried out in orders.
 */
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { now } from '../../model/clock'
import {
  anchors,
  checkAnchor,
  type EndedLive,
  endedLives,
  fansOf,
  findLive,
  findPreview,
  hasEnded,
  lives,
  owned,
  previews,
  waitingPreviews,
} from '../../model/lives'
import type { Place } from '../../world'
import { cancelPreview } from './orders'
import { toPlayback, toPreview, toRoomRow } from './records'

const search = { title: optional(text()) }

/**
 * Ignores case, and without words keeps the whole list. The result is a new array, so callers may
 * sort it in place.
 */
const titled = <T extends { title: string }>(list: T[], words = '') =>
  list.filter(({ title }) => title.toLowerCase().includes(words.toLowerCase()))

/**
 * A preview whose time has come is no longer upcoming, even if its live hasn't started.
 * listedPreviews brings it back in.
 */
const upcoming = (place: Place) => waitingPreviews(place).filter(({ startsAt }) => startsAt > now(place))
const onAir = (place: Place) => lives(place).filter((live) => !hasEnded(live))
const shelved = (place: Place) => endedLives(place).filter(({ playback }) => playback.isShelved)
const viewsOf = ({ views, playback }: EndedLive) => views + playback.views

/** Those to come, then those that are due or on air. */
function listedPreviews(place: Place) {
  const first = upcoming(place)
  // A preview set for 15:00 and not started by 15:05 lands here, as does one whose live is
  // running. Cancelled ones and those whose live has ended are dropped. The test with includes
  // compares objects, so waitingPreviews has to hand out the same ones as previews.
  const others = previews(place).filter(
    (one) =>
      !first.includes(one) && !one.isCancelled && !(one.liveId && hasEnded(findLive(place, one.liveId))),
  )
  return [...first, ...others]
}

export const endpoints: Area = {
  'GET /api/live/has_permission': endpoint({
    login: 'optional',
    answer: (call) => checkAnchor(call, call.userId),
  }),
  'GET /api/live/home/page': endpoint({
    login: 'optional',
    params: search,
    // The searched title narrows the previews and the running lives alike.
    answer: (call) => ({
      companyId: call.tenant.companyId,
      companyName: call.tenant.shops[0]?.company?.company_name,
      preacquaint: titled(upcoming(call), call.params.title).map((preview) => toPreview(call, preview)),
      live: titled(onAir(call), call.params.title).map((live) => toRoomRow(call, live)),
    }),
  }),
  'GET /api/live/playback/listByApp': endpoint({
    login: 'optional',
    params: { ...paging, ...search, orderBy: optional(oneOf('hots', 'news')) },
    answer(call) {
      const found = titled(shelved(call), call.params.title)
      // Popularity is the default, and news keeps the order of endedLives. Views of the live and
      // its playback count together: 30 and 20 rank above 40 and 5.
      if (call.params.orderBy !== 'news') found.sort((a, b) => viewsOf(b) - viewsOf(a))
      return paged(
        found.map((live) => toPlayback(call, live)),
        call.params,
      )
    },
  }),
  'GET /api/live/subscribe/list': endpoint({
    login: 'optional',
    params: { ...paging, ...search },
    answer(call) {
      // Follows are stored per anchor as a set of fans, so the caller's list is found by asking
      // each anchor's set.
      const followed = [...anchors(call)].filter((anchorId) => fansOf(call, anchorId).has(call.userId))
      const rows = followed.flatMap((anchorId) => {
        // Takes the anchor's first match in a list. It is generic because lives, ended lives and
        // previews all pass through it.
        const theirs = <T extends { title: string; anchorId: number }>(list: T[]) =>
          titled(list, call.params.title).find((one) => one.anchorId === anchorId)
        const [live, ended, preview] = [theirs(onAir(call)), theirs(shelved(call)), theirs(upcoming(call))]
        // An empty array makes flatMap drop the anchor, so a title search also hides followed
        // anchors with nothing that matches.
        if (!live && !ended && !preview) return []
        return {
          subscribe: live && toRoomRow(call, live),
          playback: ended && toPlayback(call, ended),
          preacquaint: preview && toPreview(call, preview),
        }
      })
      return paged(rows, call.params)
    },
  }),
  'POST /api/live/subscribe': endpoint({
    params: { userId: id(), action: oneOf(0, 1) },
    answer(call) {
      const { userId, action } = call.params
      if (!anchors(call).has(userId)) throw new Refusal(404, '主播不存在')
      if (userId === call.userId) throw new Refusal(1, '不能关注自己')
      // The action picks the method of the set: 1 adds the caller, 0 removes them. Repeating
      // either changes nothing.
      fansOf(call, userId)[action ? 'add' : 'delete'](call.userId)
    },
  }),
  'GET /api/live/preacquaint/detail': endpoint({
    login: 'optional',
    params: { id: id() },
    answer: (call) => toPreview(call, findPreview(call, call.params.id)),
  }),
  'GET /api/live/preacquaint/list': endpoint({
    params: paging,
    answer: (call) =>
      paged(
        listedPreviews(call).map((preview) => toPreview(call, preview)),
        call.params,
      ),
  }),
  'GET /api/live/preacquaint/listByUser': endpoint({
    params: paging,
    answer(call) {
      // Built on the full listing, so anchors still see their previews that are due or on air.
      const own = listedPreviews(call).filter(({ anchorId }) => anchorId === call.userId)
      return paged(
        own.map((preview) => toPreview(call, preview)),
        call.params,
      )
    },
  }),
  'GET /api/live/preacquaint/last': endpoint({
    login: 'optional',
    answer(call) {
      const preview = upcoming(call).find(({ anchorId }) => anchorId === call.userId)
      // Answers null, not a refusal, when the caller has nothing planned.
      return preview ? toPreview(call, preview) : null
    },
  }),
  'POST /api/live/preacquaint/cancel/:id': endpoint({
    params: { id: id() },
    answer(call) {
      const preview = owned(call, findPreview(call, call.params.id))
      // liveId is set when a live is started from the preview. From then on there is a running or
      // ended live behind it, and cancelling is refused.
      if (preview.liveId) throw new Refusal(1, '直播已开始，不能取消')
      cancelPreview(call, preview)
    },
  }),
}
