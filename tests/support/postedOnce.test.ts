/*
 * Posts forms over a line that loses answers or requests, and checks that each post counts once on
 * the server and that the user is told what happened. Each form is described as data: its page,
 * what is tapped and typed, what it posts, and the list where the result shows. For every test,
 * begin builds fresh services around the lossy line and returns the steps, which share that line
 * and one mounted page. A test counts the list, fills in the page, taps, and counts again,
 * changing the state of the line in between. The count before must be taken ahead of the first
 * tap, or the difference means nothing.
 */
import { describe, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { serverPath } from '@/common/ajax'
import type { Services } from '@/common/services'
import { emit } from '@/platform/pages'
import { address, createLossyLine, tap, type } from './lossyLine'
import { mountComponent } from './mount'
import { freshServices } from './services'

/**
 * The steps run in the order opens, pictures, types, taps, and another try repeats only the taps.
 * Defaults are applied where a field is read: no company means velmora-mall, no user means the
 * plain dev-login token, no pictures means that no upload is expected. The page is a function, so
 * its module is loaded only when its road is run.
 */
interface Road {
  company?: string
  user?: number
  page: () => Promise<{ default: Component }>
  url: string
  /** What lies in the phone's storage, such as a draft. */
  stored?: Record<string, unknown>
  /** What is tapped once, before the user types. */
  opens?: string[]
  /** That opens a sheet, which a reload closes. */
  inSheet?: boolean
  /** How many pictures that uploads. */
  pictures?: number
  /** What the scanner then reads. */
  scans?: string
  /** Texts by the names of their fields. */
  types?: Record<string, string>
  /** What is tapped again at another try. */
  taps: string[]
  /**
   * The post whose answer gets lost. It must match what the page really sends, otherwise nothing
   * is lost and the check of hasLost fails.
   */
  sends: string
  /** Where it then stands. */
  list: [path: string, params?: object]
  /** The page that tells of the success; else a toast does. */
  leads?: string
  /** How many rows; none where another record goes for it. One unless said otherwise. */
  adds?: number
  /** What is typed over the first texts after a lost answer. */
  corrects?: Record<string, string>
}

/**
 * The keys serve as test names and are also looked up by the two lists of names further down.
 * Those lookups are cast to Road, so the compiler won't notice a key that was renamed here only.
 * The Chinese texts have to match what the pages show, as buttons and fields are found by them.
 */
const ROADS: Record<string, Road> = {
  'a comment on a note': {
    // With a page size of 1 the rows can't show a growth beyond one, so the count depends on the
    // total that comes with the page.
    page: () => import('@/pages_sub/community/detail_image.vue'),
    url: '/pages_sub/community/detail_image?id=901&type=image',
    opens: ['说点什么'],
    inSheet: true,
    types: { 评论: '好的' },
    taps: ['发布'],
    corrects: { 评论: '好的，谢谢' },
    sends: '/api/comment/save',
    list: ['/api/comment/list', { id: 901, startIndex: 0, pageSize: 1 }],
  },
  'a reply to a comment': {
    page: () => import('@/pages_sub/community/detail_image.vue'),
    url: '/pages_sub/community/detail_image?id=901&type=image',
    opens: ['被种草了'],
    inSheet: true,
    types: { 评论: '同款' },
    taps: ['发布'],
    sends: '/api/comment/reply/save',
    list: ['/api/comment/reply/list', { id: 90100, startIndex: 0, pageSize: 1 }],
  },
  'a comment on an article': {
    page: () => import('@/pages_sub/dynamics/article_detail.vue'),
    url: '/pages_sub/dynamics/article_detail?id=9501',
    opens: ['说点什么'],
    inSheet: true,
    types: { 请输入评论: '好的' },
    taps: ['发布'],
    sends: '/api/moment2/content/comment/create',
    list: ['/api/moment2/content/comment/list', { content_id: 9501 }],
  },
  'a note': {
    // The title and the picture come from the stored draft, so nothing is typed at first. The
    // picture already has its addresses, and no upload is waited for.
    page: () => import('@/pages_sub/community/add.vue'),
    url: '/pages_sub/community/add',
    stored: {
      dy_title: '今日打卡',
      c_image: [{ originUrl: address('1'), thumbUrl: address('1_400') }],
    },
    taps: ['发表笔记', '确定'],
    corrects: { 正文: '第一天' },
    sends: '/api/moment/pub/zone/image',
    list: ['/api/moment/home/moment', { userId: 1001, type: 'all', category: 'node' }],
  },
  'a question': {
    page: () => import('@/pages_sub/explore/add.vue'),
    url: '/pages_sub/explore/add',
    stored: { ex_title: '怎么选？' },
    taps: ['发表', '确定'],
    sends: '/api/moment/pub/question',
    list: ['/api/moment/question/my/list'],
  },
  'an answer': {
    page: () => import('@/pages_sub/explore/answer.vue'),
    url: '/pages_sub/explore/answer?id=701',
    types: { 回答: '选大的' },
    taps: ['发表', '确定'],
    sends: '/api/moment/pub/react',
    list: ['/api/moment/react/my/list'],
  },
  'a review': {
    // One post makes two rows in this list. With 3 rows before, success means 5.
    page: () => import('@/pages_sub/comment/writing.vue'),
    url: '/pages_sub/comment/writing?order_id=100004',
    types: { 评价内容: '很新鲜' },
    corrects: { 评价内容: '很新鲜，就是小了点' },
    taps: ['提交评价'],
    sends: '/api/goods/remark/create',
    list: ['/api/goods/remark/list/by_order', { orderId: 100004 }],
    adds: 2,
  },
  "a customer's record": {
    company: 'velmora-admin',
    page: () => import('@/pages_sub/me/relation/customer.vue'),
    url: '/pages_sub/me/relation/customer?id=500101&tab=record',
    opens: ['添加记录'],
    types: { 记录: '已电话联系' },
    taps: ['提交'],
    corrects: { 记录: '已电话联系，明天再谈' },
    sends: '/api/customer/interaction/create',
    list: ['/api/customer/interaction/list', { customer_user_id: 5006 }],
  },
  "a live's preview": {
    company: 'velmora-live',
    // The mocked picker hands over three pictures at every road, but this page is expected to
    // upload just one of them.
    page: () => import('@/pages_sub/live/start_play.vue'),
    url: '/pages_sub/live/start_play?type=2',
    opens: ['选封面'],
    pictures: 1,
    types: { 直播间名称: '周末好物' },
    taps: ['发布预告', '确认'],
    sends: '/api/live/preacquaint/pub',
    list: ['/api/live/preacquaint/listByUser'],
  },
  'an accepted invitation to a store': {
    company: 'velmora-agent',
    user: 3008,
    // The token becomes dev-login-3008. Success is seen by the page it leads to, not by a toast.
    page: () => import('@/pages_third/shop/shoppers_invite.vue'),
    url: '/pages_third/shop/shoppers_invite?shop_id=3002&invite_code=YX3004&ddl=4102444800',
    taps: ['接受邀请'],
    sends: '/api/shop/manage/guide/create',
    list: ['/api/seller/shops'],
    leads: '/pages/index?shop_id=3002',
  },
  "a claim's vouchers": {
    company: 'velmora-dealer',
    page: () => import('@/pages_third/active/voucher_add.vue'),
    url: '/pages_third/active/voucher_add?id=6011&aid=601',
    opens: ['添加'],
    pictures: 3,
    taps: ['提交'],
    sends: '/api/policy/claim/voucher/submit',
    list: ['/api/policy/claim/voucher/list', { exchangeItemId: 6011, activeId: 601 }],
  },
  "a correction of a meeting's expenses": {
    company: 'velmora-dealer',
    // The list must keep its length, so the count alone would also pass if nothing had been
    // posted. That the post got as far as the server's answer is shown by hasLost, and the success
    // by the toast.
    page: () => import('@/pages_third/active/bao_add.vue'),
    url: '/pages_third/active/bao_add?aid=601&rid=2&mid=71&id=92',
    corrects: { 备注: '含停车费' },
    taps: ['提交'],
    sends: '/api/policy/reimbursement/add',
    list: ['/api/policy/reimbursement/list', { activeId: 601, rightId: 2 }],
    adds: 0,
  },
  "an invoice's title": {
    page: () => import('@/pages_sub/invoice/rise_add.vue'),
    url: '/pages_sub/invoice/rise_add',
    types: { 公司名称: '新梢贸易有限公司', 税号: '91310115MA1K000003', 邮箱: 'a@b.cn' },
    corrects: { 税号: '91310115MA1K000004' },
    taps: ['保存'],
    sends: '/api/invoice/title/add',
    list: ['/api/invoice/title/list'],
  },
  "an invoice's request": {
    page: () => import('@/pages_sub/invoice/add.vue'),
    url: '/pages_sub/invoice/add?id=100004%2C100021',
    types: { 公司名称: '新梢贸易有限公司', 税号: '91310115MA1K000003', 邮箱: 'a@b.cn' },
    corrects: { 税号: '91310115MA1K000004' },
    taps: ['提交'],
    sends: '/api/invoice/create',
    list: ['/api/invoice/record'],
  },
  'a booking of scanned codes': {
    company: 'velmora-dealer',
    // The scanned code must be set before the page opens, because the tap on the scan button is
    // one of the opening steps.
    page: () => import('@/pages_sub/fake/selfWilledScan.vue'),
    url: '/pages_sub/fake/selfWilledScan',
    scans: 'B200010N1',
    opens: ['自用扫码'],
    taps: ['完成扫码', '确定'],
    sends: '/api/securityCode/mix/logistics',
    list: ['/api/securityCode/logistics/record/list', { type: 'out' }],
  },
  'a real name': {
    page: () => import('@/pages_sub/me/real/add.vue'),
    url: '/pages_sub/me/real/add',
    types: { 真实姓名: '李雷', 身份证号: '110101199003070011' },
    taps: ['保存'],
    sends: '/api/user/realname/add',
    list: ['/api/user/realname/list'],
  },
  'a sub-account': {
    // Both password fields are corrected together, so that they still agree at the second try.
    page: () => import('@/pages_sub/account/sub_account_add.vue'),
    url: '/pages_sub/account/sub_account_add',
    types: { 姓名: '小满', 帐号: 'xiaoman01', 密码: 'abc123', 确认密码: 'abc123' },
    corrects: { 密码: 'abc1234', 确认密码: 'abc1234' },
    taps: ['保存'],
    sends: '/api/user/sub_account/add',
    list: ['/api/user/sub_account/list'],
  },
  'a customer': {
    company: 'velmora-admin',
    page: () => import('@/pages_four/custom/add.vue'),
    url: '/pages_four/custom/add',
    types: { 姓名: '小满', 手机号: '13900000077' },
    taps: ['保存'],
    sends: '/api/shop/user/create',
    list: ['/api/customer/list'],
  },
  'a freight template': {
    company: 'velmora-agent',
    user: 3004,
    page: () => import('@/pages_third/freight/add.vue'),
    url: '/pages_third/freight/add?ltype=STORE',
    types: { 模板名称: '同城', 基础费用: '5' },
    corrects: { 基础费用: '8' },
    taps: ['保存'],
    sends: '/api/store/template/create',
    list: ['/api/store/template/list'],
  },
  'a bank card in place of another': {
    // The code is asked for before anything is typed. The new card takes the place of another, so
    // the list doesn't grow.
    page: () => import('@/pages_four/member/bind_card.vue'),
    url: '/pages_four/member/bind_card?t=1&id=1',
    opens: ['获取验证码'],
    types: { 请填写持卡人姓名: '林小晴', 请填写验证码: '888888' },
    corrects: { 请填写持卡人姓名: '林晓晴' },
    taps: ['确认换绑', '确定'],
    sends: '/api/bank/card/binder',
    list: ['/api/bank/card/list/V2', { customerType: 'person' }],
    adds: 0,
  },
  'a merchant account': {
    company: 'velmora-agent',
    // Nothing is opened or typed: the form is sent as the page fills it in by itself.
    page: () => import('@/pages_third/account/open.vue'),
    url: '/pages_third/account/open?typeId=0',
    taps: ['提交'],
    sends: '/api/open/account',
    leads: '/pages_third/account/result?status=0',
    list: ['/api/account/list'],
  },
}

/**
 * Counts by the total if the answer has one, otherwise by the rows in data. The road's own params
 * are spread last and so win over the defaults for page and num.
 */
async function lengthOf({ $ajax }: Services, [path, params = {}]: Road['list']) {
  const { page, data } = await $ajax(serverPath(path), { page: 1, num: 1, ...params }).promise()
  return page?.total ?? (data as unknown[]).length
}

/**
 * Prepares one user on one phone with one line. With breaks set, the network stays away after the
 * lost answer until the test sets isCut to false.
 */
async function begin(road: Road, breaks: boolean) {
  const { line, http } = createLossyLine(road.sends, breaks)
  const { services, feedback, pages, pickers, scanner } = freshServices({
    token: road.user ? `dev-login-${road.user}` : 'dev-login',
    config: { header_platform: road.company ?? 'velmora-mall' },
    stored: road.stored,
    modules: { http },
  })
  pickers.images.mockResolvedValue([1, 2, 3].map((n) => ({ path: `local:${n}`, name: `${n}.png`, size: 1 })))
  if (road.scans) scanner.scan.mockResolvedValue(road.scans)
  const { store } = services
  // The store is filled before any page is mounted, so a page finds its user, shop and settings
  // when it loads.
  store.followLink({})
  await Promise.all([store.getProfile(), store.getShop(), store.getHomeConfig()])

  // Wrapped only now, so that the requests of the setup are not among the looks. The original is
  // called without its object and must not rely on this.
  const { request } = http
  const looks: boolean[] = []
  http.request = (asked) => {
    if (asked.url.includes(road.list[0])) looks.push(services.loading.holdsBack)
    return request(asked)
  }

  // Does nothing until a page has been shown. From then on, show first removes the old page and
  // then mounts a new one on the same services: what the component held is lost, while what was
  // put in storage stays, as after a reload.
  let drop = () => {}
  async function show() {
    drop()
    const { page, unmount } = mountComponent((await road.page()).default, services, { url: road.url })
    drop = () => {
      // Nobody has left it.
      page.listeners.clear()
      // Comes after the listeners are cleared, so unmounting can't set off a handler that the page
      // registered for being left.
      unmount()
    }
    // Handlers are registered while the component is set up, so the events can only follow the
    // mounting, loading before showing.
    emit(page, 'onLoad', page.query)
    emit(page, 'onShow')
  }

  return {
    line,
    /** Whether the phone's back key was held, each time the app has looked at the list. */
    looks,
    length: () => lengthOf(services, road.list),
    // Only the last toast counts, so a message that another one replaces between two tries is
    // missed. As long as there is none, the assertion fails on undefined and waitFor tries again.
    told: (text: string) => vi.waitFor(() => expect(feedback.toast.mock.lastCall?.[0]).toContain(text)),
    /** In a toast or on the page. */
    toldOfLoss: (text: string) =>
      vi.waitFor(() =>
        expect([feedback.toast.mock.lastCall, document.body.textContent].join()).toContain(text),
      ),
    // The dialog is waited for first. Only then can the absence of a success toast mean something,
    // as at the start there is none in any case.
    async toldOfFirst() {
      await vi.waitFor(() =>
        expect(feedback.modal.mock.lastCall?.[0].content).toContain('之后的修改没有保存'),
      )
      expect(feedback.toast.mock.calls.join()).not.toContain('成功')
    },
    // Accepts a redirect or a relaunch, but not navigateTo. The last calls are joined into one
    // text, so the start of the address is enough.
    ledTo: (start: string) =>
      vi.waitFor(() =>
        expect([pages.redirectTo, pages.reLaunch].map(({ mock }) => mock.lastCall).join()).toContain(start),
      ),
    // One after the other, since a confirming button such as 确定 may only appear after the tap
    // before it.
    async act() {
      for (const text of road.taps) await tap(text)
    },
    show,
    async open(types = road.types ?? {}) {
      await show()
      for (const text of road.opens ?? []) await tap(text)
      // An exact match: with too few or too many uploads this waits until the time is up.
      await vi.waitUntil(() => line.uploads === (road.pictures ?? 0))
      // The pictures join the form.
      await new Promise((resolve) => setTimeout(resolve))
      for (const [name, text] of Object.entries(types)) await type(name, text)
    },
  }
}

// In the first case the app has to find out by itself that its post stands, as the test doesn't
// tap again. In the second the user is told of the timeout, the network returns, and the same taps
// must not make a second record.
describe.each([
  ['an answer is lost', false],
  ['the network is lost with an answer', true],
])('when %s', (_, breaks) => {
  test.each(Object.entries(ROADS))('%s stands once, and its user is told of the success', async (_, road) => {
    const { line, length, told, toldOfLoss, ledTo, act, open } = await begin(road, breaks)
    const before = await length()
    await open()
    await act()
    if (breaks) {
      await toldOfLoss('网络超时')
      line.isCut = false
      await act()
    }
    await (road.leads ? ledTo(road.leads) : told('成功'))
    // Comparing hasLost as well keeps the test from passing when no answer was lost at all. With 4
    // rows before and one added, this expects true and 5.
    expect([line.hasLost, await length()]).toEqual([true, before + (road.adds ?? 1)])
  })
})

// The line starts to drop only after the page is open, so the loading of the page is not affected.
test.each(Object.entries(ROADS))('%s that never arrives is no success', async (_, road) => {
  const { line, length, toldOfLoss, act, open } = await begin(road, false)
  const before = await length()
  await open()
  line.drops = true
  await act()
  await toldOfLoss('网络异常')
  expect(await length()).toBe(before)
})

/** What was entered is still there. */
const RELOADED = [
  'a comment on a note',
  'a reply to a comment',
  'a comment on an article',
  'a note',
  'a question',
  'an answer',
  'a review',
  "a live's preview",
  "a claim's vouchers",
  'a freight template',
  'a merchant account',
  'a bank card in place of another',
  "an invoice's title",
  "an invoice's request",
  'a customer',
  'a real name',
]
// Uses show instead of open for the second page, so nothing is typed again and the post can only
// succeed with what the phone has kept. Where the form was in a sheet, that sheet is opened again
// first: for a comment on a note, 说点什么 is tapped, then 发布.
test.each(RELOADED)('%s stands once though the phone drops the page after a lost answer', async (name) => {
  const road = ROADS[name] as Road
  const { line, length, told, ledTo, act, open, show } = await begin(road, true)
  const before = await length()
  await open()
  await act()
  await told('网络超时')
  line.isCut = false
  await show()
  if (road.inSheet) for (const text of road.opens ?? []) await tap(text)
  await act()
  await (road.leads ? ledTo(road.leads) : told('成功'))
  expect(await length()).toBe(before + (road.adds ?? 1))
})

// The second try carries other words, so it is not the same post. The comment 好的 becomes 好的，谢谢,
// yet the list may grow by the first one only, and a dialog must say that the change was not
// saved.
test.each(Object.entries(ROADS).filter(([, { corrects }]) => corrects))(
  'who corrects %s after a lost answer learns that the first one stands',
  async (_, road) => {
    const { line, length, toldOfLoss, toldOfFirst, act, open } = await begin(road, true)
    const before = await length()
    await open()
    await act()
    await toldOfLoss('网络超时')
    line.isCut = false
    for (const [name, text] of Object.entries(road.corrects ?? {})) await type(name, text)
    await act()
    await toldOfFirst()
    expect(await length()).toBe(before + (road.adds ?? 1))
  },
)

/** Its page can be left at any time, but not between the tap and the request. */
const UNSEEN = [
  'a note',
  'a question',
  'an answer',
  'a review',
  "a claim's vouchers",
  "a correction of a meeting's expenses",
  "an invoice's request",
]
test.each(UNSEEN)('nobody who goes back right after the tap has %s sent unseen', async (name) => {
  const { looks, told, act, open } = await begin(ROADS[name] as Road, false)
  await open()
  // Emptied in place, because the wrapped request goes on pushing to this same array. Looks from
  // the loading of the page don't count.
  looks.splice(0)
  await act()
  await told('成功')
  expect(looks).not.toContain(false)
  // Without this an empty array would pass, and a page that never looked at the list would go
  // unnoticed.
  expect(looks).toContain(true)
})

// The draft is left out and the question typed, so that it can be asked twice. From 4 rows the
// first makes 5, the dropped one leaves 5, and its retry makes 6. If the app took the older
// question for the lost one, it would stop at 5. The toast of the loss comes between the two
// successes, so the last check can't be met by the first toast.
test('a question asked again in the same words is not taken for the first', async () => {
  const road = { ...(ROADS['a question'] as Road), stored: {}, types: { 写下你的问题: '怎么选？' } }
  const { line, length, told, act, open } = await begin(road, false)
  const before = await length()
  await open()
  await act()
  await told('成功')
  await open()
  line.drops = true
  await act()
  await told('网络异常')
  await act()
  await told('成功')
  expect(await length()).toBe(before + 2)
})
