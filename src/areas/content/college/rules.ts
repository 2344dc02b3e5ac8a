/*
 * Decides what the college shows of its tags and courses, and builds its notices, addresses and
 * share cards. A course without an opening time counts as open, since a missing time turns into
 * NaN, which exceeds no clock value.
 */
import type { Sharer } from '@/areas/share/links'
import type { ContentTag } from '@/common/api/content/college'
import { serverNow } from '@/common/clock'
import { timeFilter } from '@/common/filters/time'
import { isSameId } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import { toShareCard } from '../community/sharing'

export const LEVEL_TOO_LOW = '您当前的等级不足,升级后即可查看'

/**
 * Only 'audio' speaks of listening; other formats, and a missing one, speak of watching.
 */
export const lockNotice = (format: string | undefined, opensAt?: number) =>
  `此课程未解锁，暂不能${format === 'audio' ? '收听' : '观看'}\n解锁时间：${timeFilter(opensAt, 'YYYY-MM-dd HH:mm:ss')}`

/** `opensAt` is in milliseconds. */
export const checkLock = (opensAt?: number) => Number(opensAt) > serverNow()

/** The top tags with their children; or the one that a link names, alone. */
export function toTabs(tags: ContentTag[], onlyId?: string): ContentTag[] {
  // A tag without a parent id counts as a top one, just like a parent of 0.
  const isTop = ({ parentId }: ContentTag) => isSameId(parentId || 0, 0)
  const only = tags.find(({ tagId }) => isSameId(tagId, onlyId))
  // A child tag that is named stands alone as if it were a top one, without children. An id that
  // no tag has falls through to the top tags.
  if (only && !isTop(only)) return [{ ...only, parentId: 0, child: [] }]
  return (only ? [only] : tags.filter(isTop)).map((top) => ({
    ...top,
    child: tags.filter(({ parentId }) => isSameId(parentId, top.tagId)),
  }))
}

export const collegeAddress = (tagId?: string) =>
  pageAddress('/pages/dynamics/article', tagId ? { tagId } : {})

/** Without `url` it leads to the college's tab. */
export const collegeShareInfo = (sharer: Sharer, url?: string) =>
  toShareCard(sharer, { words: '邀请您查看更多文章，了解从这里开始。', name: 'article', url })
