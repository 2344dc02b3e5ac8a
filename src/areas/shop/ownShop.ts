import type { ShopRecord } from '@/common/api/shop'
import { isSameId } from '@/common/method/record'
import type { RootStore } from '@/common/store/types'
import { workplaceOf } from '@/common/workplace'

type Viewer = Pick<RootStore, 'companyType' | 'shop' | 'onGoshop'>

/** A shop tells it beside its own fields, or among its company's. */
export const companyIdOf = (shop?: ShopRecord | null) => shop?.company_id ?? shop?.company?.company_id

/** Whether the owner of an agent shop looks at it as its seller. */
export function isSeller({ companyType, shop, onGoshop }: Viewer): boolean {
  return companyType === 'agent' && isOwnShop(shop) && onGoshop === 'seller'
}

const isOwnShop = (shop?: ShopRecord | null) =>
  !!shop?.my_shop && isSameId(shop.my_shop.shop_id, shop.shop_id)

/** The shop is the user's own, and the user may manage it. */
export const hasManageAuth = (shop?: ShopRecord | null) => isOwnShop(shop) && !!shop?.my_shop?.has_manage_auth

/** The user may manage the store in which they work, whichever is being looked at. */
export const managesWorkplace = (store: RootStore) => {
  const own = store.shop?.my_shop
  return !!own?.has_manage_auth && isSameId(own.shop_id, workplaceOf(store))
}

/** The shop whose goods the user keeps: their own, whichever is being looked at. */
export const ownGoodsShopId = ({ shop_id, my_shop }: ShopRecord) => my_shop?.shop_id ?? shop_id

/** The user's own shop, while the user looks at another one. */
export function getOtherShop({
  companyType,
  shop,
  mine,
}: Pick<RootStore, 'companyType' | 'shop' | 'mine'>): number | undefined {
  if (companyType !== 'agent' || typeof mine.agent?.shopId === 'number') return undefined
  const own = shop?.my_shop?.shop_id
  return isSameId(own, shop?.shop_id) ? undefined : own
}
