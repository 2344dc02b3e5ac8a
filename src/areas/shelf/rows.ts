import type { ShopGoods } from '@/common/api/shelf'
import { pageAddress } from '@/common/method/url'

declare module '@/platform/events' {
  interface AppEvents {
    /** The user's shop has taken in a goods of the company's catalogue, and sells it from now on. */
    goodsTakenIn: [goodsId: string]
  }
}

export const keepsStock = ({ config }: Pick<ShopGoods, 'config'>) => !config || !!config.hasStock

/** The goods as its shop's manager sees it. */
export const managedAddress = ({ goodsId, shopId, state }: ShopGoods) =>
  pageAddress('/pages/goods/detail', {
    goods_id: goodsId,
    shop_id: shopId,
    action: 'select',
    has_sync: 1,
    manage_state: state,
  })
