/*
 * Turns a search text into a paged request for goods, notes or series, and keeps the history of
 * such texts for each kind. SEARCHES picks the function by kind; each of them starts the given
 * pager with its own address and parameters, and goods rows are priced on their way to the list.
 * The history lives in a ref and in platform storage, and add and clear change both.
 */
import { ref } from 'vue'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { CommunityNote } from '@/common/api/content/notes'
import type { ContentSeries } from '@/common/api/content/search'
import type { GoodsRecord } from '@/common/api/goods'
import type { GoodsCard } from '@/common/filters/goods'
import { getNum, getYuan } from '@/common/filters/money'
import type { RootStore } from '@/common/store/types'
import type { PagerHandle } from '@/components/list/pager'
import { platform } from '@/platform'

export type SearchRow = GoodsCard | CommunityNote | ContentSeries

const SHOWN_HISTORY = 20
const MANNER = { pagenum: 25, ...QUIET_PUBLIC }

/** The topic that a text names, as "#旅行#" and "# 旅行 #" do. */
export const topicOf = (text: string) => text.match(/^# ?(.*?) ?#$/)?.[1]

/** The grid prices only the goods that have specs. */
function withPrice(goods: GoodsRecord): GoodsCard {
  // The first spec's price wins even when it is 0, as only null or undefined falls through to the
  // price of the goods.
  const [_price_int, _price_dec] = getNum(getYuan(goods.spec?.[0]?.price ?? goods.price))
  return { ...goods, _price_int, _price_dec, _earn: getYuan(goods.profit) }
}

type Pager = PagerHandle<SearchRow>

function searchGoods(pager: Pager, goods_name: string, { shop, companyType }: RootStore) {
  const parm = { shop_id: shop?.shop_id, goods_name }
  const manner = { ...MANNER, fn: (rows: GoodsRecord[]) => rows.map(withPrice) }
  return companyType === 'dealer'
    ? pager.init({ ...manner, url: '/api/sell/goods/list', parm: { ...parm, stock_type: 'all' } })
    : pager.init({ ...manner, url: '/api/goods/list', parm })
}

function searchNotes(pager: Pager, title: string) {
  // Empty text starts no request here, while goods and series ask with it too.
  if (!title) return undefined
  const topic = topicOf(title)
  // For "# 旅行 #" the topic 旅行 goes out with an empty title; plain text goes out as the title
  // alone.
  const wanted = topic === undefined ? { title } : { title: '', topic }
  return pager.init({
    ...MANNER,
    url: '/api/moment/search',
    parm: { type: 'recommendZone', showArticle: 1, ...wanted },
  })
}

const searchSeries = (pager: Pager, title: string) =>
  pager.init({
    ...MANNER,
    url: '/api/moment2/content/series/list',
    parm: { content_type: 'brand_moment', title },
  })

type Search = (
  pager: Pager,
  text: string,
  store: RootStore,
) => { done(then: (answer: { data: SearchRow[] | null }) => void): unknown } | undefined

/** Each begins the list of its kind, if there is anything to ask. */
export const SEARCHES = new Map<string, Search>([
  ['goods', searchGoods],
  ['community', searchNotes],
  ['series', searchSeries],
])

/** What the user has searched for in one kind of content, the newest first. */
export function useSearchHistory(kind: string) {
  const key = `${kind}_hs`
  const kept = platform.storage.get<unknown>(key)
  // The limit applies on reading only, so storage can hold more texts than a new page takes up.
  // Anything stored that isn't an array counts as no history.
  const texts = ref<string[]>(Array.isArray(kept) ? kept.slice(0, SHOWN_HISTORY) : [])

  return {
    texts,
    add(text: string) {
      // A repeated text moves to the front instead of standing twice: adding 茶 to 梨, 茶 gives 茶, 梨.
      texts.value = [text, ...texts.value.filter((earlier) => earlier !== text)]
      platform.storage.set(key, [...texts.value])
    },
    clear() {
      platform.storage.remove(key)
      texts.value = []
    },
  }
}
