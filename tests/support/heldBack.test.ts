/*
 * Checks what happens between a user's confirmation and the end of the work. The first test walks
 * each road up to its last tap, then leaves the request that follows the action unanswered and
 * expects the app to hold the user back meanwhile. The second leaves the page while a lookup is
 * pending and expects no further call. Both run on a fake clock, so answers and dialogs get their
 * time through `pass`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { HANDED_OVER } from '@/pages_sub/goods/inventory/confirmation'
import { emit } from '@/platform/pages'
import { pass, tapText } from './hands'
import { type } from './lossyLine'
import { mountComponent } from './mount'
import { type Answers, freshServices } from './services'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * One action that is confirmed: the page, the data it needs and the way to the confirmation.
 */
interface Road {
  page: () => Promise<{ default: Component }>
  url: string
  /**
   * The test replaces an entry in this object, so roads can't share one.
   */
  answers: Answers
  /**
   * What lies in storage before the page opens.
   */
  stored?: Record<string, unknown>
  /** Texts by the names of their fields. */
  types?: Record<string, string>
  /**
   * The last one confirms; the others lead up to it. `tapText` takes the last visible button that
   * contains the text, so "发货" finds the dialog's button although "确定发货" on the page contains it
   * too.
   */
  taps: string[]
  /** What the app still looks at, once the user has confirmed. */
  looksAt: keyof Answers
}

const STOCK = { goodsId: 3, specs: [{ specId: 1, nAvailable: 9, totalStockNum: 9 }] }
/**
 * One scanned code for two roads; its `specId` matches the spec that each of them has in its
 * answers.
 */
const CODE = { data: { sn: 'S1', codeId: 4, specId: 1, scanCount: 1 } }

const ROADS: Record<string, Road> = {
  'a parcel ships': {
    page: () => import('@/pages_sub/fake/scan.vue'),
    url: '/pages_sub/fake/scan?id=7',
    answers: {
      '/api/order/detail': { data: { order_id: 7, order_state: 2, items: [] } },
      '/api/logistics/company/list': { data: [] },
    },
    taps: ['自行配送', '确定发货', '发货'],
    looksAt: '/api/order/detail',
  },
  'a parcel ships from a handheld': {
    page: () => import('@/pages_four/pda/confirm.vue'),
    url: '/pages_four/pda/confirm?id=7&no=SF1',
    answers: {
      '/api/logistics/order/detail': { data: { orderState: 2, items: [{ specId: 1, num: 1 }] } },
      '/api/logistics/company/list': { data: [{ name: '顺丰速运', code: 'SF' }] },
      '/api/logistics/express': { data: { logisticsCode: 'SF' } },
      '/api/logistics/scanning/spec/check': CODE,
      '/api/securityCode/subSn/get': { data: { snList: [] } },
    },
    taps: ['扫码出货', '确认发货', '确认发货', '确认'],
    looksAt: '/api/order/detail',
  },
  'scanned codes are booked': {
    page: () => import('@/pages_sub/fake/selfWilledScan.vue'),
    url: '/pages_sub/fake/selfWilledScan',
    answers: {
      '/api/company/business/config': { data: {} },
      '/api/securityCode/scan': CODE,
      '/api/securityCode/getgoodsbyid': { data: { specs: [{ spec_id: 1, spec_stock_num: 6 }] } },
    },
    taps: ['自用扫码', '完成扫码', '确定'],
    looksAt: '/api/securityCode/logistics/record/list',
  },
  'a dealer is opened': {
    page: () => import('@/pages_sub/agent/agent_new.vue'),
    url: '/pages_sub/agent/agent_new',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 }, permission: { invite: 1 } } },
      '/api/agent/detail': { data: { activated: 1 } },
      '/api/agent/get_field': { data: { agentFields: [] } },
      '/api/agent/level/list': { data: [{ level: 2, conditions: [{ condition_id: 1, selectable: 1 }] }] },
      '/api/agent/open_preview': { data: {} },
    },
    types: { 请输入对方的手机号码: '13900139000' },
    taps: ['选择级别 请选择', '确定', '开通', '确认'],
    looksAt: '/api/agent/open_list',
  },
  'a live goes on air': {
    page: () => import('@/pages_sub/live/notice.vue'),
    url: '/pages_sub/live/notice?id=3',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/live/preacquaint/detail': { data: { id: 3, userId: 1, roomTitle: '上新夜', liveSecond: 60 } },
    },
    taps: ['立即开播'],
    looksAt: '/api/live/detail',
  },
  'a bank card is bound': {
    page: () => import('@/pages_four/member/bind_card.vue'),
    url: '/pages_four/member/bind_card?t=1&ac=0',
    answers: {
      '/api/app/config/template': { data: {} },
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/bank/card/list/V2': { data: [] },
    },
    types: {
      请填写持卡人姓名: '林晓晴',
      请填写身份证号码: '330106199305201227',
      请填写银行卡号: '6228480402560001',
      请填写开户行: '农业银行',
      请填写验证码: '888888',
    },
    taps: ['确认绑定', '确定'],
    looksAt: '/api/bank/card/list/V2',
  },
  'a stock count is booked': {
    // The count comes from storage and not from the server. No answers are needed up front, as the
    // one for `looksAt` is added just before the last tap.
    page: () => import('@/pages_sub/goods/inventory_confirm.vue'),
    url: '/pages_sub/goods/inventory_confirm',
    answers: {},
    stored: { [HANDED_OVER]: [STOCK] },
    taps: ['增加', '确认盘点', '确认'],
    looksAt: '/api/shop/goods/list',
  },
}

test.each(Object.entries(ROADS))('whoever has confirmed that %s stays until it is done', async (_, road) => {
  const { page, url, answers, stored, types = {}, taps, looksAt } = road
  const { services, sentTo, scanner } = freshServices({ token: 'token', answers, stored })
  // Every scan gives the same code; roads without a scan never ask for it.
  scanner.scan.mockResolvedValue('P1N1')
  const mounted = mountComponent((await page()).default, services, { url })
  // Mounting alone doesn't call the page's hooks. The query comes from the road's address, such as
  // `id=7`.
  emit(mounted.page, 'onLoad', mounted.page.query)
  await pass(500)
  for (const [name, text] of Object.entries(types)) await type(name, text)
  // Half a second after each tap lets answers arrive and dialogs open before the next button is
  // looked for.
  for (const text of taps.slice(0, -1)) {
    await tapText(text)
    await pass(500)
  }
  // The page may have asked for this already while loading, as the first road does with the order,
  // so the calls are counted from here.
  const asked = sentTo(looksAt).length
  // The promise never settles, which freezes the app in the moment after the action. It has to be
  // set this late, or a page that needs the same answer to load would never get to its buttons.
  // The services hold this same object, so the change reaches them.
  Object.assign(answers, { [looksAt]: () => new Promise(() => {}) })
  await tapText(taps.at(-1) ?? '')
  // One more call proves that the action went through and the app moved on to look; `holdsBack`
  // proves that the user is still kept waiting at that point.
  expect([sentTo(looksAt).length, services.loading.holdsBack]).toEqual([asked + 1, true])
})

test('whoever goes back while a new member is looked up opens none', async () => {
  // Does nothing until the lookup is asked for, and then becomes the function that answers it.
  let tell = (_: object) => {}
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/help/open_vip/goods_list': { data: [] },
      '/api/help/open_vip/check': () => new Promise((resolve) => (tell = resolve)),
      '/api/help/directly/open_vip': {},
    },
  })
  const { default: page } = await import('@/pages_sub/agent/open_consumer.vue')
  const { unmount } = mountComponent(page, services)
  await pass(500)
  await type('请输入手机号码', '13900139000')
  await type('请输入真实姓名', '王小明')
  for (const text of ['直接开通', '确定']) await tapText(text)
  // The lookup is still open here. Unmounting has to come before `tell`, since the test is about
  // an answer that arrives after the user has left.
  unmount()
  tell({ data: { user_id: 5 } })
  // Gives the code behind the late answer time to send its next call, if it were to.
  await pass(500)
  // The single lookup shows that the road was walked that far; without it, an empty list of
  // openings would prove nothing.
  expect([sentTo('/api/help/open_vip/check').length, sentTo('/api/help/directly/open_vip')]).toEqual([1, []])
})
