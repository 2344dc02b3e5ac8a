import type { HomeConfig } from '@/common/api/home'

export const RECORDS_PAGE = '/pages_sub/warehouse/goods_record'
export const CLOUD_GOODS_PAGE = '/pages/goods/index?t=online'

/** The cloud warehouse is a home tab where the company has one. */
export const warehouseAddress = (config: HomeConfig | null) =>
  config?.tab?.some((tab) => tab?.url === 'warehouse')
    ? '/pages/index?name=warehouse'
    : '/pages/warehouse/index'
