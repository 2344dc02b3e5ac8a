/*
 * Serves the material tabs, lists, single materials and series. Seeded materials stay unchanged:
 * toMaterial combines each with the viewer's own collection mark and the shares counted since. The
 * list can be read by page or onwards from the last material seen, and both ways use the same
 * filters.
 */
import type { Material } from '@/common/api/content/materials'
import {
  type Area,
  endpoint,
  flag,
  id,
  oneOf,
  optional,
  Paged,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import type { Shopper } from '../../model/purchases'
import { markersOf, timesOf } from './marks'
import { MATERIAL_TABS, materials, series } from './materialSeeds'

export function toMaterial(viewer: Shopper, material: Material): Material {
  const { moment_id, n_shared = 0 } = material
  // Returns a copy, so the seeded n_shared remains the base. A material seeded with 286 and shared
  // twice shows 288, and adding to the stored object would count those shares again on each
  // request.
  return {
    ...material,
    is_collected: markersOf(viewer, moment_id, 'collect').has(viewer.userId),
    n_shared: n_shared + timesOf(viewer, moment_id, 'share'),
  }
}

export const endpoints: Area = {
  'GET /api/moment/tabtype': endpoint({
    login: 'optional',
    params: { is_hide: optional(flag()) },
    // Setting is_hide adds the hidden tabs to the answer. The isHidden mark itself is taken off
    // each tab.
    answer: ({ params }) =>
      MATERIAL_TABS.flatMap(({ isHidden, ...tab }) => (isHidden && !params.is_hide ? [] : tab)),
  }),
  'GET /api/moment/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      tab_type: optional(text()),
      tab_id: optional(id()),
      series_id: optional(id()),
      last_id: optional(id()),
    },
    answer(call) {
      const { tab_type, tab_id, series_id, last_id, num } = call.params
      // A series holds what stands under its tab.
      const ofSeries = series(call).find(({ card }) => card.series_id === series_id)?.card.tag_id
      // The conditions add up: type, tab and series must all fit where given. An unknown series_id
      // leaves ofSeries undefined, which no shelf's tab equals, so the list is empty.
      const found = materials(call)
        .filter(
          ({ shelf }) => (!tab_type || shelf?.type === tab_type) && (!tab_id || shelf?.tab_id === tab_id),
        )
        .filter(({ shelf }) => !series_id || shelf?.tab_id === ofSeries)
        .map(({ material }) => toMaterial(call, material))
      if (!last_id) return paged(found, call.params)
      // Ids grow with age, so older means a higher id: after 9010 the list goes on with 9011.
      const older = found.filter(({ moment_id }) => moment_id > last_id)
      // The total covers all matches, not just those still to come.
      return new Paged(older.slice(0, num ?? 10), found.length)
    },
  }),
  'GET /api/moment/detail': endpoint({
    login: 'optional',
    params: { moment_id: id() },
    answer(call) {
      const found = materials(call).find(({ material }) => material.moment_id === call.params.moment_id)
      if (!found) throw new Refusal(404, '素材不存在')
      return toMaterial(call, found.material)
    },
  }),
  'GET /api/moment2/content/series/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      content_type: oneOf('brand_moment'),
      title: optional(text()),
      tag_id: optional(text()),
    },
    answer(call) {
      const { title = '', tag_id } = call.params
      // A tag_id may be a tab's type or its number as text: 'product' finds the series of tabs 11,
      // 12 and 13, '11' only those of the first.
      const found = series(call)
        .filter(({ card, type }) => !tag_id || [type, String(card.tag_id)].includes(tag_id))
        .map(({ card }) => card)
        .filter((card) => card.title?.includes(title))
      // Sorting in place is harmless, as found is already a new array. For 'product' the series at
      // indexes 0, 2, 4, 5 and 6 come out as 0, 5, 4, 6, 2, grouped by tab and otherwise in their
      // old order.
      return paged(tag_id ? found.sort((a, b) => Number(a.tag_id) - Number(b.tag_id)) : found, call.params)
    },
  }),
}
