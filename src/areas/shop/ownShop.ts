import type { RootStore } from '@/common/store/types'

type Viewer = Pick<RootStore, 'companyType' | 'shop' | 'onGoshop'>

/** Whether the owner of an agent shop looks at it as its seller. */
export function isSeller({ companyType, shop, onGoshop }: Viewer): boolean {
  const own = shop?.my_shop
  return companyType === 'agent' && !!own && own.shop_id === shop.shop_id && onGoshop === 'seller'
}

/** The user's own shop, while the user looks at another one. */
export function getOtherShop({
  companyType,
  shop,
  mine,
}: Pick<RootStore, 'companyType' | 'shop' | 'mine'>): number | undefined {
  if (companyType !== 'agent' || typeof mine.agent?.shopId === 'number') return undefined
  const own = shop?.my_shop?.shop_id
  return own === shop?.shop_id ? undefined : own
}
