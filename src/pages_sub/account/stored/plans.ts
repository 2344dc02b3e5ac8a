/*
 * Loads the plans on sale, cuts them into swiper pages and fetches the gifts of the marked plan.
 * Each loaded list empties the gift cache, resets the swiper and marks its first plan. Marking a
 * plan restarts the gift load, which reads the mark itself, so the mark must be set first.
 */
import { computed, ref, shallowRef } from 'vue'
import type { Coupon } from '@/common/api/coupon'
import type { DepositPlan } from '@/common/api/wallet/actions'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { type LoadTurn, useLoad } from '@/components/page/load'
import { platform } from '@/platform'

const PAGE_SIZE = 6
/** The states in which a coupon can still be given. */
const GIVABLE = [0, 9, 10]

interface Gifts {
  description?: string
  coupons: Coupon[]
}

/** The plans on sale. The marked one is the one that is bought, whether or not its gifts have come. */
export function usePlans() {
  const { $ajax } = useApp()
  const deposit = shallowRef<DepositPlan>()
  const currentSwiper = ref(0)
  const known = new Map<DepositPlan['depositId'], Gifts>()

  async function loadGifts({ wait }: LoadTurn, { depositId }: DepositPlan): Promise<Gifts> {
    const { data: detail } = await wait($ajax('/api/stored/detail', { depositId }, { noAlert: true }))
    const ids = (detail?.couponEnable && detail.couponIds) || []
    if (!ids.length) return { description: detail?.description, coupons: [] }
    const { data } = await wait(
      $ajax('/api/coupon/listbyids', { couponIds: ids.join(',') }, { noAlert: true }),
    )
    // Keeps the order of the ids, not that of the answer; an id without a coupon in the answer is
    // dropped.
    const coupons = ids.flatMap((id) => data?.find(({ coupon_id }) => isSameId(coupon_id, id)) ?? [])
    return { description: detail?.description, coupons }
  }

  const gifts = useLoad(
    async (turn) => {
      const plan = deposit.value
      if (!plan) return null
      // Only a finished load reaches the cache, so a failed one is fetched again. The check below
      // also runs for cached gifts.
      const found = known.get(plan.depositId) ?? (await loadGifts(turn, plan))
      known.set(plan.depositId, found)
      if (found.coupons.some(({ state }) => !GIVABLE.includes(Number(state))))
        platform.feedback.toast('该券已过期或已下架，当前不允许被获取')
      return found
    },
    { on: 'call' },
  )

  function choose(plan?: DepositPlan) {
    deposit.value = plan
    gifts.restart()
  }

  const plans = useLoad(() => $ajax('/api/stored/list', { state: 1 }), {
    done(list) {
      // Must precede choose, or the first plan could get gifts cached under the former list.
      known.clear()
      currentSwiper.value = 0
      choose(list?.[0])
    },
  })

  const depositArr = computed(() => {
    const list = plans.data ?? []
    // Seven plans give ceil(7 / 6) = 2 pages, of six and one; no plans give no page.
    return Array.from({ length: Math.ceil(list.length / PAGE_SIZE) }, (_, page) =>
      list.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE),
    )
  })

  return { plans, depositArr, currentSwiper, deposit, gifts, choose }
}
