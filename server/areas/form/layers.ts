/*
 * Serves trees of options, such as trades and departments, one level at a time, and works out the
 * path down to an option. A tree is a flat table whose ids carry the structure, so parents and
 * children are found by comparing ids. Both endpoints end in level: one takes the tree's name from
 * a form field, the other directly from the request.
 */
import type { LayerPathItem } from '@/common/api/form'
import type { LayerOption } from '@/common/api/form/layers'
import { type Area, endpoint, optional, Refusal, text } from '../../endpoint'
import { findField, findForm } from './store'

/** An option's id is its parent's with one more digit. */
const TREES = new Map<unknown, Record<string, string>>([
  [
    'trades',
    {
      1: '零售',
      11: '家居生活馆',
      12: '商超',
      121: '连锁超市',
      122: '社区便利店',
      2: '酒店民宿',
      21: '精品酒店',
      22: '民宿',
      3: '企业团购',
    },
  ],
  [
    'departments',
    {
      1: '销售中心',
      11: '华东大区',
      111: '杭州办事处',
      112: '上海办事处',
      12: '华南大区',
      2: '市场部',
      21: '品牌组',
      22: '活动组',
      3: '财务部',
    },
  ],
])

/**
 * An unknown or undefined name is refused here, so the callers can rely on having a tree.
 */
function findTree(name: unknown) {
  const tree = TREES.get(name)
  if (!tree) throw new Refusal(404, '层级数据不存在')
  return tree
}

/** The steps from the top of a tree down to an option; none when it has no such option. */
export function layerPath(name: unknown, id: unknown): LayerPathItem[] {
  const tree = findTree(name)
  // Each ancestor's id is a prefix: '112' matches 1, 11 and 112. Object.entries gives integer keys
  // in ascending order, which puts a parent before its children.
  const steps = Object.entries(tree).filter(([step]) => String(id).startsWith(step))
  // Without this check an unknown id such as '119' would give the path of its ancestors 1 and 11.
  return Object.hasOwn(tree, String(id)) ? steps.map(([value, label]) => ({ label, value })) : []
}

/**
 * An empty pid means the top level, because a one-digit id without its last digit is ''. For pid
 * '1' in trades the result is 11 and 12, and 12 has the childrenIds 121 and 122. An option without
 * children gets an empty list.
 */
function level(name: unknown, pid = ''): LayerOption[] {
  const below = (parent: string) =>
    Object.entries(findTree(name)).filter(([id]) => id.slice(0, -1) === parent)
  return below(pid).map(([id, name]) => ({ id, name, childrenIds: below(id).map(([child]) => child) }))
}

const pid = optional(text())

export const endpoints: Area = {
  'GET /api/form/:formId/field/:field/layer': endpoint({
    params: { formId: text(), field: text(), pid },
    answer({ params, ...call }) {
      return level(findField(findForm(call, params.formId), params.field).layerRelationId, params.pid)
    },
  }),
  'GET /api/layer-relation/:layerRelationId/layer': endpoint({
    params: { layerRelationId: text(), pid },
    answer: ({ params }) => level(params.layerRelationId, params.pid),
  }),
}
