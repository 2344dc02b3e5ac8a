/*
 * Supplies the stock sheet with the working shop's goods and the categories to filter them by.
 * `show` has to run first: it gets the profile and the shop, from which every later request takes
 * its shop id, and then starts the categories and, if wanted, the list. The category and search
 * refs feed the parameters of `load`, so a new choice sets them before it restarts the list. Rows
 * become sheet lines on their way into the pager, and `renew` brings lines picked earlier up to
 * the present stock.
 */
import { computed, type Ref, ref, shallowRef } from 'vue'
import { stockNow } from '@/areas/inventory/stockNow'
import { categoriesBelow } from '@/areas/shelf/categories'
import type { Failure, Id } from '@/common/api'
import type { CategoryFilter } from '@/common/api/goods'
import { useApp } from '@/common/services'
import type { RootStore } from '@/common/store/types'
import type { PagerHandle } from '@/components/list/pager'
import { useLoad } from '@/components/page/load'
import { sendingShop } from '../transfer/handOver'
import { type SheetGoods, toLine, withStock } from './lines'
import type { SheetMode } from './modes'

/** What a shop has itself, and not in the cloud. */
export const shelfOf = ({ companyType }: RootStore, shop_id?: Id) =>
  ({
    needSpecs: true,
    stock_type: 'local',
    is_agent: companyType === 'dealer' ? 1 : undefined,
    shop_id,
  }) as const

/** The working shop's goods, by category and search. */
export function useShopGoods(mode: SheetMode, pager: Readonly<Ref<PagerHandle<SheetGoods> | null>>) {
  const { store, $ajax } = useApp()
  // The order matters for a dealer who has both shops: a transfer leaves from the one in
  // `userInfo`, while a count or batch works on `my_shop` and takes the other only if there is
  // none.
  const workingShop = () =>
    mode.kind === 'transfer'
      ? sendingShop(store)
      : (store.shop?.my_shop ?? (store.companyType === 'dealer' ? store.userInfo?.shop : undefined))

  // Shallow, so a change shows only when a new array is assigned, not when one is pushed to.
  const loaded = shallowRef<SheetGoods[]>([])
  const total = ref<number>()
  const search = ref('')
  const firstId = ref<number>()
  const secondId = ref<number>()

  // `wanted` is spread last, so it can override the defaults. One page of 500 is asked for, and no
  // further page follows.
  function askCategories(wanted: CategoryFilter) {
    const { shop_id, company_id } = workingShop() ?? {}
    const all = { shop_id, company_id, filter: 'miniapp', num: 500, page: 1 } as const
    return $ajax('/api/goods/category/list', { ...all, ...wanted }, { canNoToken: true })
  }

  const categories = useLoad(() => askCategories({ cat_level_list: '1,2' }), { on: 'call' })
  const below = (catId?: number) => categoriesBelow(categories.data ?? [], catId)
  const firsts = computed(() => [{ catId: undefined, catName: '全部' }, ...below(0)])
  const seconds = computed(() => (firstId.value ? below(firstId.value) : []))

  /** Below the chosen one of the first level. All three levels might not fit into one answer. */
  const thirds = useLoad(
    async ({ wait }) => {
      // Saves the request when no category of the second level has any below it. The empty list
      // still counts as known, so `catIds` can be built.
      if (!seconds.value.some(({ thirdCatNum }) => thirdCatNum)) return []
      const { data } = await wait(askCategories({ cat_level_list: '3', root_parent_id: firstId.value }))
      return data ?? []
    },
    { on: 'call' },
  )
  /** All within the chosen one. None while "全部" is chosen, and until they are known. */
  const catIds = computed(() =>
    firstId.value && thirds.data
      ? [firstId.value, ...[...seconds.value, ...thirds.data].map(({ catId }) => catId)]
      : undefined,
  )

  const shelf = () => shelfOf(store, workingShop()?.shop_id)

  /** Without a page: those seen so far. */
  const load = (n?: number) =>
    pager.value?.init({
      url: '/api/shop/goods/list',
      parm: {
        ...shelf(),
        state: 'in_sale',
        name_barcode: search.value || undefined,
        cat_id: secondId.value ?? firstId.value,
      },
      // The pager holds finished lines: in a count each number starts at the stock, in the other
      // modes at 0.
      fn: (rows) => rows.map((row) => toLine(mode, row)),
      n,
      done({ page }) {
        total.value = page?.total ?? 0
      },
    })

  /** The lines with the shop's stock of this moment. */
  async function renew(lines: SheetGoods[]) {
    // The map has string keys, hence `String` below. A line that isn't found keeps its specs and
    // numbers, and is only confirmed again.
    const found = await stockNow($ajax, lines, shelf())
    return lines.map((line) => withStock(mode, line, found.get(String(line.goodsId))))
  }

  function restart() {
    // Emptied before the request, so that goods of the former filter don't stand under the new
    // one.
    loaded.value = []
    load(1)
  }

  async function show(withGoods: () => boolean) {
    // A failed profile doesn't stop the page, but a failed shop does: the pager then shows the
    // failure, and its retry runs the whole of `show` again.
    await store.getProfile().catch(() => {})
    try {
      await store.getShop()
    } catch (failure) {
      return pager.value?.fail(() => show(withGoods), (failure as Failure | undefined)?.msg)
    }
    // The third level waits for the first two, because it reads `seconds`, which comes from their
    // answer. Nothing here is awaited, so the goods don't wait for the categories.
    if (workingShop()) categories.reload().then(thirds.reload)
    // Asked only now, after the waiting, so the answer is that of the present moment.
    if (withGoods()) load()
  }

  return {
    loaded,
    total,
    search,
    firsts,
    firstId,
    seconds,
    secondId,
    catIds,
    shelf,
    load,
    restart,
    renew,
    show,
    async retryCategories() {
      if (categories.failure) await categories.retry()
      if (thirds.failure) thirds.retry()
    },
    chooseFirst(catId?: number) {
      firstId.value = catId
      // `seconds` is computed from `firstId`, so it must be read after the line above. Without a
      // second level this is undefined, and `load` falls back to the first; with "全部" both are
      // undefined, and no category is sent.
      secondId.value = seconds.value[0]?.catId
      thirds.restart()
      restart()
    },
    find({ name }: { name: string }) {
      search.value = name
      restart()
    },
  }
}
