import type { Id } from '@/common/api'
import type { CategoryRecord } from '@/common/api/goods'
import { isSameId } from '@/common/method/record'

/** A category of the second level with those of the third. */
export interface Branch extends CategoryRecord {
  children: CategoryRecord[]
}

/** The tiles take the place of the goods once there is a second level. */
export const isTree = (all: readonly CategoryRecord[]) =>
  all.some(({ parent_id }) => !isSameId(parent_id || 0, 0))

/** Those directly below a category, or without one the first level. Empty ones are never shown. */
export const childrenOf = (all: readonly CategoryRecord[], parentId: Id = 0) =>
  all.filter(({ parent_id, num }) => num > 0 && isSameId(parent_id || 0, parentId))

export const hasThirdLevel = (all: readonly CategoryRecord[], topId: number) =>
  childrenOf(all, topId).some(({ third_cat_num = 0 }) => third_cat_num > 0)

export const branchesOf = (
  all: readonly CategoryRecord[],
  topId: number,
  third: CategoryRecord[] = [],
): Branch[] =>
  childrenOf(all, topId).map((second) => ({ ...second, children: childrenOf(third, second.cat_id) }))
