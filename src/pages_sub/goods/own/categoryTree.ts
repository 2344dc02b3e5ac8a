/*
 * Loads the shop's goods categories and keeps track of which are chosen and unfolded. The first
 * two levels come together in `load`; the third is fetched when a row is tapped, or for the whole
 * tree by `loadAll`. Both ways fill the shared map `thirds`, whose keys also tell which parents
 * need no further request. The lists for display are computed from the loaded data, that map and
 * the chosen ids.
 */
import { computed, reactive } from 'vue'
import { companyIdOf, ownGoodsShopId } from '@/areas/shop/ownShop'
import type { CategoryFilter, CategoryRecord } from '@/common/api/goods'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { useLoad } from '@/components/page/load'

/** The most that one request brings. */
const PAGE = 500

/** The shop's categories, of which one of the deepest level is chosen. The third level comes row by row. */
export function useCategoryTree() {
  const { $ajax, METHOD, store } = useApp()
  // One chosen id for each level, with the level as key.
  const chosenIds = reactive<Record<number, number>>({})
  const opened = reactive(new Set<number>())
  // By the id of the second-level parent. An empty list counts as loaded too.
  const thirds = reactive(new Map<number, CategoryRecord[]>())

  function request(filter: CategoryFilter, page = 1) {
    const params = {
      shop_id: store.shop ? ownGoodsShopId(store.shop) : undefined,
      company_id: companyIdOf(store.shop),
      filter: 'miniapp',
      num: PAGE,
      page,
      ...filter,
    } as const
    return $ajax('/api/goods/category/list', params, { canNoToken: true, transfer: 'lower' })
  }

  const load = useLoad(
    async ({ wait }): Promise<CategoryRecord[]> => {
      // `allSettled` lets the load go on if one of the two requests fails; without a shop the tree
      // is just empty.
      await wait(Promise.allSettled([store.getProfile(), store.getShop()]))
      return store.shop ? ((await wait(request({ cat_level_list: '1,2' }))).data ?? []) : []
    },
    {
      done(list) {
        // A reload drops the unfolded rows and their third level, so these are fetched afresh.
        opened.clear()
        thirds.clear()
        const [first] = ofLevel(list, 1)
        // With one level only, the first category would itself be the final choice, so none is
        // preselected.
        if (first && depthOf(list) > 1) chosenIds[1] = first.cat_id
      },
    },
  )

  const all = computed(() => load.data ?? [])
  const depth = computed(() => depthOf(all.value))
  const isChosen = ({ cat_id, cat_level }: CategoryRecord) => chosenIds[cat_level ?? 1] === cat_id

  const loadThirds = useAction(
    async (_, parent_id: number) => {
      const { data } = await request({ cat_level_list: '3', parent_id }).promise()
      // Keeps only direct children of the requested parent, whatever else the answer holds.
      const below = (data ?? []).filter((third) => isSameId(third.parent_id, parent_id))
      thirds.set(parent_id, below)
    },
    { key: (parentId) => parentId },
  )

  function needThirds({ cat_id, third_cat_num }: CategoryRecord) {
    // Skips parents that have no third level and those already fetched.
    if (third_cat_num && !thirds.has(cat_id)) loadThirds(cat_id)
  }

  function tap(category: CategoryRecord) {
    const { cat_id, cat_level } = category
    chosenIds[cat_level ?? 1] = cat_id
    // Only a second-level row in a tree of three levels can unfold; elsewhere a tap just chooses.
    if (cat_level !== 2 || depth.value < 3) return
    // `delete` returns false if the row was closed, and only then is it opened.
    if (!opened.delete(cat_id)) opened.add(cat_id)
    needThirds(category)
  }

  async function requestThirds(root_parent_id: number) {
    const found: CategoryRecord[] = []
    // Goes on only while all pages so far were full: after 500 the second page is asked for, and
    // if that brings 120, 620 is not 1000 and the loop ends.
    for (let page = 1; found.length === (page - 1) * PAGE; page++) {
      const { data } = await request({ cat_level_list: '3', root_parent_id }, page).promise()
      if (!data?.length) break
      found.push(...data)
    }
    return found
  }

  /** A search needs the whole of the third level: it comes with a request for each category of the first. */
  const loadAll = useAction(
    (_, list: CategoryRecord[]) =>
      METHOD.requestControl(ofLevel(list, 1), undefined, async ({ cat_id: rootId }) => {
        // Second-level rows under this root whose third level exists but hasn't been fetched; rows
        // opened earlier are left alone.
        const missing = ofLevel(list, 2).filter(
          ({ cat_id, parent_id, third_cat_num }) =>
            third_cat_num && isSameId(parent_id, rootId) && !thirds.has(cat_id),
        )
        // Saves the request for a root with nothing to fetch.
        if (!missing.length) return
        const below = await requestThirds(rootId)
        // Each missing parent gets an entry, even an empty one, so that `needThirds` won't ask for
        // it again.
        for (const { cat_id } of missing)
          thirds.set(
            cat_id,
            below.filter(({ parent_id }) => isSameId(parent_id, cat_id)),
          )
      }),
    { key: (list) => list },
  )

  return {
    load,
    depth,
    opened,
    thirds,
    isChosen,
    tap,
    loadAll,
    isLoadingThirds: computed(() => loadThirds.busy || loadAll.busy),
    firsts: computed(() => ofLevel(all.value, 1)),
    seconds: computed(() =>
      ofLevel(all.value, 2).filter(({ parent_id }) => isSameId(parent_id, chosenIds[1])),
    ),
    /** Those of the deepest level that have come. */
    leaves: computed(() => ofLevel([all.value, ...thirds.values()].flat(), depth.value)),
  }
}

const ofLevel = (list: CategoryRecord[], level: number) => list.filter(({ cat_level }) => cat_level === level)

/**
 * The third level isn't in the first answer, so its presence is read from `third_cat_num` of the
 * second. One such row is enough to make the depth 3.
 */
function depthOf(list: CategoryRecord[]) {
  const seconds = ofLevel(list, 2)
  if (seconds.some(({ third_cat_num }) => third_cat_num)) return 3
  return seconds.length ? 2 : 1
}
