import { type Buyer, levelRuleOf, NO_LEVEL_RULE } from '@/areas/cart/levelRule'
import type { GoodsRecord } from '@/common/api/goods'
import { sum } from '@/common/method/number'
import type { RootState } from '@/common/store/types'

/** What the box on a goods card knows of its goods: from the card, its detail once loaded, and the cart. */
export function standingOf(
  listed: GoodsRecord,
  detail: GoodsRecord | undefined,
  store: Buyer & Pick<RootState, 'cartObj' | 'userInfo'>,
) {
  const specs = (detail ?? listed).spec ?? []
  const specId = specs.length === 1 ? specs[0]?.spec_id : undefined
  const lines = store.cartObj?.[listed.goods_id] ?? {}
  const hasSeveral =
    specs.length > 1 ||
    !!detail?.unit_list?.length ||
    Object.keys(lines).some((key, at) => at > 0 || (specId !== undefined && key !== String(specId)))
  const quantity = sum(Object.values(lines), (line) => line?.num)

  const config = hasSeveral ? undefined : detail?.spec?.[0]?.spec_config
  const rule = config && !store.userInfo ? { ...NO_LEVEL_RULE, canBuy: false } : levelRuleOf(config, store)
  return {
    specId,
    hasSeveral,
    quantity,
    line: specId === undefined ? undefined : lines[specId],
    rule,
    /** From the least quantity, minus takes the line out. */
    subStep: quantity > rule.num ? rule.step : quantity,
    addStep: quantity > 0 ? rule.step : rule.num,
  }
}
