/*
 * Serves an anchor's own page, their playbacks with the shelf switch, the figures of an ended
 * live, and the companies that a user can pick from. Playbacks are named by their own id, and
 * findByPlayback leads from it to the live that holds them. Changing a shelf and reading figures
 * go through owned, which refuses callers other than the anchor.
 */
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal } from '../../endpoint'
import { sum } from '../../model/amounts'
import { now } from '../../model/clock'
import {
  anchors,
  endedLives,
  fansOf,
  findByPlayback,
  lives,
  owned,
  runningLiveOf,
  waitingPreviews,
} from '../../model/lives'
import { tenants } from '../../tenants'
import type { Place } from '../../world'
import { toFace, toPlayback, toPreview, toRoomRow, toStats } from './records'

const NEWEST_PLAYBACKS = 4

/**
 * Matches one shelf state, not both, and keeps the order of endedLives. The home page cuts its
 * four newest from the front, so it depends on that order.
 */
const playbacksOf = (place: Place, userId: number, isShelved: boolean) =>
  endedLives(place)
    .filter(({ anchorId, playback }) => anchorId === userId && playback.isShelved === isShelved)
    .map((live) => toPlayback(place, live))

export const endpoints: Area = {
  'GET /api/live/home/info': endpoint({
    params: { userId: id() },
    answer(call) {
      const { userId } = call.params
      if (!anchors(call).has(userId)) throw new Refusal(404, '主播不存在')
      const isTheirs = ({ anchorId }: { anchorId: number }) => anchorId === userId
      const fans = fansOf(call, userId)
      const live = runningLiveOf(call, userId)
      // Likes are summed over the anchor's lives, running and ended. A preview whose start time
      // has passed is left out, even if its live hasn't begun.
      return {
        ...toFace(call, userId),
        fansCount: fans.size,
        isSubscribe: fans.has(call.userId),
        likedNum: sum(lives(call).filter(isTheirs), ({ likes }) => likes),
        subscribe: live && toRoomRow(call, live),
        preacquaint: waitingPreviews(call)
          .filter((preview) => isTheirs(preview) && preview.startsAt > now(call))
          .map((preview) => toPreview(call, preview)),
        playback: playbacksOf(call, userId, true).slice(0, NEWEST_PLAYBACKS),
      }
    },
  }),
  'GET /api/live/playback/listByUser': endpoint({
    params: { ...paging, userId: optional(id()), shelfState: optional(oneOf(0, 1)) },
    answer(call) {
      const { userId, shelfState } = call.params
      // Another user's id gives shelved playbacks, whatever shelfState says. Without an id the
      // caller sees their own: 0 gives the unshelved ones, 1 or nothing the shelved ones.
      const rows = userId ? playbacksOf(call, userId, true) : playbacksOf(call, call.userId, shelfState !== 0)
      return paged(rows, call.params)
    },
  }),
  'POST /api/live/playback/updateShelf': endpoint({
    params: { id: id(), shelfState: oneOf(0, 1) },
    answer(call) {
      const { playback } = owned(call, findByPlayback(call, call.params.id))
      // The shelf can't be switched either way until the video is ready.
      if (playback.readyAt > now(call)) throw new Refusal(1, '回放视频正在生成中')
      playback.isShelved = call.params.shelfState === 1
    },
  }),
  'GET /api/live/statistics/findByPbId/:id': endpoint({
    params: { id: id() },
    answer(call) {
      const live = owned(call, findByPlayback(call, call.params.id))
      const liveData = toStats(call, live)
      // A playback without views has no figures, and the total below then counts the live alone.
      const pbData = live.playback.views ? toStats(call, live, live.playback) : undefined
      return { amtTotal: (liveData.amtTotal ?? 0) + (pbData?.amtTotal ?? 0), liveData, pbData }
    },
  }),
  'GET /api/live/user_com_list': endpoint({
    // A company whose app has no purpose falls back to an empty string and so drops out of the
    // list.
    answer: ({ tenant }) =>
      tenants
        .filter(({ config }) => ['live', 'social_mall'].includes(config.app?.purpose ?? ''))
        .map(({ companyId, shops }) => ({
          company_id: companyId,
          name: shops[0]?.company?.company_name ?? '',
          is_recent: Number(companyId === tenant.companyId),
        })),
  }),
}
