/*
 * Drives the mounted cart page as a buyer would, by taps on its texts, against prepared answers to
 * its requests. `open` mounts it with default answers that a test can override, and `pass` lets
 * time go by on a faked clock. What comes of it is read in three places: the total on the page,
 * the requests sent, and `store.nowList`, which holds what goes on to checkout and must stay empty
 * while something stops the buyer. Prices are given in fen and shown in yuan.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { CartLine } from '@/common/api/cart'
import type { MineConfig } from '@/common/api/home'
import type { MarketActivity } from '@/common/api/market'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/services'
import { openInShop, runningDiscount, textsOf } from '../../../tests/support/shopping'
import Cart from './index.vue'

// With the clock faked, promotions that begin or end minutes later and answers that take half a
// second are reached without waiting.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const DETAILS = '/api/goods/market/batch_detail'
const DOWN = { code: 500, msg: '系统繁忙' }

/**
 * The tier is 5000, so one piece of an ordinary line reaches it.
 */
const swap: MarketActivity = {
  market_id: 7,
  market_type: 'present_gap',
  market_state: 1,
  reduction: { minus_type: 'AMT_DISCOUNT', off_rate_map: { 5000: 0 } },
}
/**
 * The answer about the same promotion 7, with its fields in camel case, unlike the cart's own. The
 * add-on goods costs 590 instead of 2900 and is taken without a tap because of `autoSelect`: it
 * shows as 5.90 in the totals.
 */
const swapDetail = {
  marketId: 7,
  marketType: 'present_gap' as const,
  autoSelect: true,
  reduction: { minusType: 'AMT_DISCOUNT' as const, offRateMap: { 5000: 0 }, swapGoods: [{ specId: 90 }] },
  swapGoods: [{ goodsId: 9, goodsName: '帆布袋', spec: { specId: 90, price: 2900, swapPrice: 590 } }],
}
/**
 * Keeps the id 7 and the state of `swap`, but has a `reduction` of its own.
 */
const gift: MarketActivity = {
  ...swap,
  market_type: 'present',
  reduction: { minus_type: 'AMT_DISCOUNT', present_map: { 5000: [] } },
}
/** With the gifts 8 and 9. */
const giftDetail = (more?: object) => ({
  marketId: 7,
  marketType: 'present' as const,
  reduction: {
    minusType: 'AMT_DISCOUNT' as const,
    presentMap: { 5000: [8, 9].map((id) => ({ specId: id * 10, num: 1 })) },
  },
  presentGoodsMap: { 5000: [8, 9].map((id) => ({ goodsId: id, spec: { specId: id * 10, nAvailable: 5 } })) },
  ...more,
})
/**
 * Two pieces at 50.00 make 100.00, and 3 are in stock, so a `num` of 4 can't be bought. A `spec`
 * in `more` replaces the whole one, its stock included.
 */
const line = (id: number, more?: Partial<CartLine>): CartLine => ({
  id,
  goods_id: id,
  goods_name: `商品${id}`,
  shop_id: 1,
  head: [],
  goods_state: 1,
  num: 2,
  spec: { spec_id: id * 10, price: 5000, n_available: 3 },
  ...more,
})

/**
 * The test's own answers are spread last, so they win over the defaults.
 */
async function open(lines: CartLine[], answers?: Answers, mine?: MineConfig) {
  const page = openInShop(Cart, '/pages/cart/index', {
    mine,
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001', invitor_user_id: 2 } } },
      '/api/cart/goods/list': { data: lines },
      '/api/cart/goods/remove': {},
      [DETAILS]: { data: [swapDetail] },
      ...answers,
    },
  })
  // The first requests must be answered before there are lines to tap.
  await pass()
  // `total` is a function because the text has to be read afresh after each step.
  return { ...page, store: page.services.store, total: () => textsOf('.bar-total .price')[0] }
}

test('sums the lines that can be bought, and their add-on goods', async () => {
  const { total } = await open([line(1, { common_market: swap }), line(2, { num: 4 }), line(3, { num: 1 })])
  await tapText('全选')
  expect(total()).toBe('155.90')
  await tapText('全选')
  expect(total()).toBe('0.00')
})

test('an add-on goods that was taken out stays out, whatever is ticked next', async () => {
  const { element, total } = await open(
    [line(1, { common_market: swap }), line(2, { common_market: swap }), line(3, { num: 1 })],
    {
      [DETAILS]: { data: [{ ...swapDetail, reduction: { ...swapDetail.reduction, isLoop: true } }] },
    },
  )
  const tick = async (at: number) => {
    element.querySelectorAll<HTMLElement>('.cart-line')[at]?.click()
    await pass()
  }
  await tick(0)
  expect(total()).toBe('111.80')
  element.querySelector<HTMLElement>('.taken [aria-label=减少]')?.click()
  await pass()
  expect(total()).toBe('105.90')
  await tick(1)
  expect(total()).toBe('205.90')
  await tick(0)
  await tick(0)
  await tick(2)
  expect(total()).toBe('255.90')
})

test('a discount that ends while the cart is open is summed no longer', async () => {
  const { total } = await open([line(1, { common_market: runningDiscount(10, 4000) })])
  await tapText('全选')
  expect(total()).toBe('80.00')
  // Goes one second past ten minutes, and the two pieces cost 50.00 again instead of 40.00.
  await pass(601_000)
  expect(total()).toBe('100.00')
})

// Each change waits 500 ms for its answer. The minus tapped meanwhile is dropped, and the checkout
// gets the 3 pieces that the plus has made. What is sent is the difference, `1`, not the new
// quantity.
test('sends one quantity of a line at a time, and settles only once it is answered', async () => {
  const { store, sentTo } = await open([line(1)], {
    '/api/cart/goods/update': () => new Promise((resolve) => setTimeout(resolve, 500, {})),
  })
  for (const text of ['增加', '减少', '去结算']) await tapText(text)
  // Outlasts the 500 ms, so that the waiting settlement can go through.
  await pass(1000)
  expect(sentTo('/api/cart/goods/update')).toMatchObject([{ num: '1' }])
  expect(store.nowList).toMatchObject([{ goods_id: 1, num: 3 }])
})

// While the details fail, settling is refused rather than done without the add-on, and the next
// attempt asks anew.
test('asks again for promotions that have failed, and keeps them until an order', async () => {
  let isDown = true
  const { store, feedback, sentTo } = await open([line(1, { common_market: swap })], {
    [DETAILS]: () => (isDown ? DOWN : { data: [swapDetail] }),
  })
  await tapText('全选')
  await tapText('去结算')
  expect(feedback.toast).toHaveBeenLastCalledWith('服务繁忙，请稍后再试')
  expect(store.nowList).toEqual([])
  isDown = false
  await tapText('去结算')
  expect(store.nowList).toMatchObject([{ goods_id: 1 }, { goods_id: 9, is_present: true }])

  await tapText('全选')
  await tapText('全选')
  // Three requests so far, the failed ones included: ticking off and on adds none. An order makes
  // the cart forget what it knew, so the next tick asks a fourth time.
  expect(sentTo(DETAILS)).toHaveLength(3)
  store.emmit.fire('order')
  await tapText('全选')
  await tapText('全选')
  expect(sentTo(DETAILS)).toHaveLength(4)
})

test('a promotion that is known follows its lines while another one fails', async () => {
  const other = line(2, { common_market: { ...swap, market_id: 8 } })
  const { store, element, total } = await open([line(1, { common_market: swap }), other], {
    // Promotion 7 is answered only if asked for alone; a request that names 8 as well fails as a
    // whole.
    [DETAILS]: ({ params }) => (String(params.market_list) === '7' ? { data: [swapDetail] } : DOWN),
  })
  element.querySelector<HTMLElement>('.cart-line')?.click()
  await pass()
  expect(total()).toBe('105.90')
  await tapText('全选')
  Object.assign(store.cartList[0]?.spec ?? {}, { price: 1000 })
  await pass()
  expect(total()).toBe('120.00')
})

test('removes only the lines that have reached the favourites', async () => {
  const { store, feedback, sentTo } = await open([line(1), line(2), { ...line(1), id: 3 }], {
    '/api/goods/collection': ({ params }) => (Number(params.goods_id) === 1 ? {} : DOWN),
  })
  for (const text of ['编辑', '全选', '移入收藏', '确认']) await tapText(text)
  expect(store.cartList.map(({ id }) => id)).toEqual([2])
  expect(feedback.toast).toHaveBeenLastCalledWith('1种商品移入收藏失败，请重试')
  expect(sentTo('/api/goods/collection')).toHaveLength(2)
})

// The pools are asked for first. If they fail, the list of the cart isn't even requested.
test('shows a failure, not the ordinary cart, when the pools are not to be had', async () => {
  const mine = { warehouse: { hasPolicy: true } }
  const { element, sentTo } = await open([line(1)], { '/api/policy/bank/allaccount': DOWN }, mine)
  expect(element.querySelector('[role="alert"]')?.textContent).toContain('系统繁忙')
  expect(sentTo('/api/cart/goods/list')).toEqual([])
})

// The server turns goods 1 into spec 20 and changes the cart along with it, so the next list
// already has the new line. Nothing is settled before the user confirms the message.
test('settles what the server has made of the lines, once the user has been told', async () => {
  let lines = [line(1, { num: 3 }), line(3)]
  const { store, element } = await open([], {
    '/api/cart/goods/list': () => ({ data: lines }),
    '/api/goods/spec/transform': () => {
      lines = [line(2, { num: 3 }), line(3)]
      return { data: { goodsList: [{ goodsId: 1 }], specListForSettle: [{ specId: 20, num: 1 }] } }
    },
  })
  element.querySelector<HTMLElement>('.cart-line')?.click()
  await tapText('去结算')
  expect(store.nowList).toEqual([])
  await tapText('知道了')
  expect(store.nowList).toMatchObject([{ spec_id: 20, num: 1 }])
})

function typeQuantity(element: HTMLElement, num: string) {
  const field = element.querySelector('input') as HTMLInputElement
  field.value = num
  field.dispatchEvent(new Event('input'))
  field.dispatchEvent(new Event('blur'))
}

describe('a quantity just typed that is', () => {
  // Both type 5 where 3 are in stock. In the second case the server agrees, so the message has to
  // come from the page's own look at the stock.
  const CASES: [string, Answers['/api/cart/goods/update'], string][] = [
    ['refused', DOWN, '系统繁忙'],
    ['more than there is', {}, '库存只剩3件'],
  ]

  test.each(CASES)('%s keeps the buyer in the cart', async (_, answer, told) => {
    const { store, element, feedback } = await open([line(1), line(2)], { '/api/cart/goods/update': answer })
    await tapText('全选')
    typeQuantity(element, '5')
    await tapText('去结算')
    expect(feedback.toast).toHaveBeenLastCalledWith(told)
    expect(store.nowList).toEqual([])
  })

  // The quantity of a line about to be deleted no longer matters, so its failure must not hold up
  // the deletion.
  test.each(CASES)('%s keeps no line from being deleted', async (_, answer) => {
    const { element, sentTo } = await open([line(1), line(2)], { '/api/cart/goods/update': answer })
    await tapText('编辑')
    element.querySelector<HTMLElement>('.cart-line')?.click()
    typeQuantity(element, '5')
    for (const text of ['删除', '确认']) await tapText(text)
    expect(sentTo('/api/cart/goods/remove')).toMatchObject([{ ids: '1' }])
  })
})

test('a promotion that is yet to begin is told by its plain rule, and counts once it has begun', async () => {
  const begin = Date.now() / 1000 + 60
  const { total } = await open([], {
    '/api/cart/goods/list': () => {
      // The state is worked out at each request, so a list fetched after the minute says that the
      // promotion runs.
      const market_state = Date.now() / 1000 < begin ? 0 : 1
      return { data: [line(1, { common_market: { ...swap, market_state, t_start: begin } })] }
    },
  })
  await tapText('全选')
  // Comparing the total and the titles as one list also proves that there is just one title. The
  // line stays ticked over the start: the second check needs no new tap.
  expect([total(), ...textsOf('.cart-market .title')]).toEqual(['100.00', '满50元享优惠换购'])
  await pass(61_000)
  expect([total(), ...textsOf('.cart-market .title')]).toEqual(['105.90', '已满足满50元享优惠换购'])
})

describe('of the gifts of a promotion', () => {
  const openWithGift = (answer: Answers[typeof DETAILS]) =>
    open([line(1, { common_market: gift })], { [DETAILS]: answer })
  type Page = Awaited<ReturnType<typeof openWithGift>>

  // Plays the buyer leaving the page and coming back, then waits for what that sets off.
  async function show({ page }: Page) {
    emit(page, 'onHide')
    emit(page, 'onShow')
    await pass()
  }
  // The last entry is gift 9, since the details list 8 before 9. The choice counts once it is
  // confirmed.
  async function tickSecond() {
    ;[...document.querySelectorAll<HTMLElement>('.entries li')].at(-1)?.click()
    await tapText('确定')
  }
  async function settle({ store }: Page) {
    await tapText('去结算')
    return store.nowList.map(({ goods_id }) => goods_id)
  }

  // A second cart on the same services must know the choice, so it can't live in the page alone.
  // Unticking the lines drops it, and the first gift, 8, is back.
  test('the chosen one stays chosen in the next cart, until its lines are unticked', async () => {
    const page = await openWithGift({ data: [giftDetail()] })
    await tapText('全选')
    await tapText('更换赠品')
    await tickSecond()
    mountComponent(Cart, page.services, { url: '/pages/cart/index', id: 2 })
    await pass()
    expect(await settle(page)).toEqual([1, 9])
    await tapText('全选')
    await tapText('全选')
    expect(await settle(page)).toEqual([1, 8])
  })

  test('those go with an imported goods that it has earned by itself', async () => {
    const imported = { payments: ['globalStock'], common_market: gift }
    const lines = [line(1, imported)]
    const page = await open(lines, { [DETAILS]: { data: [giftDetail()] } })
    await tapText('全选')
    expect(await settle(page)).toEqual([1, 8])

    const spec = { spec_id: 20, price: 3000, n_available: 3 }
    // Changes the very array that the answer holds, so the next show gets the new lines.
    lines.splice(0, 1, line(2, { ...imported, num: 1, spec }), line(3, { common_market: gift }))
    await show(page)
    await tapText('全选')
    await tapText('去结算')
    await tapText('确认')
    expect(page.store.nowList.map(({ goods_id }) => goods_id)).toEqual([2])
  })

  // With `joinLimit: 1` the gift isn't given. The lifted limit is noticed at the next show, and
  // the ticks after it add no third request.
  test('the cart hears at each show, but not at each tick', async () => {
    let detail = giftDetail({ joinLimit: 1 })
    const page = await openWithGift(() => ({ data: [detail] }))
    await tapText('全选')
    expect(await settle(page)).toEqual([1])
    detail = giftDetail()
    await show(page)
    expect(await settle(page)).toEqual([1, 8])
    await tapText('全选')
    await tapText('全选')
    expect(page.sentTo(DETAILS)).toHaveLength(2)
  })

  // The sheet is opened before the page asks again and confirmed after the answer, which must not
  // undo the choice. When a later show fails, the gifts known before still count, with 9 chosen.
  test('the chosen one outlasts a failure, and a sheet that stands open while they are asked for', async () => {
    let isDown = false
    const page = await openWithGift(() => (isDown ? DOWN : { data: [giftDetail()] }))
    await tapText('全选')
    await tapText('更换赠品')
    await show(page)
    await tickSecond()
    expect(await settle(page)).toEqual([1, 9])
    isDown = true
    await show(page)
    expect(await settle(page)).toEqual([1, 9])
  })
})
