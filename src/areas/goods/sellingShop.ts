import type { Id } from '@/common/api'
import type { SpecialOrderContext } from '@/common/api/cart'
import type { GoodsRecord } from '@/common/api/goods'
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

/**
 * The goods of a list that was asked for without a shop. To a visitor, it names the head shop: by the goods alone, they
 * buy in the one that they see.
 */
export const withoutShop = (list?: readonly GoodsRecord[] | null): GoodsRecord[] =>
  (list ?? []).filter(Boolean).map(({ shop_id: _, ...goods }) => goods)
