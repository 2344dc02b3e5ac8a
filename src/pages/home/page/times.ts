import type { ActivityBlocks } from '@/common/api/activity'
import type { PageBlock } from '@/common/api/home/decoration'
import { serverNow } from '@/common/clock'
import { type Block, listOf } from './block'

interface TimedRow
  extends Pick<ActivityBlocks, 'seckill' | 'group' | 'over_group' | 'new_user_act' | 'share' | 'crowd'> {
  count_down?: number
}

/** The milliseconds from a row's coming until its activities begin or end. */
const timesOf = ({ seckill, group, over_group, new_user_act, share, crowd, count_down }: TimedRow) => [
  ...[seckill, group, over_group, new_user_act].map((activity) => activity?.count_down ?? 0),
  ...[share?.count_down, crowd?.remain, count_down].map((seconds) => (seconds ?? 0) * 1000),
]

/** When blocks of a configured flow appear, and when they go. */
export const windowsOf = (flow?: PageBlock[]) =>
  listOf(flow).flatMap(({ isTimingOn, startCountDown, endCountDown }) =>
    isTimingOn
      ? [startCountDown, endCountDown].flatMap((seconds) =>
          Number(seconds) > 0 ? serverNow() + Number(seconds) * 1000 : [],
        )
      : [],
  )

/** An activity that the block shows has begun or ended since. */
export function hasTurned(block: Block) {
  const rows: TimedRow[] = 'list' in block && Array.isArray(block.list) ? listOf<object>(block.list) : []
  const age = serverNow() - block._since
  return rows.some((row) => timesOf(row).some((left) => left > 0 && left <= age))
}
