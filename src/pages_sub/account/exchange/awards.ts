import type { Id } from '@/common/api'
import type { AwardRecord } from '@/common/api/wallet/awards'
import { getYuan } from '@/common/filters'
import { pageAddress } from '@/common/method'
import { sum } from '@/common/method/number'

/** Their positions are the states' numbers. Only the first can be exchanged. */
export const STATE_TABS = ['待兑换', '兑换中', '已兑换', '待入账']

export const SEARCH_HINT = '搜索发奖人、订单号或奖励编号'

export const totalOf = (awards: readonly AwardRecord[]) => sum(awards, ({ amtAward }) => amtAward)

/** The withdrawal of exactly these awards of one awarder. */
export const exchangeAddress = (type: number, gid: Id | undefined, awards: readonly AwardRecord[]) =>
  pageAddress('/pages_sub/account/withdraw', {
    type,
    gid,
    m: getYuan(totalOf(awards)),
    disabled: 1,
    aids: JSON.stringify(awards.map(({ id }) => id)),
  })
