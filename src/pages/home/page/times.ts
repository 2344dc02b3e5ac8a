import type { ActivityBlocks } from '@/common/api/activity'
import type { GoodsRecord } from '@/common/api/goods'
import type { PageBlock } from '@/common/api/home/decoration'
import { serverNow } from '@/common/clock'
import { type Block, listOf } from './block'

interface TimedRow
  extends Pick<ActivityBlocks, 'seckill' | 'group' | 'over_group' | 'new_user_act' | 'share' | 'crowd'>,
    Pick<GoodsRecord, 'regular_sale' | 'common_market'> {
  count_down?: number
}

/** The milliseconds from a row's coming until its sale opens, or an activity or a discount begins or ends. */
function timesOf({ seckill, group, over_group, new_user_act, ...row }: TimedRow, since: number): number[] {
  const { trepeat_begin, trepeat_end } = row.common_market?.market_config ?? {}
  const seconds = [
    row.share?.count_down,
    row.crowd?.remain,
    row.count_down,
    row.regular_sale?.tips?.next_count_down_sec,
  ]
  return [
    ...[seckill, group, over_group, new_user_act].map((activity) => activity?.count_down ?? 0),
    ...seconds.map((left) => (left ?? 0) * 1000),
    ...[trepeat_begin, trepeat_end].map((time) => (time ?? 0) * 1000 - since),
  ]
}

/** When blocks of a configured flow appear, and when they go. */
export const windowsOf = (flow?: PageBlock[]) =>
  listOf(flow).flatMap(({ isTimingOn, startCountDown, endCountDown }) =>
    isTimingOn
      ? [startCountDown, endCountDown].flatMap((seconds) =>
          Number(seconds) > 0 ? serverNow() + Number(seconds) * 1000 : [],
        )
      : [],
  )

/** One of these times has come for what the block shows. Those that had passed when it came tell nothing. */
export function hasTurned(block: Block) {
  const rows: TimedRow[] = 'list' in block && Array.isArray(block.list) ? listOf<object>(block.list) : []
  const age = serverNow() - block._since
  return rows.some((row) => timesOf(row, block._since).some((left) => left > 0 && left <= age))
}
