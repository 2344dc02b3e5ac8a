import type { Id } from '@/common/api'
import type { SpecialOrderContext } from '@/common/api/cart'
import type { RootStore } from '@/common/store/types'

/**
 * The shop that sells a goods to the user, whom a share, a visit and a question to the service concern as well.
 * An agent's shop sells the company's goods as its own, whichever shop a row or a link names; a live sells for
 * its anchor's.
 */
export const sellingShopId = <T extends Id>(
  { shop_id }: { shop_id?: T },
  { companyType, shop }: Pick<RootStore, 'companyType' | 'shop'>,
  context?: Pick<SpecialOrderContext, 'shop_id'> | null,
) => (companyType === 'agent' && shop && !context?.shop_id ? shop.shop_id : shop_id)
