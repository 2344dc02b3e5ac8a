/*
 * Opens the category page against canned answers and drives it with page events and taps, as the
 * platform and a user would. `answers` maps an address to its answer or to a function that makes
 * one per request, and `sentTo` gives the parameters that were sent to an address. The tests wait
 * for a visible result before the next event, because many of them depend on what is still on its
 * way at that moment.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import { namedGoods, openInShop, textsOf } from '../../../tests/support/shopping'
import Categories from './index.vue'

const LIST = '/api/goods/list'
const CATEGORIES = '/api/goods/category/list'
/**
 * `num` is what matters in the overrides: a category with 0 is passed over, both in the run
 * through the lists and among the tiles.
 */
const category = (catId: number, more = {}) => ({
  catId,
  catName: `类${catId}`,
  parentId: 0,
  num: 9,
  ...more,
})

it('skips nothing of a category whose first page is on its way or has failed', async () => {
  let isDown = true
  const { page, sentTo, element } = openInShop(Categories, '/pages/goods/index?rcid=4', {
    answers: {
      [CATEGORIES]: { data: [category(1), category(4, { num: 0 }), category(2), category(3)] },
      // Only category 2 fails, and only until `isDown` is cleared, so the retry can succeed.
      [LIST]: ({ params }) =>
        Number(params.cat_id) === 2 && isDown
          ? { code: 1, msg: '繁忙' }
          : { data: namedGoods(Number(params.cat_id)), page: { total: 1 } },
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('END'))
  emit(page, 'onReachBottom')
  // The second event comes while the first page of category 2 is still on its way, and must not
  // move on to category 3.
  emit(page, 'onReachBottom')
  await vi.waitFor(() => expect(element.textContent).toContain('繁忙'))
  // After the failure, reaching the bottom may neither skip ahead nor ask again. The tap on the
  // pager line is what retries.
  emit(page, 'onReachBottom')
  isDown = false
  element.querySelector<HTMLElement>('.pager-line')?.click()
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品1', '商品2']))
  // The two requests for 2 are the failed one and the retry. A 3 here would mean that category 2
  // had been skipped.
  expect(sentTo(LIST).map(({ cat_id }) => Number(cat_id))).toEqual([1, 2, 2])
})

it('keeps the categories that were run through, until somebody else looks at them', async () => {
  const { page, services, element } = openInShop(Categories, '/pages/goods/index', {
    answers: {
      [CATEGORIES]: { data: [category(1), category(2)] },
      [LIST]: ({ params }) => ({ data: namedGoods(Number(params.cat_id)), page: { total: 1 } }),
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('END'))
  emit(page, 'onReachBottom')
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品1', '商品2']))
  emit(page, 'onShow')
  // The names are already right, so a `waitFor` would pass at once. The pause leaves time for a
  // wrongful reset to show.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(textsOf('.name')).toEqual(['商品1', '商品2'])
  // Another token stands for another user: the list starts over with category 1 alone.
  services.token.set('another')
  emit(page, 'onShow')
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品1']))
})

it('goes on into the next category when the end was reached while the categories were renewed', async () => {
  let isSlow = false
  const { page, element, sentTo } = openInShop(Categories, '/pages/goods/index', {
    answers: {
      // The first answer comes at once; the renewal takes 50 ms, which leaves a gap for the bottom
      // to be reached in.
      [CATEGORIES]: async () => {
        if (isSlow) await new Promise((resolve) => setTimeout(resolve, 50))
        return { data: [category(1), category(2)] }
      },
      [LIST]: ({ params }) => ({ data: namedGoods(Number(params.cat_id)), page: { total: 1 } }),
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('END'))
  isSlow = true
  emit(page, 'onShow')
  // Without this wait the event could come before the renewal has begun, and the test would miss
  // its case.
  await vi.waitFor(() => expect(sentTo(CATEGORIES)).toHaveLength(2))
  emit(page, 'onReachBottom')
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品1', '商品2']))
})

it("the former pool's goods are gone as soon as another is chosen", async () => {
  const pool = (policyId: number) => ({ policyId, policyName: `政策${policyId}`, policyEnable: 1 })
  const { element } = openInShop(Categories, '/pages/goods/index', {
    purpose: 'dealer',
    mine: { warehouse: { hasPolicy: 1 } },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1 } },
      '/api/policy/bank/allaccount': { data: { policyList: [pool(1), pool(2)] } },
      [CATEGORIES]: { data: [category(1)] },
      '/api/sell/goods/list': { data: namedGoods(1) },
    },
  })
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品1']))
  tapIn(element, '政策1')
  await nextTick()
  // Looks in the whole body, so a choice that is drawn outside the page's element is found too.
  tapIn(document.body, '政策2')
  await nextTick()
  // Checked after a single tick, because both pools answer with the same goods: once the new
  // answer is in, the old list and the new one look alike.
  expect(textsOf('.name')).toEqual([])
})

it('asks once for the third level, which moves no tiles aside, and for no goods', async () => {
  let early: string[] | undefined
  const { page, sentTo } = openInShop(Categories, '/pages/goods/index', {
    answers: {
      // Without `root_parent_id` the first two levels are asked for, with it the third.
      [CATEGORIES]: async ({ params }) => {
        if (!params.root_parent_id)
          return {
            data: [
              category(1, { parentId: '0' }),
              category(11, { parentId: '1', thirdCatNum: 2 }),
              category(12, { parentId: '1' }),
            ],
          }
        await new Promise((resolve) => setTimeout(resolve, 20))
        // Taken just before the third level is answered. Tiles that were already shown would be
        // pushed aside when 类111 takes the place of its parent 11.
        early = textsOf('.tiles button')
        return { data: [category(111, { parentId: '11' }), category(112, { parentId: '11', num: 0 })] }
      },
    },
  })
  await vi.waitFor(() => expect(textsOf('.tiles button')).toEqual(['类111', '类12']))
  // `early` starts undefined, so this also proves that the third level was asked for.
  expect(early).toEqual([])
  // Set by hand, as the pull itself is not simulated; the page has to clear it when the refresh is
  // done.
  page.state.refreshing = true
  emit(page, 'onPullDownRefresh')
  await vi.waitFor(() => expect(page.state.refreshing).toBe(false))
  // The refresh asks for the first two levels again, but not for the third.
  expect(sentTo(CATEGORIES).map(({ cat_level_list }) => cat_level_list)).toEqual(['1,2', '3', '1,2'])
  expect(sentTo(LIST)).toEqual([])
})

it('an owner picks goods for their own shop, while looking at another', async () => {
  const { sentTo, services } = openInShop(Categories, '/pages/goods/index?action=select', {
    purpose: 'agent',
    answers: { [CATEGORIES]: { data: [category(1)] } },
  })
  services.store.shop = { shop_id: 1, my_shop: { shop_id: 2 } }
  // Shop 1 is the one being looked at and 2 the user's own. The lengths must match as well, so an
  // extra request for shop 1 would fail this.
  await vi.waitFor(() => expect(sentTo(LIST)).toMatchObject([{ shop_id: '2', read: 'company' }]))
})

it('a dealer who has risen meanwhile finds the rules of the new level on coming back', async () => {
  let level = 3
  const { page, services } = openInShop(Categories, '/pages/goods/index', {
    purpose: 'dealer',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': () => ({ data: { activated: 1, level } }),
    },
  })
  await vi.waitFor(() => expect(services.store.level).toBe(3))
  // A lower number is a higher level. The answer is a function, so the next request reads the new
  // value.
  level = 2
  emit(page, 'onShow')
  await vi.waitFor(() => expect(services.store.level).toBe(2))
})

it('asks for nothing where pools are needed and the user has none', async () => {
  const { sentTo, element } = openInShop(Categories, '/pages/goods/index', {
    purpose: 'dealer',
    mine: { warehouse: { hasPolicy: 1 } },
    answers: { '/api/policy/bank/allaccount': { data: { policyList: [] } } },
  })
  // Waits until the page has settled on its empty text; checked earlier, the lack of requests
  // would prove nothing.
  await vi.waitFor(() => expect(element.textContent).toContain('再逛逛其他的吧～'))
  expect(sentTo(CATEGORIES)).toEqual([])
})

it('a card offers no quantity that another phone has taken out of the cart, once that was refused', async () => {
  const spec = { spec_id: 11, price: 5000, n_available: 5 }
  const goods = { goods_id: 1, shop_id: 9, goods_name: '茶', allow_cart: 1, spec: [spec] }
  // The cart holds two pieces of the spec on the card, matched by the same goods, shop and spec
  // ids.
  const lines = [{ id: 3, goods_id: 1, shop_id: 9, head: [], num: 2, spec }]
  const { element } = openInShop(Categories, '/pages/goods/index', {
    mine: { category: { addNumberToCart: 1 } },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      [CATEGORIES]: { data: [category(1)] },
      [LIST]: { data: [goods] },
      '/api/goods/detail': { data: goods },
      '/api/cart/goods/list': () => ({ data: [...lines] }),
      '/api/cart/goods/update': { code: 404, msg: '购物车中没有该商品' },
    },
  })
  const plus = () => element.querySelector<HTMLElement>('.cover [aria-label=增加]')
  await vi.waitUntil(plus)
  // Empties the cart behind the page's back, as another phone would. The list is copied for each
  // answer, so what the page already holds stays as it was.
  lines.pop()
  plus()?.click()
  // The refused update has to make the card drop its stale quantity of 2 and go back to the lone
  // button.
  await vi.waitFor(() => expect(element.querySelector('.direct-add .alone')).toBeTruthy())
})
