import { ref, watch } from 'vue'
import type { WaysRequest } from '@/areas/pay/types'
import type { Deferred } from '@/common/deferred'
import { usePage } from '@/platform/pages'
import { transTypeOf } from './kind'
import { toItems } from './lines'
import type { Order } from './order'
import type { Preview } from './preview'

interface Sheet {
  initChoose(request: WaysRequest): Pick<Deferred<{ hasOfflinePay: boolean }>, 'promise'>
}

function waysRequest({ specilObj, policyId, purchase, shop }: Order): WaysRequest {
  const plain = policyId ? '/api/policy/pay' : '/api/user/pay'
  const goodsIds = toItems(purchase.lines)
    .map(({ goods_id }) => goods_id)
    .join(',')
  return {
    url: specilObj?.gift_pay ? '/api/policy/gift/pay' : plain,
    obj: { businessType: 0, goodsIds, transType: transTypeOf(purchase), policyId, shopId: shop?.shop_id },
  }
}

/**
 * Has the sheet load its ways on every showing, and once the goods are others: one that is taken out may have ruled
 * out a store card. After the first preview, as it preselects by the total.
 */
export function usePayWays(order: Order, preview: Preview, getSheet: () => Sheet | null) {
  const hasOfflinePay = ref(false)

  async function load() {
    await preview.firstEnded()
    const answer = await getSheet()?.initChoose(waysRequest(order)).promise()
    hasOfflinePay.value = !!answer?.hasOfflinePay
  }

  // The next tap leads to the login that it lacks.
  const reload = () => void load().catch(() => {})
  usePage({ onShow: reload })
  // On leaving, none are left.
  watch(
    () => waysRequest(order).obj?.goodsIds,
    (ids) => ids && reload(),
  )
  return { hasOfflinePay, reload }
}
