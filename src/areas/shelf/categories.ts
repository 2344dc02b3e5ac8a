import type { Id, InCamel } from '@/common/api'
import type { CategoryRecord } from '@/common/api/goods'
import { isSameId } from '@/common/method/record'

export type GoodsCategory = InCamel<CategoryRecord>

/** The categories with goods below one; below 0, those of the first level. */
export const categoriesBelow = (all: readonly GoodsCategory[], catId?: Id) =>
  all.filter(({ num, parentId }) => num > 0 && isSameId(parentId || 0, catId))
