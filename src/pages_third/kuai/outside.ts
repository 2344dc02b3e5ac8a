/*
 * Gives lives on outside channels their name, their way in and their share card. The channel
 * decides both the name and which address is asked for the way in.
 */
import { withSharer } from '@/areas/live/links'
import type { ExternalLive } from '@/common/api/live/outside'
import type { SharedLive } from '@/common/api/share'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

export const LIST_PAGE = '/pages_third/kuai/list'

/**
 * Every channel other than this one is treated as Kuaishou below.
 */
export const isDouyin = ({ liveChannel }: ExternalLive) => liveChannel === 'douyin'

export const channelName = (live: ExternalLive) => (isDouyin(live) ? '抖音' : '快手')

/** Douyin's watch code or Kuaishou's link, which credits the owner of `inviteCode`. */
export async function getWayIn({ $ajax }: Services, live: ExternalLive, inviteCode = ''): Promise<string> {
  const params = { id: live.id, inviteCode }
  const way = isDouyin(live)
    ? (await $ajax('/api/douyin/password', params, { loading: true }).promise()).data?.password
    : (await $ajax('/api/kwai/liveLink/get', params, { loading: true }).promise()).data?.kwaiLink
  if (way) return way
  platform.feedback.toast('获取观看口令失败，请稍后重试')
  // The user has already been told by the toast, so the rejection carries no reason. Callers must
  // not read fields of it unguarded.
  throw undefined
}

export const landingCard = ({ store }: Services, { id, liveCover }: SharedLive) => ({
  title: '我分享了一个直播给你，快点来看吧~',
  imageUrl: liveCover,
  path: withSharer(store, pageAddress('/pages_third/kuai/index', { id })),
})
