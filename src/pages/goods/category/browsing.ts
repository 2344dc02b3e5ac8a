import { computed, nextTick, type Ref, ref, shallowReactive, shallowRef } from 'vue'
import { companyIdOf, ownGoodsShopId } from '@/areas/shop/ownShop'
import type { Failure, Id } from '@/common/api'
import type { CategoryFilter, CategoryRecord, GoodsRecord } from '@/common/api/goods'
import { isSameId } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { type LoadTurn, useLoad } from '@/components/page/load'
import { branchesOf, childrenOf, hasThirdLevel, isTree } from './tree'

/** The categories of the shop, and the goods that run from one of them into the next. */
export function useBrowsing(pager: Readonly<Ref<PagerHandle<GoodsRecord> | null>>, action: Ref<string>) {
  const { store, warehouse, token, $ajax } = useApp()

  const categoryAllList = shallowRef<CategoryRecord[]>([])
  /** The third level by top category. Each is asked for once. */
  const categoryAllGrandson = shallowReactive(new Map<number, CategoryRecord[]>())
  /** The category whose goods came last; among the tiles, the selected one. */
  const cid = ref<number>()
  /** The marked one, with which the next load begins. */
  const cid_temp = ref<Id>()
  const list = shallowRef<GoodsRecord[]>([])
  const goods_name = ref('')
  /** Whose goods are listed, and at whose prices. */
  const readOffer = () =>
    [token.token, store.shop?.shop_id, warehouse.policy?.policyId, store.stock_type].join()
  let offer = ''

  const isSelect = () => action.value === 'select'
  /** Goods are picked for the user's own shop, whichever they are looking at. */
  const shopId = () => (isSelect() && store.shop ? ownGoodsShopId(store.shop) : store.shop?.shop_id)
  const hasMulti = computed(() => isTree(categoryAllList.value))
  const categoryList = computed(() => childrenOf(categoryAllList.value))
  const categoryChild = computed(() => {
    const top = categoryList.value.find(({ cat_id }) => isSameId(cat_id, cid.value))
    if (!top) return undefined
    const third = categoryAllGrandson.get(top.cat_id)
    // Those of the second level would move aside for it.
    const isComing = thirdLevel.pending && !third && hasThirdLevel(categoryAllList.value, top.cat_id)
    return {
      banner: top.banner,
      branches: isComing ? undefined : branchesOf(categoryAllList.value, top.cat_id, third),
    }
  })

  const askCategories = (filter: CategoryFilter) =>
    $ajax(
      '/api/goods/category/list',
      { company_id: companyIdOf(store.shop), filter: 'miniapp', num: 500, page: 1, ...filter },
      { canNoToken: true, transfer: 'lower', header: policyHeader(warehouse.policy) },
    )

  /** Without it the second level stands as plain tiles. */
  const thirdLevel = useLoad(
    async ({ wait }) => {
      const top = cid.value
      if (!top || categoryAllGrandson.has(top) || !hasThirdLevel(categoryAllList.value, top)) return
      const filter = { shop_id: shopId(), cat_level_list: '3', root_parent_id: top }
      categoryAllGrandson.set(top, (await wait(askCategories(filter))).data ?? [])
    },
    { on: 'call' },
  )

  function loadGoods({ concat = false } = {}) {
    offer = readOffer()
    const { shop, companyType, stock_type } = store
    if (hasMulti.value || !shop || !(goods_name.value || cid.value)) return pager.value?.empty()
    const parm = {
      shop_id: shopId(),
      ...(goods_name.value ? { goods_name: goods_name.value } : { cat_id: cid.value }),
      ...(isSelect() && { read: 'company' }),
    }
    const manner = { n: 1, concat, canNoToken: true, noAlert: true, transfer: 'lower' } as const
    if (companyType !== 'dealer') pager.value?.init({ ...manner, url: '/api/goods/list', parm })
    else {
      pager.value?.init({
        ...manner,
        url: '/api/sell/goods/list',
        parm: { ...parm, stock_type: stock_type || undefined },
        header: policyHeader(warehouse.policy),
      })
    }
  }

  async function loadCategories({ wait }: LoadTurn) {
    const { shop_id } = await wait(store.getShop())
    await wait(warehouse.requirePolicy())
    if (store.mine.warehouse.hasPolicy && !warehouse.policyList?.length) return []
    const filter = { shop_id: isSelect() ? undefined : shop_id, cat_level_list: '1,2' }
    return (await wait(askCategories(filter))).data ?? []
  }

  /** The page's end, which is told only once, was reached while the categories were on their way. */
  let isAtEnd = false

  const categories = useLoad(
    async (turn) => {
      isAtEnd = false
      const mayStay = () => !turn.isForced && list.value.length > 0 && offer === readOffer()
      try {
        categoryAllList.value = await loadCategories(turn)
      } catch (failure) {
        if (!mayStay()) showFailure(failure ?? undefined)
        else if (isAtEnd) loadNext()
        return
      }
      const isListed = categoryList.value.some(({ cat_id }) => isSameId(cat_id, cid.value))
      if (mayStay() && (isListed || goods_name.value)) {
        pager.value?.reload().done(async () => {
          await nextTick()
          if (isAtEnd) loadNext()
        })
        return
      }
      const marked = categoryList.value.find(({ cat_id }) => isSameId(cat_id, cid_temp.value))
      select((marked ?? categoryList.value[0])?.cat_id)
    },
    { on: 'call' },
  )

  function showFailure(failure?: Partial<Failure>) {
    pager.value?.empty()
    pager.value?.fail(categories.retry, failure?.msg)
  }

  function select(catId: number | undefined) {
    cid.value = catId
    cid_temp.value = catId
    if (hasMulti.value) thirdLevel.reload()
    loadGoods()
  }

  /** For another stock or pool: the goods that are held are of no use meanwhile. */
  function restart() {
    if (!pager.value) return
    pager.value.empty()
    pager.value.loading = true
    categories.reload()
  }

  function search(word: string) {
    goods_name.value = word
    cid_temp.value = cid.value
    loadGoods()
  }

  function goOn() {
    isAtEnd = categories.pending
    if (!isAtEnd) loadNext()
  }

  /** A category gives way to the next only when all of it has come. */
  function loadNext() {
    const goods = pager.value
    if (hasMulti.value || !cid.value || !goods || goods.loading || goods.merror) return
    if (goods.hasmore) return void goods.next()
    const next =
      categoryList.value[categoryList.value.findIndex(({ cat_id }) => isSameId(cat_id, cid.value)) + 1]
    if (goods_name.value || !next) return
    cid.value = next.cat_id
    loadGoods({ concat: true })
  }

  return {
    list,
    goods_name,
    cid_temp,
    hasMulti,
    categoryList,
    categoryChild,
    reload: categories.reload,
    retry: categories.retry,
    restart,
    select,
    search,
    goOn,
  }
}
