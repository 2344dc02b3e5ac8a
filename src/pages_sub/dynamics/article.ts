/*
 * Derives from a CollegeDetail the texts and decisions that surround an article or course. A
 * detail is first tested for a refusal or a lock, whose notice replaces the whole page; trial
 * length, age and share card are worked out separately. The helpers keep no state between calls.
 */
import { checkLock, LEVEL_TOO_LOW, lockNotice } from '@/areas/content/college/rules'
import { type Sharer, shareLink, sharerName } from '@/areas/share/links'
import type { CollegeDetail } from '@/common/api/content/college'
import { serverNow } from '@/common/clock'
import { readInstant } from '@/common/method/instant'
import { pageAddress } from '@/common/method/url'
import type { ShareInfo } from '@/platform/pages'

export const isCourse = ({ formatType }: CollegeDetail) => formatType === 'video' || formatType === 'audio'

export const hasTrial = ({ detailReadable, contentTrialTime }: CollegeDetail) =>
  !detailReadable && Number(contentTrialTime) > 0

/** The user's level is too low for it. */
export const isAboveLevel = ({ error }: CollegeDetail) => error?.code === 'Con010002'

/** What stands in place of the whole page, if anything. */
export function noticeOf(detail: CollegeDetail): string | undefined {
  // The refusal is tested first, so it wins over any lock.
  if (isAboveLevel(detail)) return LEVEL_TOO_LOW
  // Courses are judged by their unlock time, other formats by the flag in the detail.
  const isLock = isCourse(detail) ? checkLock(detail.unLockTime) : detail.isLock
  return isLock ? lockNotice(detail.formatType, detail.unLockTime) : undefined
}

/**
 * Fractions of a second are cut off: 90.7 gives 1分30秒, 120 gives 2分钟 and 45 gives 45秒.
 */
export function trialText(limit: number): string {
  const seconds = Math.floor(limit)
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60]
  if (!rest) return `${minutes}分钟`
  return minutes ? `${minutes}分${rest}秒` : `${rest}秒`
}

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/**
 * Longest first, because timeText takes the first entry that fits.
 */
const AGES = [
  [365 * DAY, '年前'],
  [30 * DAY, '月前'],
  [7 * DAY, '周前'],
  [DAY, '天前'],
  [60 * MINUTE, '小时前'],
  [MINUTE, '分钟前'],
] as const

export function timeText({ timeFormat, createdAt }: CollegeDetail, now = serverNow()): string {
  if (timeFormat) return timeFormat
  const age = now - readInstant(String(createdAt))
  // Negated so that NaN ends here too, like a time still to come.
  if (!(age >= 0)) return ''
  // 90 minutes fit the hour first, and 1.5 is cut to 1小时前.
  const unit = AGES.find(([length]) => age >= length)
  return unit ? Math.floor(age / unit[0]) + unit[1] : '刚刚'
}

export const articleShareInfo = (
  sharer: Sharer,
  id: string,
  { picThumb }: CollegeDetail,
  time?: number,
): ShareInfo => ({
  title: `${sharerName(sharer) || '您的好友'}分享了一篇文章，快来看看吧～`,
  imageUrl: picThumb,
  path: shareLink(sharer, { url: pageAddress('/pages_sub/dynamics/article_detail', { id }), time }),
})
