/*
 * Turns card and activity records into the texts and rule groups that are shown for them. The
 * functions keep no state and take missing or null parts of a record as empty. An empty text or
 * list therefore means that there is nothing to show.
 */
import type { CardActivity, RechargeDetail, RechargeRule } from '@/common/api/storeCard'
import { timeFilter } from '@/common/filters/time'

export const CARD_TYPES: Record<string, string> = {
  every_shop: '通卡',
  single_shop: '单店卡',
  cross_shop: '跨店卡',
}

/** By `activityState`. */
export const ACTIVITY_STATES = ['待开始', '进行中', '已结束']

/**
 * The state may come as text or number; 2 is the index of the last name above.
 */
export const hasEnded = ({ activityState }: CardActivity) => Number(activityState) === 2

/** The end tells its year only where that is another. */
export function windowText({ timeLimit }: CardActivity): string {
  const { beginTime, endTime } = timeLimit ?? {}
  const isOneYear = timeFilter(beginTime, 'YYYY') === timeFilter(endTime, 'YYYY')
  const days = [timeFilter(beginTime, 'YYYY.MM.dd'), timeFilter(endTime, isOneYear ? 'MM.dd' : 'YYYY.MM.dd')]
  return days.some(Boolean) ? days.join(' - ') : ''
}

/** Activities take the place of the card's own rules. */
export function ruleGroups({ activityList, storeRule }: RechargeDetail) {
  // Activities without rules still displace `storeRule`, so the result may be empty.
  const groups = activityList?.length
    ? activityList.map(({ activityName, activityRule }) => ({
        name: activityName,
        rules: activityRule ?? [],
      }))
    : [{ name: '', rules: storeRule ?? [] }]
  return groups.filter(({ rules }) => rules.length)
}

export function giftsText({ vip, agent, coupons }: RechargeRule): string {
  const levels = [vip?.vipLevelName, agent?.agentLevelName].filter(Boolean).map((name) => `成为${name}`)
  return [...levels, ...(coupons ?? []).map(({ couponName }) => `${couponName ?? ''}x1`)].join('、')
}
