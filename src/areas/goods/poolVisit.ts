import type { Id } from '@/common/api'
import type { SellingPolicy } from '@/common/api/dealer'
import { isSameId } from '@/common/method/record'
import type { Services } from '@/common/services'
import { type PoolPlace, VISITED_FROM } from '@/common/store/warehouse'
import { platform } from '@/platform'
import type { GoodsDetail } from './goodsDetail'

interface GoodsPlace extends Pick<GoodsDetail, 'stock_type'> {
  policy_id?: Id | null
}

/** Takes a dealer to the pool and the stock in which a goods lies, and back if nothing was bought there. */
export function poolVisit({ store, warehouse }: Services) {
  const place = () => [warehouse.policy?.policyId, warehouse.dhType].join()
  let visit: { goBack(): void; at: string } | undefined
  let isBuying = false

  /** Tells whether the dealer wasn't there already. */
  function enter({ policy_id, stock_type }: GoodsPlace): boolean {
    if (store.companyType !== 'dealer') return false
    const { policy, dhType } = warehouse
    const isOtherPool = !!policy && !!policy_id && !isSameId(policy.policyId, policy_id)
    const isSold = stock_type === 'local' || (stock_type === 'cloud' && warehouse.isCloudShown)
    const isOtherStock = isSold && stock_type !== store.stock_type
    if (!isOtherPool && !isOtherStock) return false
    // A look from within another one ends there.
    const isFirst = !platform.storage.get(VISITED_FROM)
    if (isFirst)
      platform.storage.set(VISITED_FROM, { policyId: policy?.policyId, dhType } satisfies PoolPlace)
    // One that goes on from there still ends where it began.
    const before = visit?.at === place() ? visit : undefined
    const isIt = ({ policyId }: SellingPolicy) => isSameId(policyId, policy_id)
    if (isOtherPool) warehouse.setPolicy(warehouse.allPolicyList?.find(isIt) ?? { policyId: policy_id })
    if (isOtherStock) warehouse.setDHType(stock_type === 'cloud' ? 'online' : 'offline')
    function goBack() {
      if (isOtherPool) warehouse.setPolicy(policy)
      if (isOtherStock) warehouse.setDHType(dhType)
      if (isFirst) platform.storage.remove(VISITED_FROM)
      before?.goBack()
    }
    visit = { goBack, at: place() }
    return true
  }

  /** Something was bought. */
  function stay() {
    if (visit) platform.storage.remove(VISITED_FROM)
    visit = undefined
  }

  function leave() {
    if (isBuying) return
    // Where the dealer has gone since is a choice of their own.
    const isStillThere = visit?.at === place()
    if (isStillThere) visit?.goBack()
    else if (visit) platform.storage.remove(VISITED_FROM)
    visit = undefined
    if (isStillThere) store.getCartList().catch(() => {})
  }

  /** The checkout opens there: whether something is bought is known when the dealer is back. */
  function buy() {
    isBuying = true
  }

  function comeBack() {
    if (!isBuying) return
    isBuying = false
    leave()
  }

  return { enter, stay, leave, buy, comeBack }
}
