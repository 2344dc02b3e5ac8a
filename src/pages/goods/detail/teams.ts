/*
 * Asks for the open teams of a goods when called and turns the time each has left into a deadline.
 * The goods is fetched through `getGoods` on each call, so a reloaded goods is used without a new
 * loader.
 */
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import type { OpenTeam } from '@/common/api/activity/group'
import { serverNow } from '@/common/clock'
import { useApp } from '@/common/services'
import { useLoad } from '@/components/page/load'
import { isOn } from './activities'

/** With its deadline. */
export type TimedTeam = OpenTeam & { until?: number }

/** The teams of a goods that still have places. */
export function useTeams(getGoods: () => GoodsDetail) {
  const { $ajax } = useApp()

  function askTeams({ goods_id: goodsId, over_group, group }: GoodsDetail) {
    const options = { canNoToken: true }
    // An `over_group` that is on wins over `group`. If neither applies nothing is asked, and the
    // list is empty.
    if (isOn(over_group))
      return $ajax(
        '/api/order/available/group/list',
        { goodsId, marketId: over_group?.market_id ?? '' },
        options,
      )
    if (isOn(group) && group?.show_other_team)
      return $ajax('/api/group_buying/opening_list', { goodsId, marketId: group.group_id ?? '' }, options)
  }

  return useLoad(
    async ({ wait }): Promise<TimedTeam[]> => {
      const answer = await wait(askTeams(getGoods()))
      // `last_time` counts seconds: 30 gives a deadline 30_000 ms from now.
      return (answer?.data ?? []).map((team) => ({
        ...team,
        until: serverNow() + (team.last_time ?? 0) * 1000,
      }))
    },
    { on: 'call' },
  )
}
