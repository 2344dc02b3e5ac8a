import type { SpecConfig } from '@/common/api/goods'
import type { RootGetters } from '@/common/store/types'

/** Whose level it is. The store is one. */
export type Buyer = Pick<RootGetters, 'companyType' | 'level'>

/** In what quantities a level may buy a spec. */
export interface LevelPurchaseRule {
  canBuy: boolean
  /** The least quantity. */
  num: number
  /** The quantity must be a multiple of it. */
  step: number
  /** The most in one purchase. */
  limit?: number
}

export const NO_LEVEL_RULE: LevelPurchaseRule = { canBuy: true, num: 1, step: 1 }
export const LEVEL_REFUSAL = '当前等级限制购买'

export const levelListOf = (config: SpecConfig | null | undefined, { companyType }: Buyer) =>
  companyType === 'dealer'
    ? (config?.agentLevelList ?? config?.agent_level_list)
    : (config?.vipLevelList ?? config?.vip_level_list)

/** A spec that has rules is sold only to the levels that they name. */
export function levelRuleOf(config: SpecConfig | null | undefined, buyer: Buyer): LevelPurchaseRule {
  if (!config) return NO_LEVEL_RULE
  const entry = levelListOf(config, buyer)
    ?.map((listed) => (typeof listed === 'object' ? listed : { level: listed }))
    .find(({ level }) => Number(level) === buyer.level)
  if (!entry) return { ...NO_LEVEL_RULE, canBuy: false }
  const num = entry.num || 1
  return { canBuy: true, num, step: entry.type === 2 ? num : 1, limit: entry.limit || undefined }
}
