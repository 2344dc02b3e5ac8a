/*
 * Drives the goods sheet as a buyer would, against faked server answers. `mountSheet` signs a user
 * in, fills the store and mounts the modal; a case then calls `show` with a query, perhaps a goods
 * already known and perhaps a choice, and taps buttons by their text. Outcomes are read from the
 * requests sent, the lines left in `store.nowList`, the toasts and the emitted events. Much
 * happens asynchronously, so the helpers poll, and the cases hold back or change answers to force
 * a particular order.
 */
import { describe, expect, it, vi } from 'vitest'
import type { GoodsRecord } from '@/common/api/goods'
import { Deferred } from '@/common/deferred'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import { runningDiscount } from '../../../tests/support/shopping'
// Compiled here, or the first `show` would have to do it within a test's patience.
import './chooser/chooserSheet.vue'
import GoodsModal from './goodsModal.vue'
import { toGoodsDetail } from './toGoodsDetail'

const small = { spec_id: 11, spec_name: '小瓶', price: 1000, n_available: 50 }
/**
 * The stock of 3 is what caps larger quantities below, and with the 50 of the small one it makes
 * the 53 that a case reads.
 */
const large = { spec_id: 12, spec_name: '大瓶', price: 2500, n_available: 3 }
const goods: GoodsRecord = { goods_id: 1, shop_id: 7, allow_cart: 1, allow_buy: 1, spec: [small, large] }
/**
 * A running promotion makes the sheet ask for the promotion's own record, which the plain goods
 * doesn't.
 */
const promoted: GoodsRecord = {
  ...goods,
  common_market: { market_id: 5, market_type: 'rebate', market_state: 1 },
}
/**
 * Shared by nearly all cases, hence frozen: a `show` that wrote to it would throw instead of
 * leaking into the next case.
 */
const query = Object.freeze({ goods_id: 1, shop_id: 7 })
const info = { user_id: 1, phone: '13800138001', invitor_user_id: 2, vip_auth: 1 }

/**
 * Answers given by a case replace the default for the same path as a whole; nothing is merged
 * inside them. Configuration and profile are loaded before mounting, so the sheet starts with a
 * filled store. `goPage` is stubbed, so following a page leaves the sheet mounted and only records
 * the path.
 */
async function mountSheet(answers: Answers = {}, props = {}) {
  const phone = freshServices({
    token: 'signed-in',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'social_mall' } } },
      '/api/user/profile': { data: { info } },
      '/api/goods/detail': { data: goods },
      '/api/cart/goods/add': { data: { spec_id: 11 } },
      ...answers,
    },
  })
  const { services, feedback } = phone
  await services.store.getHomeConfig()
  await services.store.getProfile()
  services.store.shop = { shop_id: 7, name: '小店' }
  const goPage = vi.spyOn(services, 'goPage').mockResolvedValue()
  const events = { onClose: vi.fn(), onExchange: vi.fn(), 'onUpdate:goods': vi.fn() }
  const { element, exposed, page } = mountComponent<InstanceType<typeof GoodsModal>>(GoodsModal, services, {
    props: { ...props, ...events },
  })
  // Waits for the button, as the sheet and its dialogs appear late, and takes the last one of that
  // text, so that a layer further down the document wins over the sheet. The timeout afterwards
  // lets promises that are already settled run their callbacks before the case goes on.
  async function tap(text: string) {
    const button = await vi.waitUntil(() =>
      [...element.querySelectorAll('button')].findLast((one) => one.textContent?.trim() === text),
    )
    button.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
  return {
    ...phone,
    ...events,
    store: services.store,
    element,
    page,
    goPage,
    sheet: exposed,
    tap,
    reads: (text: string) => vi.waitFor(() => expect(element.textContent).toContain(text)),
    toasts: (text: string) => vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith(text)),
    // Also passes at once if the sheet closed earlier in the case; one that closes it twice has to
    // clear the mock in between.
    closes: () => vi.waitFor(() => expect(events.onClose).toHaveBeenCalled()),
  }
}

it('adds once, however often it is tapped, at no more than the stock', async () => {
  const answer = new Deferred<{ data: null }>()
  // The answer is held back, so the second tap on the cart button falls while the first request is
  // still under way.
  const { sheet, tap, sentTo, closes } = await mountSheet({ '/api/cart/goods/add': () => answer.promise() })
  sheet.show(query, null, { num: 5 })
  for (const text of ['大瓶', '加入购物车', '加入购物车']) await tap(text)
  answer.resolve({ data: null })
  await closes()
  // 5 were asked for and 3 are in stock, so 3 are sent, in one request.
  expect(sentTo('/api/cart/goods/add')).toEqual([
    { shop_id: '7', goods_id: '1', spec_id: '12', num: '3', cart_type: 'default' },
  ])
})

describe("a dealer's level", () => {
  const ruled = { ...goods, spec: [{ ...small, spec_config: { agentLevelList: [3] } }] }
  const answers = {
    '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
    '/api/goods/detail': { data: ruled },
  }

  // The goods is sold to level 3 only. A dealer of that level may buy; when the level can't be
  // loaded the sheet opens all the same but shows the refusal; an exchange doesn't ask, so its
  // failing answer is never used.
  it.each([
    ['is asked for', {}, { data: { activated: 1, level: 3 } }, 1, false],
    ['that fails to come keeps no sheet closed', {}, new HttpFailure('network'), 1, true],
    ['counts for no exchange', { action: 'exchange' }, { code: 5 }, 0, false],
  ])('%s', async (_, props, agent, asked, isRefused) => {
    const { sheet, sentTo, reads, element } = await mountSheet(
      { ...answers, '/api/agent/detail': agent },
      props,
    )
    sheet.show(query)
    await reads('小瓶')
    expect(sentTo('/api/agent/detail')).toHaveLength(asked)
    expect(element.textContent?.includes('当前等级限制购买')).toBe(isRefused)
  })

  it('is left to the page above that has signed them in, and may hold a form', async () => {
    const { sheet, sentTo, reads, store, pages, page } = await mountSheet(answers)
    sheet.show(query, toGoodsDetail(goods))
    await reads('大瓶')
    // A copy is another object than the page of the sheet, which therefore no longer counts as the
    // one on top. The new phone number still reloads the goods, this time with a level rule, yet
    // the level isn't asked for from below.
    pages.current.mockReturnValue({ ...page })
    store.setUserInfoPhone('13900139000')
    await vi.waitUntil(() => sentTo('/api/goods/detail').length)
    expect(sentTo('/api/agent/detail')).toEqual([])
  })
})

it('takes a quantity that is still being typed', async () => {
  const { sheet, tap, element, store, closes } = await mountSheet()
  sheet.show(query, null, { spec_id: 11 })
  const field = await vi.waitUntil(() => element.querySelector('input'))
  field.focus()
  field.value = '12'
  // Only `input` is fired, no `change` and no blur, so the 12 must count before the field is left.
  field.dispatchEvent(new Event('input'))
  await tap('立即下单')
  await closes()
  expect(store.nowList).toMatchObject([{ num: 12 }])
})

it('stays open and tells why when the server refuses', async () => {
  const { sheet, tap, toasts, reads, onClose } = await mountSheet({
    '/api/cart/goods/add': { code: 1, msg: '已下架' },
  })
  sheet.show(query, null, { spec_id: 11 })
  await tap('加入购物车')
  await toasts('添加购物车失败')
  await reads('已下架')
  // Checked after the server's reason is on the sheet, when the refusal has been dealt with and a
  // wrong close would have shown.
  expect(onClose).not.toHaveBeenCalled()
})

it('opens nothing for an unknown goods', async () => {
  const { sheet, toasts, element } = await mountSheet({ '/api/goods/detail': { data: null } })
  await expect(sheet.show(query).promise()).rejects.toEqual({ msg: '商品不存在' })
  await toasts('商品不存在')
  expect(element.textContent).toBe('')
})

it.each([
  ['has left', {}],
  ['has ended', { over_group: { state: 2 as const } }],
])('sells nobody alone who would join a team of a campaign that the shop %s', async (_, activity) => {
  const { sheet, toasts, element } = await mountSheet({
    '/api/goods/detail': { data: { ...goods, ...activity } },
  })
  // Rejects with nothing, unlike a missing goods, which rejects with its message; in both cases
  // the toast has told the user.
  await expect(sheet.show({ ...query, og_id: 3 }).promise()).rejects.toBeUndefined()
  await toasts('该拼团已结束')
  expect(element.textContent).toBe('')
})

it('shows the goods asked for last, whichever comes last', async () => {
  const late = new Deferred<{ data: GoodsRecord }>()
  const { sheet, element, sentTo } = await mountSheet({
    '/api/goods/detail': ({ params }) => (params.goods_id === '2' ? late.promise() : { data: goods }),
  })
  const first = sheet.show({ goods_id: 2 }).promise()
  // Makes sure that the first request is on its way before the second overtakes it.
  await vi.waitUntil(() => sentTo('/api/goods/detail').length)
  await sheet.show(query).promise()
  late.resolve({ data: { goods_id: 2, spec: [{ ...small, spec_name: '别的' }] } })
  // The overtaken `show` rejects even though its answer came, so its caller can't mistake it for
  // an opened sheet.
  await expect(first).rejects.toBeUndefined()
  expect(element.textContent).not.toContain('别的')
})

it("loads an agent's goods from the company and buys it in the shop", async () => {
  const { sheet, tap, sentTo, closes, store } = await mountSheet({
    '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
  })
  store.shop = { shop_id: 9 }
  sheet.show(query, null, { spec_id: 11 })
  await tap('立即下单')
  await closes()
  // The query names shop 7, but no shop is sent; the line to buy carries shop 9, the one in the
  // store.
  expect(sentTo('/api/goods/detail')).toEqual([{ goods_id: '1' }])
  expect(store.nowList).toMatchObject([{ shop_id: 9, spec_id: 11, num: 1 }])
})

it('has the price of the shop that is shown, also after a look at another one in another window', async () => {
  // The shop that the server has in mind for this user, here changed by another window. The price
  // is 100 times its id, so 700 proves that shop 7 was reported before the goods was asked for;
  // asked too early, it would be 400.
  let remembered = 4
  let isSeenWaiting = false
  const { sheet, services } = await mountSheet({
    '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
    '/api/user/in_shop': async ({ params }) => {
      isSeenWaiting = services.loading.visible
      // The delay gives a request that doesn't wait for the shop the chance to come first and fail
      // the case.
      await new Promise((resolve) => setTimeout(resolve, 10))
      remembered = Number(params.shopId)
      return { data: { shopId: remembered } }
    },
    '/api/goods/detail': () => ({ data: { ...goods, spec: [{ ...small, price: remembered * 100 }] } }),
  })
  // Without this the sheet might rely on a shop reported earlier.
  services.workplace.forget()
  expect(await sheet.show(query).promise()).toMatchObject({ spec: [{ price: 700 }] })
  expect([isSeenWaiting, services.loading.visible]).toEqual([true, false])
})

it('buys a goods in its own pool and stock, and leaves the dealer where something lies in the cart', async () => {
  const policyList = [1, 2].map((policyId) => ({ policyId, policyEnable: 1 }))
  const { sheet, tap, sentTo, closes, services, onClose } = await mountSheet({
    '/api/app/config/template': {
      data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: 1, showBtn: 1 } } },
    },
    '/api/policy/bank/allaccount': { data: { policyList } },
    '/api/goods/detail': { data: { ...goods, policy_id: 2, stock_type: 'cloud', group: { group_id: 4 } } },
    '/api/agent/detail': { data: { activated: 1 } },
    '/api/policy/cart/add': { data: { specId: 11 } },
  })
  const place = () => [services.warehouse.policy?.policyId, services.store.stock_type]
  await services.warehouse.getPolicy()
  await sheet.show(query, null, { spec_id: 11 }).promise()
  await tap('立即下单')
  await closes()
  expect(services.store.nowList).toMatchObject([{ policy_id: 2, stock_type: 'cloud' }])
  // The line was bought in pool 2 from the cloud stock, but buying at once leaves the dealer in
  // their own pool and stock.
  expect(place()).toEqual([1, 'local'])

  await sheet.show(query, null, { spec_id: 11 }).promise()
  // The first purchase has closed the sheet already, and `closes` would take that call for the new
  // one.
  onClose.mockClear()
  await tap('加入购物车')
  await closes()
  expect(sentTo('/api/policy/cart/add')).toEqual([
    { shopId: '7', goodsId: '1', specId: '11', num: '1', cartType: 'reserve', policyId: '2' },
  ])
  // Only now does the dealer move, since the cart that holds the goods belongs to pool 2 and the
  // cloud stock.
  expect(place()).toEqual([2, 'cloud'])
})

it("waits for each goods' own promotion, and asks again on a tap", async () => {
  let code = 1
  const { sheet, tap, toasts, sentTo, closes } = await mountSheet({
    '/api/goods/market/detail': () => ({ code }),
  })
  // A goods without a promotion comes first, so that its finished loading can't pass for that of
  // the promoted one.
  await sheet.show(query).promise()
  sheet.show(query, toGoodsDetail(promoted), { spec_id: 11 })
  await vi.waitUntil(() => sentTo('/api/goods/market/detail').length)
  // The first request for the terms has failed by now; from here on a new one succeeds.
  code = 0
  await tap('加入购物车')
  await toasts('服务繁忙，请稍后再试')
  expect(sentTo('/api/cart/goods/add')).toEqual([])
  // The tap above found the terms missing and asked for them again. Tapping is repeated until they
  // are there, but not once the goods has been sent, so exactly one request is expected.
  await vi.waitFor(async () => {
    if (!sentTo('/api/cart/goods/add').length) await tap('加入购物车')
    expect(sentTo('/api/cart/goods/add')).toHaveLength(1)
  })
  await closes()
})

it('hands a spec back, leaves the record alone and forgets its cap', async () => {
  const { sheet, tap, reads, closes, onExchange } = await mountSheet({}, { action: 'exchange2' })
  // Frozen, so a sheet that wrote its own state into the caller's record would throw. The cap of 2
  // refuses the 3 chosen below although 50 are in stock.
  const capped = Object.freeze({ ...toGoodsDetail(goods), numberMax: 2 })
  sheet.show(query, capped, { spec_id: 11, num: 3 })
  await tap('完成')
  await reads('库存不足')
  // Loads the goods without the cap and names no quantity: the 3 expected below is the one kept
  // from the first `show`, so the quantity survives and the cap doesn't.
  await sheet.show(query, null, { spec_id: 11 }).promise()
  await tap('完成')
  await closes()
  expect(onExchange).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ spec_id: 11, price: 1000, num: 3 }),
  )
})

it('has the own price, stock and limits of a goods in a flash sale at the till', async () => {
  const seckill = {
    state: 1 as const,
    spec: [{ spec_id: 11, price: 600, poster_price: 600, n_available: 0 }],
  }
  const { sheet, tap, reads, onExchange } = await mountSheet(
    { '/api/goods/detail': { data: { ...goods, seckill, new_user_flag: 1, new_user_act: { state: 1 } } } },
    { action: 'exchange', isPosterPrice: true, isAfter: true },
  )
  sheet.show(query, null, { num: 2 })
  // 50 and 3 from the specs themselves; the 0 left in the flash sale plays no part, nor does its
  // price of 600.
  await reads('仅剩53件')
  await tap('小瓶')
  await tap('完成')
  expect(onExchange).toHaveBeenCalledWith(expect.objectContaining({ price: 1000, n_available: 50, num: 2 }))
})

it('lets a cashier choose a spec of a goods with gifts without their rules', async () => {
  const gifts = { market_id: 5, market_type: 'present', market_state: 1 } as const
  const { sheet, tap, closes, sentTo } = await mountSheet(
    { '/api/goods/detail': { data: { ...goods, common_market: gifts } } },
    { action: 'exchange', isPosterPrice: true, isAfter: true },
  )
  sheet.show(query, null, { spec_id: 11 })
  await tap('完成')
  await closes()
  // The gifts are running, which elsewhere makes the sheet load the promotion, but the till has no
  // use for their terms.
  expect(sentTo('/api/goods/market/detail')).toEqual([])
})

it.each([
  ['a team', { group: { state: 1, n_limited: 1, spec: [{ spec_id: 11, group_price: 500 }] } }],
  ['a crowd funding', { crowd: { state: 1, support_type: 1, spec: [{ spec_id: 11, crowd_price: 500 }] } }],
] as const)('exchanges specs at the usual terms, whether %s runs or not', async (_, activity) => {
  const { sheet, tap, closes, onExchange } = await mountSheet(
    { '/api/goods/detail': { data: { ...goods, ...activity } } },
    { action: 'exchange2' },
  )
  sheet.show(query, null, { spec_id: 11, num: 3 })
  await tap('完成')
  await closes()
  // Neither the activity's 500 nor the team's limit of 1 applies: the usual 1000 and all 3 pieces
  // are handed back.
  expect(onExchange).toHaveBeenCalledWith(expect.objectContaining({ price: 1000, num: 3 }))
})

it('loads afresh for another profile, and still buys alone', async () => {
  const group = { state: 1 as const, spec: [{ spec_id: 11, group_price: 500 }] }
  const { sheet, reads, store } = await mountSheet({
    '/api/goods/detail': { data: { ...goods, group, spec: [{ ...small, n_available: 8 }, large] } },
  })
  // Only the known record says `single`; the one loaded for the new phone number doesn't. The
  // sheet has to carry that over itself, or the button for buying alone would be gone after the
  // reload. The stock going from 50 to 8 shows that the reload took place.
  sheet.show(query, toGoodsDetail({ ...goods, group: { ...group, group_type: 'single' } }), { spec_id: 11 })
  await reads('仅剩50件')
  store.setUserInfoPhone('13900139000')
  await reads('仅剩8件')
  await reads('立即下单')
})

const btn = [
  { name: '去看看', url: '/pages/me/index' },
  { name: '直接买', url: '/pages/cart/order' },
]
// The columns are the guide, the button tapped and the page that follows. Only the order page
// leaves a line to buy. A button without a URL just closes, a guide with nothing but a description
// offers 确定 and 取消, and an announced guide that is null closes the sheet without buying.
it.each([
  [{ btn }, '去看看', '/pages/me/index'],
  [{ btn }, '直接买', '/pages/cart/order'],
  [{ btn: [{ name: '好的' }] }, '好的', undefined],
  [{ desc: '请留意' }, '确定', '/pages/cart/order'],
  [{ desc: '请留意' }, '取消', undefined],
  [null, undefined, undefined],
])('follows the guide %#', async (guide, answer, page) => {
  const { sheet, tap, closes, goPage, store } = await mountSheet({
    '/api/goods/guide/info': { data: { has_guide: true, guide } },
  })
  sheet.show(query, null, { spec_id: 11 })
  await tap('立即下单')
  if (answer) await tap(answer)
  await closes()
  expect(goPage.mock.calls.flat()).toEqual(page ? [page] : [])
  expect(store.nowList).toHaveLength(page === '/pages/cart/order' ? 1 : 0)
})

it('buys nothing for whoever closes the guide without a choice', async () => {
  const { sheet, tap, reads, closes, element, store } = await mountSheet({
    '/api/goods/guide/info': { data: { has_guide: true, guide: { btn } } },
  })
  sheet.show(query, null, { spec_id: 11 })
  await tap('立即下单')
  // The guide has to be up before the last mask is looked for, or the click would land on another
  // layer.
  await reads('直接买')
  ;[...element.querySelectorAll<HTMLElement>('.v-popup-mask')].at(-1)?.click()
  await closes()
  expect(store.nowList).toEqual([])
})

it.each([
  ['确定', 'A1'],
  ['取消', null],
])('changes the inviter only by consent: %s', async (answer, shareCode) => {
  const { sheet, tap, closes, store } = await mountSheet({
    '/api/goods/guide/info': { data: { invitor: { new: { nickname: '新' }, old: { nickname: '旧' } } } },
  })
  Object.assign(store, { queryVal: { invite_code: 'A1' }, shareCode: 'earlier' })
  sheet.show(query, null, { spec_id: 11 })
  await tap('立即下单')
  await tap(answer)
  await closes()
  // Refusing doesn't bring the earlier code back but clears it, and the purchase goes on either
  // way.
  expect(store.shareCode).toBe(shareCode)
  expect(store.nowList).toHaveLength(1)
})

it('buys the specs that the server settles', async () => {
  const specListForSettle = [
    { specId: 12, num: 2 },
    { specId: 11, num: 0 },
  ]
  const { sheet, tap, closes, store } = await mountSheet({
    '/api/goods/spec/transformDirectSettle': { data: { goodsList: [{ goodsId: 1 }], specListForSettle } },
  })
  sheet.show(query, null, { spec_id: 11, num: 6 })
  await tap('立即下单')
  await tap('知道了')
  await closes()
  // Six of spec 11 were asked for and the server settles on two of spec 12. The line with 0 pieces
  // is dropped, and the price comes from the goods' own spec 12.
  expect(store.nowList).toMatchObject([{ spec_id: 12, num: 2, spec: { spec_id: 12, price: 2500 } }])
})

// A box holds 12 bottles, so three are sent as 36 pieces. Settled as 36 they divide into 3 boxes
// again; 30 would be two and a half, so the line falls back to 30 single pieces.
it.each([
  [36, [{ spec_id: 11, num: 3, buy_unit: { unit_id: 5 } }]],
  [30, [{ spec_id: 11, num: 30, buy_unit: undefined }]],
])('asks for the pieces of three boxes; settled as %i they stay boxes, or not', async (num, lines) => {
  const boxed: GoodsRecord = {
    ...goods,
    unit_list: [{ unit_id: 5, unit_name: '箱', spec_list: [{ ...small, price: 11_000 }] }],
    goods_packages: [{ unit_id: 5, unit_count: 1, unit: '箱', convert_unit_count: 12, convert_unit: '瓶' }],
  }
  const settled = { goodsList: [{ goodsId: 1 }], specListForSettle: [{ specId: 11, num }] }
  const { sheet, tap, closes, store, sentTo } = await mountSheet({
    '/api/goods/detail': { data: boxed },
    '/api/goods/spec/transformDirectSettle': { data: settled },
  })
  sheet.show(query, null, { spec_id: 11, unit_id: 5, num: 3 })
  await tap('立即下单')
  await tap('知道了')
  await closes()
  expect(sentTo('/api/goods/spec/transformDirectSettle')[0]?.goodsSpecList).toMatchObject([{ num: 36 }])
  expect(store.nowList).toMatchObject(lines)
})

it('tells why a discount that is used up is not bought at once', async () => {
  const common_market = runningDiscount(11, 800)
  const { sheet, tap, toasts, element, store } = await mountSheet({
    '/api/goods/detail': { data: { ...goods, common_market } },
    '/api/goods/market/detail': { data: { joinLimit: 1 } },
  })
  sheet.show(query, null, { spec_id: 11 })
  await tap('立即下单')
  await toasts('已超过限时折扣活动参与次数，本次不享受活动')
  // 1000 fen shown in yuan: the sheet has gone back to the usual price, and the buyer must tap
  // again to accept it.
  expect(element.querySelector('.price')?.textContent).toBe('10')
  expect(store.nowList).toEqual([])
})

it('offers the membership once', async () => {
  const { sheet, tap, goPage, closes } = await mountSheet({
    '/api/app/config/template': { data: { mine: { detail: { showGoVip: 1 } } } },
  })
  sheet.show(query, null, { spec_id: 11 })
  for (const text of ['加入购物车', '确定']) await tap(text)
  await vi.waitFor(() => expect(goPage).toHaveBeenCalledWith('/pages_four/member/gift_package'))
  // No dialog is answered this time, so the sheet closes only if the offer isn't repeated.
  await tap('加入购物车')
  await closes()
})
