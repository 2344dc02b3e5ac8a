import { computed, type Ref, ref, shallowRef } from 'vue'
import { stockNow } from '@/areas/inventory/stockNow'
import { categoriesBelow } from '@/areas/shelf/categories'
import type { Failure } from '@/common/api'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { useLoad } from '@/components/page/load'
import { sendingShop } from '../transfer/handOver'
import { type SheetGoods, toLine, withStock } from './lines'
import type { SheetMode } from './modes'

/** The working shop's goods, by category and search. */
export function useShopGoods(mode: SheetMode, pager: Readonly<Ref<PagerHandle<SheetGoods> | null>>) {
  const { store, $ajax } = useApp()
  const isDealer = () => store.companyType === 'dealer'
  const workingShop = () =>
    mode.kind === 'transfer'
      ? sendingShop(store)
      : (store.shop?.my_shop ?? (isDealer() ? store.userInfo?.shop : undefined))

  const loaded = shallowRef<SheetGoods[]>([])
  const total = ref<number>()
  const search = ref('')
  const firstId = ref<number>()
  const secondId = ref<number>()

  const categories = useLoad(
    () => {
      const { shop_id, company_id } = workingShop() ?? {}
      const levels = { filter: 'miniapp', num: 500, page: 1, cat_level_list: '1,2' } as const
      return $ajax('/api/goods/category/list', { shop_id, company_id, ...levels }, { canNoToken: true })
    },
    { on: 'call' },
  )
  const below = (catId?: number) => categoriesBelow(categories.data ?? [], catId)
  const firsts = computed(() => [{ catId: undefined, catName: '全部' }, ...below(0)])
  const seconds = computed(() => (firstId.value ? below(firstId.value) : []))

  const shelf = () =>
    ({
      needSpecs: true,
      stock_type: 'local',
      is_agent: isDealer() ? 1 : undefined,
      shop_id: workingShop()?.shop_id,
    }) as const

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
      fn: (rows) => rows.map((row) => toLine(mode, row)),
      n,
      done({ page }) {
        total.value = page?.total ?? 0
      },
    })

  /** The lines with the shop's stock of this moment. */
  async function renew(lines: SheetGoods[]) {
    const found = await stockNow($ajax, lines, shelf())
    return lines.map((line) => withStock(mode, line, found.get(String(line.goodsId))))
  }

  function restart() {
    loaded.value = []
    load(1)
  }

  async function show(withGoods: () => boolean) {
    await store.getProfile().catch(() => {})
    try {
      await store.getShop()
    } catch (failure) {
      return pager.value?.fail(() => show(withGoods), (failure as Failure | undefined)?.msg)
    }
    if (workingShop()) categories.reload()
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
    load,
    restart,
    renew,
    show,
    retryCategories: () => categories.failure && categories.retry(),
    chooseFirst(catId?: number) {
      firstId.value = catId
      secondId.value = seconds.value[0]?.catId
      restart()
    },
    find({ name }: { name: string }) {
      search.value = name
      restart()
    },
  }
}
