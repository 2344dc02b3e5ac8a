/*
 * Checks the configurable page from its first load to its blocks: messages and reloads, sharing,
 * who may look, the choice of a shop, and when blocks are asked for again. openPage puts default
 * answers under those of a test, mounts the page and returns helpers that wait for a text, tap a
 * caption and list the requests to one path. Several tests then emit onShow or onPullDownRefresh
 * and compare these lists, as a superfluous request is as wrong as an absent one. Some move the
 * clock by replacing Date.now, and restore it at the end.
 */
import { describe, expect, it, vi } from 'vitest'
import { h } from 'vue'
import type { GoodsRecord } from '@/common/api/goods'
import type { CompanyType, MineConfig } from '@/common/api/home'
import type { PageBlock, PageConfig } from '@/common/api/home/decoration'
import type { ShopRecord } from '@/common/api/shop'
import { rechargeSubject } from '@/common/payments'
import { HttpFailure } from '@/platform/http'
import { type Pane, usePaneHost } from '@/platform/pages'
import { emit } from '@/platform/pages/stack'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { toTitle } from './page/title'
import Page from './page.vue'

/**
 * vi.mock is moved above the imports, so what its factory uses has to be created by vi.hoisted.
 */
const hub = vi.hoisted(() => ({
  _onLoad: vi.fn(),
  _onReachBottom: vi.fn(),
  _onShareAppMessage: () => ({ title: '素材' }),
}))
vi.mock('@/areas/content/tabUnity.vue', () => ({
  __esModule: true,
  default: {
    setup(_: unknown, { expose }: { expose(exposed: object): void }) {
      expose(hub)
      return () => h('p', 'hub')
    },
  },
}))

interface Options extends FreshOptions {
  flow?: PageBlock[]
  purpose?: CompanyType
  mine?: MineConfig
  shop?: Partial<ShopRecord>
  url?: string
}

const ENTRY: PageBlock = { type: 'lnk', list: [{ name: '入口', link: 'page_2' }] }
const SALE: PageBlock = { type: 'goods', query: { condition: 'goods_tag', goods_tag: 1 } }
/**
 * The ampersand in the code shows whether it is escaped when it goes into a shared path.
 */
const profile = { info: { user_id: 7, phone: '13800138001', invite_code: 'A&B', invitor_user_id: 1 } }

function openPage(options: Options = {}) {
  const { flow = [ENTRY], purpose = 'social_mall', mine, url = '/pages/home/page?uri=page_12' } = options
  // The answers are merged after the options are spread, so a test replaces single paths and keeps
  // the other defaults. The other way round, the answers of the options would replace the whole
  // set.
  const fresh = freshServices({
    token: 't',
    ...options,
    answers: {
      '/api/home/conf': { data: { shop: { shop_id: 9, ...options.shop } } },
      '/api/user/profile': { data: profile },
      '/api/user/in_shop': { data: { shopId: 9 } },
      '/api/app/config/page': { data: { name: '会场', configContent: { flow } } },
      ...options.answers,
    },
  })
  // A test that answers the configuration itself wants the page to load it, so the store is filled
  // beforehand only for the others.
  if (!options.answers?.['/api/app/config/template'])
    fresh.services.store.homeConfig = { app: { purpose }, mine }
  const { element, page } = mountComponent(Page, fresh.services, { url })
  const sees = (text: string) => vi.waitFor(() => expect(element.textContent).toContain(text))
  const tap = (caption: string) => tapIn(element, caption)
  const sentTo = (wanted: string) => fresh.sent.filter(({ path }) => path === wanted)
  return { ...fresh, element, page, sees, tap, sentTo }
}

it.each([
  [{ url: '/pages/home/page' }, '页面未配置'],
  [{ flow: [] }, '页面暂无配置'],
  [{ answers: { '/api/app/config/page': { code: 1, msg: '页面已下线' } } }, '页面已下线'],
])('with %j it says %s and offers a reload', async (options, message) => {
  const { sees } = openPage(options)
  await sees(message)
  await sees('重新加载')
})

it('keeps its blocks through a reload that brings no page', async () => {
  // Each request takes the next reply: the first brings a block, the second a configuration
  // without any content.
  const replies: PageConfig[] = [{ configContent: { flow: [ENTRY] } }, {}]
  const { sees, page, feedback, sentTo } = openPage({
    answers: { '/api/app/config/page': () => ({ data: replies.shift() }) },
  })
  await sees('入口')
  emit(page, 'onPullDownRefresh')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('页面未配置'))
  await sees('入口')
  // The first request names no shop; the reload names shop 9, which the first answer has brought.
  expect(sentTo('/api/home/conf').map(({ params }) => params.shop_id)).toEqual([undefined, '9'])
})

it('shares itself with the code of the user, and leaves the shares of its hub to that', async () => {
  const tabs = [{ type: 'dynamics' as const }]
  const { sees, page } = openPage({ flow: [{ type: 'unity', tabs }], url: '/pages/home/page?uri=12' })
  await sees('hub')
  // A share from the menu is built from the page's own name and address; the one from a button is
  // left to the hub, whose title comes back below.
  expect(emit(page, 'onShareAppMessage', { from: 'menu' })).toMatchObject({
    title: '会场',
    path: expect.stringMatching(
      /^\/pages\/home\/page\?uri=12&shop_id=9&invite_code=A%26B&share_time=\d{13}&header=test$/,
    ),
  })
  expect(emit(page, 'onShareAppMessage', { from: 'button', target: { id: 1 } })).toEqual({ title: '素材' })
  emit(page, 'onReachBottom')
  expect(hub._onLoad.mock.calls).toEqual([[{ tabs }]])
  expect(hub._onReachBottom).toHaveBeenCalledOnce()
})

// The expected values are background, font colour and whether the title sticks. A white background
// gets black letters, a dark red one white. The theme's colour wins over topBgColor in the third
// row, the title's own bgColor does so in the fourth, and topFontColor sets the letters there. An
// isSticky of 0 unfixes the title, while an absent one leaves it fixed.
it.each([
  [{}, '#ffffff', {}, ['#ffffff', '#000000', true]],
  [{ isSticky: 0 }, '#cc0000', {}, ['#cc0000', '#ffffff', false]],
  [{}, '#cc0000', { topBgColor: '#111111' }, ['#cc0000', '#ffffff', true]],
  [
    { bgColor: '#222222' },
    '',
    { topBgColor: '#111111', topFontColor: '#eeeeee' },
    ['#222222', '#eeeeee', true],
  ],
] as const)('the title %j under the theme %s and the settings %j', (title, pageColor, home, expected) => {
  const { bgColor, frontColor, isSticky } = toTitle(
    { configContent: { title } },
    { pageColor, mine: { home, warehouse: {} } },
  )
  expect([bgColor, frontColor, isSticky]).toEqual(expected)
})

describe('who may look', () => {
  // The answer -23 ends the login in a commission company, but not in a social_mall one. A timeout
  // says nothing about the user, so it logs nobody out.
  it.each([
    ['commission', { code: -23 }, true],
    ['commission', new HttpFailure('timeout'), false],
    ['social_mall', { code: -23 }, false],
  ] as const)(
    'in a %s company whose profile fails with %j, the user is logged out: %s',
    async (purpose, reply, isOut) => {
      const { sees, pages } = openPage({ purpose, answers: { '/api/user/profile': reply } })
      await sees('入口')
      const back = encodeURIComponent('/pages/home/page?uri=page_12')
      const opened = vi.mocked(pages.reLaunch).mock.calls
      expect(opened).toEqual(isOut ? [[`/pages/login/index?reback=${back}`]] : [])
    },
  )

  // The deposit of 50050 fen is 500.5 yuan. With pay_way 0 the dealer pays it in the app, with 1
  // it goes through the company.
  const owing = (pay_way: number) => ({
    purpose: 'dealer' as const,
    answers: {
      '/api/agent/detail': {
        data: {
          activated: 1,
          level_name: '省代',
          deposit: { is_need_pay_deposit: 1, pay_deposit_amt: 50_050, pay_way, account_type: 6 },
        },
      },
    },
  })

  it('a dealer is known as such, though the profile comes before the configuration', async () => {
    const { sentTo } = openPage({
      answers: {
        async '/api/app/config/template'() {
          // The delay lets the profile arrive while the purpose of the company is still unknown.
          await new Promise((resolve) => setTimeout(resolve, 50))
          return { data: { app: { purpose: 'dealer' } } }
        },
      },
    })
    await vi.waitFor(() => expect(sentTo('/api/agent/detail')).toHaveLength(1))
  })

  it('a dealer who owes a deposit is led to pay just that', async () => {
    const { sees, tap, pages } = openPage(owing(0))
    await sees('您当前等级是省代，还需缴纳500.5元保证金，以激活代理资格和权限。')
    tap('去缴纳')
    expect(pages.navigateTo).toHaveBeenCalledWith('/pages_sub/account/recharge?type=6&disabled=1&m=500.5')
  })

  it.each([
    ['waiting', '您的保证金支付确认中，请勿重复缴纳'],
    ['failed', '还需缴纳500.5元保证金'],
  ])('a deposit that was being paid, which the server now calls "%s"', async (data, told) => {
    const { answers } = owing(0)
    const { services, sees } = openPage({
      purpose: 'dealer',
      answers: {
        '/api/agent/detail'() {
          // The payment begins while the dealer's details are being asked for, so it is already
          // pending when the page reads them.
          const subject = rechargeSubject(6)
          services.payments.begin({ subject, name: { trade: 5 } })
          return answers['/api/agent/detail']
        },
        '/api/scan/recharge/result': { data },
      },
    })
    await sees(told)
  })

  it('a deposit whose payment has just ended is not demanded again', async () => {
    const { answers } = owing(0)
    let isKnown = false
    const { services, element, sentTo } = openPage({
      purpose: 'dealer',
      mine: { warehouse: { hasPolicy: true } },
      answers: {
        async '/api/agent/detail'() {
          // The answer is chosen before the wait, so the first one still demands the deposit
          // although the payment ends meanwhile. The page must notice this and ask anew, when
          // isKnown gives the activated dealer.
          const answer = isKnown ? { data: { activated: 1 } } : answers['/api/agent/detail']
          // The app asks as well.
          await services.payments.askAll()
          return answer
        },
        '/api/scan/recharge/result'() {
          isKnown = true
          return { data: 'successful' }
        },
      },
    })
    services.payments.begin({ subject: rechargeSubject(6), name: { trade: 5 } })
    // A missing text proves nothing before the loads are through, so the second of these requests
    // is awaited first.
    await vi.waitFor(() => expect(sentTo('/api/policy/bank/allaccount')).toHaveLength(2))
    expect(element.textContent).not.toContain('保证金')
  })

  it('a deposit that is paid through the company is looked up again', async () => {
    const { sees, tap, sentTo } = openPage(owing(1))
    await sees('，请联系公司进行充值。')
    tap('知道了')
    await vi.waitFor(() => expect(sentTo('/api/agent/detail')).toHaveLength(2))
  })
})

describe('a company with several shops', () => {
  const several: Options = {
    mine: { agent: { mutipleShop: 1 } },
    flow: [{ type: 'search', list: [{ type: 'addr' }] }],
  }

  it('lets a user whom no shop serves choose one', async () => {
    const { pages, sentTo } = openPage({ ...several, answers: { '/api/user/in_shop': { data: {} } } })
    await vi.waitFor(() => expect(pages.redirectTo).toHaveBeenCalledWith('/pages/shop/index'))
    expect(sentTo('/api/app/config/page')).toEqual([])
  })

  it('a reload keeps the shop that the user has come to, and lets the server choose only for others', async () => {
    const { services, page, sentTo } = openPage(several)
    await vi.waitFor(() => expect(services.store.shop?.shop_id).toBe(9))
    // The link says 4 and the store 5: the reload must send the shop the user is in now, not the
    // one that the link named.
    Object.assign(services.store, { queryVal: { shopId: '4' }, shop: { shop_id: 5 } })
    emit(page, 'onPullDownRefresh')
    const told = () => sentTo('/api/user/in_shop').map(({ params }) => params)
    await vi.waitFor(() => expect(told()).toEqual([{}, { shopId: 5 }]))
  })

  it('a shop that the server has picked counts as nobody’s choice', async () => {
    const { services } = openPage({
      ...several,
      answers: {
        '/api/home/conf': ({ params }) => ({ data: { shop: { shop_id: Number(params.shop_id ?? 9) } } }),
        '/api/user/in_shop': { data: { shopId: 4 } },
      },
    })
    // An empty link names no shop. The server then puts the user into shop 4, and queryVal must
    // stay empty all the same, as it holds only what a user or link has chosen.
    services.store.followLink({})
    await vi.waitFor(() => expect(services.store.shop?.shop_id).toBe(4))
    expect(services.store.queryVal?.shopId).toBe('')
  })

  // The columns after the name are token, phone, number of position requests and parameters sent.
  // For a visitor nothing is asked, a known phone is enough, and only the user without one is
  // located, with latitude and longitude going along.
  it.each([
    ['a visitor', undefined, '13800138001', 0, []],
    ['a user with a phone', 't', '13800138001', 0, [{}]],
    ['a user without one', 't', '', 1, [{ latitude: 30.2741, longitude: 120.1551 }]],
  ])(
    'asks for the position only where it serves to find a shop: %s',
    async (_, token, phone, times, told) => {
      const { maps, sentTo, sees } = openPage({
        ...several,
        token,
        flow: [ENTRY],
        answers: { '/api/user/profile': { data: { info: { user_id: 7, phone } } } },
      })
      await sees('入口')
      expect(maps.position).toHaveBeenCalledTimes(times)
      expect(sentTo('/api/user/in_shop').map(({ params }) => params)).toEqual(told)
    },
  )

  it("shows the address's city while the device has no position", async () => {
    const { sees } = openPage({
      ...several,
      shop: { shop_state: 1, in_business: 1, switchable: 1 },
      answers: { '/api/user/address/default/info': { data: { city: '杭州市' } } },
    })
    await sees('杭州市')
  })

  it.each([
    [{ shop_state: 0 }, '店铺已休息店铺已休息，请切换到其他店吧去切换'],
    [{ shop_state: 1, switchable: 1 }, '请切换到其他店吧取消去切换'],
    [{ shop_state: 1 }, '店铺已休息知道了'],
  ] as const)('tells that the shop %j is at rest', async (shop, text) => {
    const { page } = openPage({ ...several, shop })
    // Whitespace is taken out so that title, message and button captions can be compared as one
    // text, however the markup is indented.
    await vi.waitFor(() => expect(page.overlay.textContent?.replace(/\s/g, '')).toContain(text))
  })
})

it('a home tab that loads anew after a login stays in the shop to which its visitor has gone on', async () => {
  const { services, sentTo } = freshServices({
    answers: {
      '/api/user/profile': { data: profile },
      '/api/home/conf': ({ params }) => ({ data: { shop: { shop_id: Number(params.shop_id) } } }),
      '/api/app/config/page': { data: { configContent: { flow: [ENTRY] } } },
    },
  })
  const { store, token } = services
  store.homeConfig = { app: { purpose: 'social_mall' } }
  const panes: Pane[] = []
  const Tab = {
    setup() {
      // usePaneHost hands over the pane of the mounted page, so the test can play the tab and call
      // _onLoad and _onShow itself.
      usePaneHost((pane) => panes.push(pane))
      return () => h(Page)
    },
  }
  mountComponent(Tab, services)
  const [tab] = panes
  store.followLink({ shop_id: '4' })
  tab?._onLoad({ shop_id: '4', uri: 'page_12' })
  tab?._onShow()
  await vi.waitFor(() => expect(sentTo('/api/app/config/page')).toHaveLength(1))
  expect(store.shop?.shop_id).toBe(4)
  // The link that the tab was loaded with still says 4. The visitor goes on to shop 5, and neither
  // the next show nor the reload after the login may bring back 4.
  store.followLink({ shop_id: '5' })
  store.shop = { shop_id: 5 }
  tab?._onShow()
  await vi.waitFor(() => expect(sentTo('/api/app/config/page')).toHaveLength(2))
  token.set('t')
  tab?._onShow()
  await vi.waitFor(() => expect(sentTo('/api/app/config/page')).toHaveLength(3))
  expect(store.shop.shop_id).toBe(5)
})

describe('blocks', () => {
  it('a timed one counts down and goes', async () => {
    const query = { condition: 'goods_tag', goods_tag: 1 }
    const { sees, element } = openPage({
      flow: [{ type: 'goods', title: '特惠', isTimingOn: 1, endCountDown: 3600, query }],
      answers: { '/api/goods/list': { data: [{ goods_id: 1, goods_name: '苹果' }] } },
    })
    await sees('仅剩00:59:')
    await sees('苹果')
    // The argument is computed while the spy still calls the real Date.now, so the clock then
    // stands one hour ahead. That covers the 3600 seconds of endCountDown, after which the block
    // has to go.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000)
    await vi.waitFor(() => expect(element.textContent).not.toMatch(/特惠|苹果/))
    clock.mockRestore()
  })

  const inAnHour = Math.ceil(Date.now() / 1000) + 3600
  // Each row has a moment within the 3700 seconds by which the clock is put forward. count_down is
  // in milliseconds, so its 60_000 is one minute like the 60 seconds of its neighbours, while
  // trepeat_begin is a point in time in seconds.
  it.each<[string, PageBlock, Partial<GoodsRecord>?]>([
    ['a block is due', { type: 'banner', isTimingOn: 1, startCountDown: 60, endCountDown: 3600 }],
    ['a flash sale is over', SALE, { seckill: { state: 1, count_down: 60_000, spec: [] } }],
    ['a sale has opened', SALE, { regular_sale: { tips: { next_count_down_sec: 60 } } }],
    [
      'a discount has begun',
      SALE,
      { common_market: { market_config: { trepeat_begin: inAnHour } } as GoodsRecord['common_market'] },
    ],
  ])('are loaded again on the first show after %s', async (_, block, times) => {
    const { sees, page, sentTo } = openPage({
      flow: [ENTRY, block, { type: 'goods', query: { condition: 'goods_tag', goods_tag: 2 } }],
      answers: {
        '/api/goods/list': ({ params }) => ({
          data: [{ goods_id: 1, goods_name: `苹果${params.tag_id}`, ...(params.tag_id === '1' && times) }],
        }),
      },
    })
    const loads = () => sentTo('/api/app/config/page').length
    await sees('苹果2')
    // Nothing is due yet, so this show must not load. Moving the clock doesn't load either; only
    // the next show does.
    emit(page, 'onShow')
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_700_000)
    expect(loads()).toBe(1)
    emit(page, 'onShow')
    await vi.waitFor(() => expect(loads()).toBe(2))
    clock.mockRestore()
  })

  it('are those of the shop in which the user is, once the page is shown again', async () => {
    const { services, page, sentTo } = openPage({
      flow: [SALE],
      answers: { '/api/goods/list': { data: [] } },
    })
    const shops = () => sentTo('/api/goods/list').map(({ params }) => Number(params.shop_id))
    // Before its first load has come, a show would take half of that away.
    for (const _ of [1, 2]) emit(page, 'onShow')
    await vi.waitFor(() => expect(shops()).toEqual([9]))
    services.store.shop = { shop_id: 5 }
    // The first show brings the goods of shop 5, the second finds nothing changed; a further
    // request would make the list longer than 9, 5.
    for (const _ of [1, 2]) {
      emit(page, 'onShow')
      await vi.waitFor(() => expect(shops()).toEqual([9, 5]))
    }
    expect(sentTo('/api/app/config/page')).toHaveLength(2)
  })

  it('with the figures of an agent load them and the wallet again on the first show after a change', async () => {
    let isLater = false
    const { services, page, sees, sentTo } = openPage({
      purpose: 'dealer',
      flow: [{ type: 'team_data' }],
      answers: {
        '/api/agent/detail': { data: { activated: 1 } },
        '/api/user/profile': () => ({ data: { ...profile, account: { amt_balance: isLater ? 222 : 111 } } }),
        '/api/user/agent/summary': () => ({ data: { purchase_order_amount: isLater ? 888 : 444 } }),
      },
    })
    const show = () => {
      emit(page, 'onShow')
      // Some of these shows must cause nothing, and then there is no text to wait for, so a fixed
      // time is left for a request that shouldn't come.
      return new Promise((resolve) => setTimeout(resolve, 50))
    }
    await sees('4.44')
    await show()
    isLater = true
    services.changes.note()
    await show()
    await sees('8.88')
    await sees('2.22')
    await show()
    // One request each for the load and for the noted change; the shows before and after it add
    // none.
    expect([sentTo('/api/user/profile').length, sentTo('/api/user/agent/summary').length]).toEqual([2, 2])
  })

  it('quick entries ask each path once for their badges', async () => {
    // rows[0].n is read from the data and gives 2; returnAll reads from the whole answer, so
    // data.total gives 5. A path that leads nowhere shows no badge, even with a text of 9, while
    // the entry whose request brings nothing keeps its own 3.
    const list = [
      { api: '/api/test/counts', pn: 'rows[0].n' },
      { api: '/api/test/counts', pn: 'data.total', returnAll: true },
      { api: '/api/test/counts', pn: 'none', text: 9 },
      { api: '/api/test/down', pn: 'n', text: 3 },
    ]
    const { element, sentTo } = openPage({
      flow: [{ type: 'lnk', list }],
      answers: { '/api/test/counts': { data: { rows: [{ n: 2 }], total: '5' } } },
    })
    const badges = () => [...element.querySelectorAll('.badge')].map(({ textContent }) => textContent)
    await vi.waitFor(() => expect(badges()).toEqual(['2', '5', '3']))
    expect(sentTo('/api/test/counts')).toHaveLength(1)
  })

  it('a note is liked once however often it is tapped, and not at all under review', async () => {
    const { element, sees, sentTo, feedback } = openPage({
      flow: [{ type: 'moment', col: 2 }],
      answers: {
        '/api/moment/home/random': {
          data: [
            { id: 1, likedCount: 41 },
            { id: 2, status: 'wait' },
          ],
        },
        '/api/moment/liked': {},
      },
    })
    await sees('41')
    // Each heart is tapped twice in a row, before an answer can come. The first note must go from
    // 41 to 42 with one request; the second, which has the status wait, only brings the toast.
    for (const heart of element.querySelectorAll<HTMLElement>('.like')) for (const _ of [1, 2]) heart.click()
    await sees('42')
    expect(sentTo('/api/moment/liked').map(({ params }) => params)).toEqual([
      { relateId: '1', relateType: 'moment', action: '0' },
    ])
    expect(feedback.toast).toHaveBeenCalledWith('笔记正在审核中～,暂不支持点赞。', { duration: 2000 })
  })

  it('a crowd funding shows how far it has come, beyond its target too, and nothing without one', async () => {
    // Each pair is the amount reached and the target: 1 of 3 gives 33.33%, 6 of 3 gives 200%, and
    // a target of 0 gives no percentage, as there is nothing to divide by. The index in the list
    // becomes crowd_id.
    const data = [
      [1, 3],
      [6, 3],
      [5, 0],
    ].map(([crowd_amount, min_amount], crowd_id) => ({ crowd_id, goods_id: 1, crowd_amount, min_amount }))
    const { element, sees } = openPage({
      flow: [{ type: 'crowd' }],
      answers: { '/api/crowd/list': { data } },
    })
    await sees('立即支持')
    expect(element.textContent?.match(/[\d.]+%/g)).toEqual(['33.33%', '200%'])
  })
})
