/*
 * Opens the goods detail page against prepared server answers and follows it through loading,
 * reloading, sharing, buying and managing. `open` sets up the services and mounts the page; the
 * tests then tap its texts or emit page events such as onShow, and look at the requests sent, the
 * text shown and the store. The kind of company matters a lot, because agents, dealers and live
 * apps differ in whose shop or pool a goods is sold from. The clock is faked, so count-downs and
 * slow answers run only as far as a test lets time pass.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { GoodsRecord } from '@/common/api/goods'
import type { CompanyType } from '@/common/api/home'
import { parse_url } from '@/common/method/url'
import { emit } from '@/platform/pages'
import { pass, tapIn, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Detail from './detail.vue'

const goods: GoodsRecord = {
  goods_id: 1,
  shop_id: 7,
  company_id: 3,
  goods_name: '龙井',
  allow_cart: 1,
  allow_buy: 1,
  is_collection: 0,
  spec: [{ spec_id: 11, price: 1000, n_available: 5 }],
}
/**
 * The ampersand in the invite code would split a query that is put together without encoding, so
 * the sharing tests notice if it is left out.
 */
const info = { user_id: 1, phone: '13800138001', invitor_user_id: 2, vip_auth: 1, invite_code: 'A&B' }
const refusal = { code: 1, msg: '商品已下架' }

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * `answers` is spread last and can replace any default. `purpose` sets more than the template:
 * 'live' also turns isDvBo on, and 'dealer' turns hasPolicy on, which brings the two pools 5 and 6
 * into play.
 */
async function open(query: string, answers: Answers = {}, purpose: CompanyType = 'social_mall') {
  const shop = { shop_id: 7 }
  const phone = freshServices({
    config: { isDvBo: purpose === 'live' },
    token: 'signed-in',
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose }, mine: { warehouse: { hasPolicy: purpose === 'dealer', showBtn: 1 } } },
      },
      '/api/user/profile': { data: { info } },
      '/api/home/conf': { data: { shop } },
      '/api/shop/info': { data: { shop, my_shop: { ...shop, config: { modify_shelves: 1 } } } },
      '/api/agent/detail': { data: { activated: 1 } },
      '/api/policy/bank/allaccount': {
        data: { policyList: [5, 6].map((policyId) => ({ policyId, policyEnable: 1 })) },
      },
      '/api/goods/detail': { data: goods },
      ...answers,
    },
  })
  const mounted = mountComponent(Detail, phone.services, { url: `/pages/goods/detail?goods_id=1&${query}` })
  await pass()
  return { ...phone, ...mounted }
}

// An agent's goods ignores the shop in the address unless a room comes with it; '%7B%7D' is an
// encoded '{}', and even such an empty room is enough.
it.each([
  ['shop_id=9', undefined],
  ['shop_id=9&room=%7B%7D', '9'],
])("an agent's goods at %s is asked for in the shop %s", async (query, shop_id) => {
  const { sentTo } = await open(query, {}, 'agent')
  expect(sentTo('/api/goods/detail').map((params) => params.shop_id)).toEqual([shop_id])
})

it("an agent's goods is not asked for, and so not sold by another shop, until its shop has come", async () => {
  const { sentTo } = await open('shop_id=9', { '/api/shop/info': { code: 500, msg: '系统繁忙' } }, 'agent')
  // The empty list matters: a request without a settled shop could bring the goods as another shop
  // sells it.
  expect(sentTo('/api/goods/detail')).toEqual([])
})

it("a look at another pool's goods leaves a dealer's choices alone, and their cart in sight", async () => {
  const answers = { '/api/goods/detail': { data: { ...goods, policy_id: 6, stock_type: 'cloud' } } }
  const { services, page, kept, sent, sentTo } = await open('', answers, 'dealer')
  const { store, warehouse } = services
  // Takes the current pool, the cart type and the stored policy_id together. The goods belongs to
  // pool 6 and the cloud stock, yet all three must stay at 5 and 'purchase'.
  const place = () => [warehouse.policy?.policyId, store.cart_type, kept.get('policy_id')]
  expect(place()).toEqual([5, 'purchase', 5])
  expect(sentTo('/api/policy/cart/list')).toMatchObject([{ policyId: '5', cartType: 'purchase' }])
  // In the cart, which is opened from here, the dealer changes only the pool.
  emit(page, 'onHide')
  warehouse.setPolicy({ policyId: 5 })
  emit(page, 'onShow')
  await pass()
  expect(place()).toEqual([5, 'purchase', 5])
  // What is shown again is asked for where it is sold.
  expect(sent.findLast(({ path }) => path === '/api/goods/detail')).toMatchObject({
    headers: { 'x-policy': '6' },
    params: { stock_type: 'cloud' },
  })
})

// The dealer has the pools 5 and 6, so both no pool and pool 8 lie outside, and the button brings
// nothing but the toast.
it.each([null, 8])('sells a dealer nothing of the pool %s, which is none of theirs', async (policy_id) => {
  const { feedback } = await open('', { '/api/goods/detail': { data: { ...goods, policy_id } } }, 'dealer')
  await tapText('加入购物车')
  expect(feedback.toast).toHaveBeenLastCalledWith('该商品不可购买')
})

it.each([
  ['', '龙井'],
  ['review_key=k', '商品已下架'],
])('after a failed reload at "%s" shows %s', async (query, text) => {
  // The first load succeeds and all later ones are refused, so onShow sets off a reload that
  // fails. Normally the goods already shown stay, but with a review_key the refusal takes their
  // place.
  const answer = vi.fn().mockReturnValueOnce({ data: goods }).mockReturnValue(refusal)
  const { page, element } = await open(query, { '/api/goods/detail': answer })
  emit(page, 'onShow')
  await pass()
  // Matches both texts throughout the page, so finding exactly one also proves that the other is
  // gone.
  expect(element.textContent?.match(/龙井|商品已下架/g)).toEqual([text])
})

it('loads again when a count-down ends, but not once the page has gone', async () => {
  const seckill = { state: 1, count_down: 3000, spec: [] }
  const { sentTo, unmount } = await open('', { '/api/goods/detail': { data: { ...goods, seckill } } })
  // The count-down of 3000 ends within these 4000 ms and causes the second load. Its answer
  // carries the same count-down again, so the 9000 ms after unmounting would leave time for a
  // third if the timer lived on.
  await pass(4000)
  expect(sentTo('/api/goods/detail')).toHaveLength(2)
  unmount()
  await pass(9000)
  expect(sentTo('/api/goods/detail')).toHaveLength(2)
})

it('asks until an answer comes for what begins at the end of a count-down, and not after another failure', async () => {
  const seckill = { state: 0, count_down: 3000, spec: [] } as const
  // Taken from the front, one for each request. The count-down's end leads to two refusals and
  // then to the goods, which makes four requests and ends the asking. The last refusal answers the
  // onShow, and no sixth request may follow it.
  const answers = [{ data: { ...goods, seckill } }, refusal, refusal, { data: goods }, refusal]
  const { sentTo, page } = await open('', { '/api/goods/detail': () => answers.shift() ?? refusal })
  await pass(60_000)
  expect(sentTo('/api/goods/detail')).toHaveLength(4)
  emit(page, 'onShow')
  await pass(60_000)
  expect(sentTo('/api/goods/detail')).toHaveLength(5)
})

it('takes the favourite mark back when the server refuses it', async () => {
  const { element, sentTo } = await open('', { '/api/goods/collection': refusal })
  await tapText('收藏')
  expect(sentTo('/api/goods/collection')).toEqual([{ goods_id: '1', shop_id: '7', is_collection: '1' }])
  // The request did ask for the mark, so its absence here comes from the refusal.
  expect(element.querySelector('.kept')).toBeNull()
})

// The OTHER in the opened address is the code of whoever shared it before, and must not travel on.
// A group or a resale listing has to, while action=select concerns managing and is dropped.
it.each([
  ['group_id=4', '&group_id=4'],
  ['action=resale&market_id=5', '&action=resale&market_id=5'],
  ['action=select', ''],
])("shares the sharer's own code, and of %s what a buyer needs", async (query, more) => {
  const answers = { '/api/goods/resale/detail': { data: goods } }
  const { page } = await open(`invite_code=OTHER&${query}`, answers)
  const { invite_code, url } = parse_url(emit(page, 'onShareAppMessage', { from: 'menu' })?.path)
  expect([invite_code, url]).toEqual(['A&B', `/pages/goods/detail?goods_id=1&company_id=3&shop_id=7${more}`])
})

it('what an owner manages is shared from the own shop, while in another one', async () => {
  const answers = { '/api/shop/info': { data: { shop: { shop_id: 8 }, my_shop: { shop_id: 9 } } } }
  const { page } = await open('action=select', answers, 'agent')
  const { shop_id, url } = parse_url(emit(page, 'onShareAppMessage', { from: 'menu' })?.path)
  // The shop stands in the shared path and again in the address nested in it; both must be 9, the
  // own shop, and not 8, where the user is.
  expect([shop_id, parse_url(url ?? '').shop_id]).toEqual(['9', '9'])
})

// The address says 7 while the user is in shop 8. Normally 8 wins; with a room 7 does, and the
// cart button goes.
it.each([
  ['the shop that the user is in', 'shop_id=7', 8, true],
  ["the anchor's, from a live", 'shop_id=7&room=%7B%7D', 7, false],
] as const)("an agent's goods is looked at, shared and sold for %s", async (_, query, shop_id, hasCart) => {
  const answers = { '/api/shop/info': { data: { shop: { shop_id: 8 } } } }
  const { page, element, services, sentTo } = await open(query, answers, 'agent')
  const { url, ...shared } = parse_url(emit(page, 'onShareAppMessage', { from: 'menu' })?.path)
  expect([shared.shop_id, parse_url(url ?? '').shop_id]).toEqual([`${shop_id}`, `${shop_id}`])
  // The cart of another shop would be out of sight.
  expect(element.textContent?.includes('加入购物车')).toBe(hasCart)
  await tapText('立即购买')
  // The sheet comes through a dynamic import, which moving the faked clock does not complete, so
  // it is waited for before its button is tapped.
  await vi.dynamicImportSettled()
  await pass()
  await tapText('立即下单')
  expect(services.store.nowList).toMatchObject([{ shop_id }])
  // Leaving the page comes before the last radar report is read, which must name the same shop as
  // the sale did.
  emit(page, 'onUnload')
  await pass()
  expect(sentTo('/api/radar/action').at(-1)).toMatchObject({ type: 'goods', shop_id: `${shop_id}` })
})

it('takes a goods off the shelves only when the manager confirms, and turns the button over', async () => {
  const path = '/api/shop/goods/update_shelves'
  const { sentTo } = await open('action=select&has_sync=1&manage_state=1', { [path]: {} }, 'agent')
  // The first 下架 is cancelled and sends nothing, the second is confirmed and sends 'off'. The
  // button then reads 上架, and one tap on it sends 'on' without a question.
  for (const text of ['下架', '取消', '下架', '确定', '上架']) await tapText(text)
  expect(sentTo(path)).toEqual(['off', 'on'].map((type) => ({ goodsIds: ['1'], type })))
  // A single detail request for the whole run shows that the button turns over without a reload.
  expect(sentTo('/api/goods/detail')).toMatchObject([{ read: 'goods_manage' }])
})

it('offers to take a goods of the catalogue in only until the shop has it', async () => {
  const { platform } = await open('action=select', {}, 'agent')
  // The event carries the id as the string '1' while the goods holds the number 1, so the two have
  // to be compared regardless of type.
  platform.events.emit('goodsTakenIn', '1')
  await pass()
  await tapText('下架')
})

it('who has set out with a coupon buys with it, and has come from no live', async () => {
  const { element, services } = await open('offerId=6')
  await tapText('立即购买')
  await vi.dynamicImportSettled()
  await pass()
  await tapText('立即下单')
  expect(services.store.nowList).toMatchObject([{ shop_id: 7, _specilObj: { offerId: '6' } }])
  expect(element.textContent).not.toContain('返回直播')
})

it.each([
  ['offerId=6', '/pages/cart/index?offerId=6'],
  ['', '/pages/cart/index'],
])('hands the coupon of "%s" on to the cart', async (query, cart) => {
  const { element, pages } = await open(query)
  tapIn(element, '购物车')
  await pass()
  // Compares all calls, so a second navigation would fail as well as a wrong address.
  expect(pages.navigateTo.mock.calls).toEqual([[cart]])
})

it('marks the spec that is chosen in the open sheet, though another one has left the sale meanwhile', async () => {
  const spec = ['红色', '蓝色', '绿色'].map((spec_name, at) => ({
    spec_id: 11 + at,
    spec_name,
    price: 1000,
    n_available: 5,
  }))
  const answer = vi.fn().mockReturnValueOnce({ data: { ...goods, spec } })
  const { page, element } = await open('', { '/api/goods/detail': answer })
  await pass(3000)
  await tapText('立即购买')
  // Without 红色 the others move up, 蓝色 from place 1 to 0. A choice passed on by its place instead
  // of its spec would mark the wrong chip.
  answer.mockReturnValue({ data: { ...goods, spec: spec.slice(1) } })
  emit(page, 'onShow')
  await pass()
  tapIn(document.querySelector('[role=dialog]') as Element, '蓝色')
  await pass()
  expect(element.querySelector('.chip[aria-pressed=true]')?.textContent).toBe('蓝色')
})

it('keeps to a resale listing when a login makes the chooser load again', async () => {
  const path = '/api/goods/resale/detail'
  const { sentTo, services } = await open('action=resale&market_id=4', { [path]: { data: goods } })
  await tapText('立即购买')
  await vi.dynamicImportSettled()
  await pass()
  // A different user_id is what makes this a new login; the load that follows must again name
  // listing 4 instead of falling back to the plain goods.
  services.store.userInfo = { ...services.store.userInfo, info: { ...info, user_id: 2 } }
  await pass()
  expect(sentTo(path).map(({ marketId }) => marketId)).toEqual(['4', '4'])
})

// A passing failure can be tried again, which makes a second request, while a 404 leads away from
// the page and leaves it at one.
it.each([
  [{ code: 1, msg: '系统繁忙' }, '重新加载', 2],
  [{ code: 404, msg: '商品不存在' }, '去逛逛', 1],
])('a goods page that got %j offers "%s"', async (failure, button, loads) => {
  const { sentTo } = await open('', { '/api/goods/detail': failure })
  await tapText(button)
  expect(sentTo('/api/goods/detail')).toHaveLength(loads)
})

it("doesn't call a goods missing while the live-only app enters its company", async () => {
  // The detail is refused at first and succeeds on the next request, while the company's token
  // takes 5 seconds. Until then the refusal must stay hidden, as it was given to a user who had
  // not yet entered the company.
  const answers: Answers = {
    '/api/goods/detail': vi.fn().mockReturnValueOnce(refusal).mockReturnValue({ data: goods }),
    '/api/user/login_by_company': () =>
      new Promise((resolve) => setTimeout(resolve, 5000, { data: { token: 'of-company-3' } })),
  }
  const { element } = await open('company_id=3', answers, 'live')
  expect(element.textContent).not.toContain(refusal.msg)
  await pass(5000)
  expect(element.textContent).toContain('龙井')
})

// The columns are the path that is slow, its delay, whether its text is there when the rows first
// appear, and the delay of the goods itself. An answer after 50 ms is waited for, one after 2000
// ms is not and joins later. In the last row the goods is late too, and 900 ms still count as in
// time.
it.each([
  ['/api/coupon/goods/list', 50, true, 0],
  ['/api/coupon/goods/list', 2000, false, 0],
  ['/api/group_buying/opening_list', 50, true, 0],
  ['/api/coupon/goods/list', 900, true, 500],
] as const)(
  'shows its head at once, and the rest after a moment for what %s brings: %i ms',
  async (path, delay, comeTogether, goodsDelay) => {
    const group = { state: 1, group_id: 4, show_other_team: 1, spec: [] }
    const late = { data: [{ short_name: '老周', nike_name: '老周' }] }
    const { element } = await open('', {
      '/api/goods/detail': () =>
        new Promise((resolve) => setTimeout(resolve, goodsDelay, { data: { ...goods, group } })),
      [path]: () => new Promise<typeof late>((resolve) => setTimeout(resolve, delay, late)),
    })
    const hasRows = () => !!element.querySelector('.rows')
    // Small steps stop just after the head has appeared. One long wait could run past the stage in
    // which the rows are still missing.
    for (let ms = 0; ms < goodsDelay + 30 && !element.querySelector('.sections'); ms += 10) await pass(10)
    expect(element.textContent).toContain('龙井')
    expect(hasRows()).toBe(false)
    for (let ms = 0; ms < 1000 && !hasRows(); ms += 10) await pass(10)
    expect(hasRows()).toBe(true)
    expect(element.textContent?.includes('老周')).toBe(comeTogether)
    // Enough for the slowest answer, so the late text must turn up in the end in every row.
    await pass(delay)
    expect(element.textContent).toContain('老周')
  },
)
