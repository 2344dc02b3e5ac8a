import type { InCamel } from '@/common/api'
import type { CategoryRecord } from '@/common/api/goods'

export type GoodsCategory = InCamel<CategoryRecord>

/** The categories with goods below one; below 0, those of the first level. */
export const categoriesBelow = (all: readonly GoodsCategory[], catId: number | undefined) =>
  all.filter(({ num, parentId }) => num > 0 && Number(parentId ?? 0) === Number(catId))
