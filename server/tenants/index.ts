import type { HomeConfig, ShopRecord } from '@/common/records'

/** A brand company with its made-up data. */
export interface Tenant {
  /** The platform code. */
  code: string
  name: string
  config: HomeConfig
  shop: ShopRecord
}

const velmora: Tenant = {
  code: 'velmora-mall',
  name: '云栖良品',
  config: {
    templateId: 1,
    app: { purpose: 'social_mall' },
    skin: { color: 'e8452c' },
    mine: {},
    tab: [
      { url: 'home', name: '首页', def: 1, sort: 1 },
      { url: 'goods', name: '分类', sort: 2 },
      { url: 'cart', name: '购物车', sort: 3 },
      { url: 'me', name: '我的', sort: 4 },
    ],
    config: {},
  },
  shop: { shop_id: 1001, name: '云栖良品旗舰店', phone: '4008001234' },
}

export const tenants: Tenant[] = [velmora]
