/*
 * Checks that people who come by a shared link end up on the right pages, and that the inviter's
 * code and the shop survive the login on the way. `DOORS` lists the cases as data, `GUESTS` says
 * how each kind of person logs in, and `enter` plays one case: it opens the link, taps if needed,
 * logs in, and compares the open pages and the requests. Links opened at the start run with
 * hurried taps, and those followed in a running app at the normal pace.
 */
import { type App, test as base, expect } from './app'
import { push, sentTo, tapEntry } from './hands'
import { bindPhone, logInByCode, logInByPassword } from './loggingIn'
import type { Company } from './phone'

/** Taps that come as quickly as these find `goPage` deaf after each link that it has followed. */
const hurried = base.extend({ isHurried: true })

/** Who comes: the user who is signed in at first, and how they log in on the way. */
const GUESTS = {
  'a visitor': { user: 'none', logIn: ({ page }: App) => logInByCode(page) },
  'a newcomer': { user: 'none', logIn: ({ page }: App) => logInByCode(page, '13900001111') },
  'an employee': { user: 'none', logIn: ({ page }: App) => logInByPassword(page) },
  'an applicant': { user: 'none', logIn: ({ page }: App) => logInByCode(page, '13900139200') },
  'somebody with another account': {
    user: 1002,
    // This person is signed in already, so the way to another account has to be chosen before the
    // code can be entered.
    logIn: async ({ page }: App) => {
      await page.getByText('帐号登录').click()
      await logInByCode(page)
    },
  },
  'a user without a phone': { user: 1002, logIn: ({ page }: App) => bindPhone(page, '13900002222') },
  'the owner of another shop': { user: 3004, logIn: async () => {} },
} as const

/**
 * One case for `enter`, which uses the fields in the order of the visit: who comes, what is
 * opened, what is tapped, which pages are open at the end and what was sent. A case states only
 * what differs from the plain one, in which the link starts the app, the page asks for the login
 * by itself and nothing else is open afterwards.
 */
interface Door {
  who: keyof typeof GUESTS
  company: Company
  link: string
  /** The link is followed while the app runs. */
  isRunning?: true
  /** What asks for the login, where the page doesn't by itself. */
  tapped?: string
  /** The open pages after the login. Missing: only the linked one. */
  ends?: string[]
  /** A later request, and the shop and the code that it carries. */
  carries: [path: string, params: Record<string, string | number>]
}

/**
 * A link to the home page that opens `url` above it. Encoding keeps the inner query from mixing
 * with the outer one: `/pages_third/active/lottery?id=801` becomes one parameter ending in
 * `%3Fid%3D801`, and the code and shop in `more` stay with the home page.
 */
const inner = (url: string, more: string) => `/pages/index?${more}&url=${encodeURIComponent(url)}`
/**
 * `enter` looks at these requests in each case, also where `carries` names another path.
 */
const VISIT = '/api/radar/action'
const LOGIN = '/api/wx_app/login'

/**
 * The key becomes the test's name. `ends` lists the pages from the bottom up, with the query each
 * was opened with, so a changed `link` usually means a changed `ends`. Values in `carries` are
 * compared with their type: the shop is the text '1002' in a visit but the number 1002 in
 * `/api/user/in_shop`.
 */
const DOORS: Record<string, Door> = {
  'a live': {
    who: 'a newcomer',
    company: 'mall',
    link: '/pages_sub/live/index?roomId=10040&companyId=1000&invite_code=YX1004&shop_id=1002',
    tapped: '关注',
    carries: [VISIT, { type: 'live_share', shop_id: '1002', invite_code: 'YX1004' }],
  },
  'a live, while the app runs': {
    who: 'a newcomer',
    company: 'mall',
    link: '/pages_sub/live/index?roomId=10040&companyId=1000&invite_code=YX1004&shop_id=1002',
    isRunning: true,
    tapped: '关注',
    ends: [
      '/pages/index',
      '/pages_sub/live/index?roomId=10040&companyId=1000&invite_code=YX1004&shop_id=1002',
    ],
    carries: [VISIT, { type: 'live_share', shop_id: '1002', invite_code: 'YX1004' }],
  },
  'a preview of the live-only build': {
    who: 'a newcomer',
    company: 'live',
    link: '/pages_sub/live/notice?id=2&companyId=6000&invite_code=YX6004&shop_id=6002',
    carries: [VISIT, { type: 'live_share', shop_id: '6002', invite_code: 'YX6004' }],
  },
  'a goods of the live-only build': {
    who: 'a newcomer',
    company: 'live',
    link: '/pages/goods/detail?goods_id=60001&company_id=6000&invite_code=YX6004&shop_id=6002',
    carries: [VISIT, { type: 'shop', shop_id: '6002', invite_code: 'YX6004' }],
  },
  'a wheel': {
    who: 'a newcomer',
    company: 'mall',
    link: '/pages_third/active/lottery?id=801&invite_code=YX1004&shop_id=1002',
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  "a wheel of the build's own company": {
    who: 'a newcomer',
    company: 'mall',
    link: '/pages_third/active/lottery?id=801&invite_code=YX1004&shop_id=1002&header=velmora-mall',
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  'a wheel for another account': {
    who: 'somebody with another account',
    company: 'mall',
    link: '/pages_third/active/lottery?id=801&invite_code=YX1004&shop_id=1002',
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  'a wheel above the home page': {
    who: 'a user without a phone',
    company: 'mall',
    link: inner('/pages_third/active/lottery?id=801', 'shop_id=1002&invite_code=YX1004'),
    ends: ['/pages/index?shop_id=1002&invite_code=YX1004', '/pages_third/active/lottery?id=801'],
    carries: [VISIT, { type: 'auth', shop_id: '1002', invite_code: 'YX1004' }],
  },
  'an outside live': {
    who: 'a newcomer',
    company: 'mall',
    link: '/pages_third/kuai/index?id=1&invite_code=YX1004',
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  "a member's application": {
    who: 'an applicant',
    company: 'mall',
    link: '/pages_third/examine/index?invite_code=YX1004',
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  "a member's invitation": {
    who: 'an applicant',
    company: 'mall',
    link: `/pages/index?url=${encodeURIComponent('/pages_third/examine/index?invite_code=YX1004')}`,
    ends: ['/pages/index', '/pages_third/examine/index?invite_code=YX1004'],
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
  "a guide's invitation": {
    who: 'a newcomer',
    company: 'agent',
    link: '/pages_third/shop/shoppers_invite?sid=3001&shop_id=3002&invite_code=YX3004&ddl=4102444800',
    tapped: '接受邀请',
    carries: [LOGIN, { invite_code: 'YX3004' }],
  },
  'a goods of an agent': {
    who: 'the owner of another shop',
    company: 'agent',
    link: inner('/pages/goods/detail?goods_id=30001', 'shop_id=3001&invite_code=YX3001'),
    ends: ['/pages/index?shop_id=3001&invite_code=YX3001', '/pages/goods/detail?goods_id=30001'],
    carries: [VISIT, { type: 'shop', shop_id: '3001', invite_code: 'YX3001' }],
  },
  "a dealer's invitation": {
    who: 'a newcomer',
    company: 'dealer',
    link: inner('/pages_sub/agent/index', 'invite_code=YX2001'),
    ends: ['/pages/index?invite_code=YX2001', '/pages_sub/agent/index'],
    carries: ['/api/agent/join/check_invitation', { code: 'YX2001' }],
  },
  "a dealer's price list": {
    who: 'a newcomer',
    company: 'dealer',
    link: '/pages_sub/goods/price?shop_id=2001&invite_code=YX2001',
    tapped: '登录',
    ends: ['/pages_sub/goods/price?shop_id=2001&invite_code=YX2001', '/pages_sub/agent/index'],
    carries: ['/api/agent/join/check_invitation', { code: 'YX2001' }],
  },
  "a tab that strangers don't see": {
    who: 'a visitor',
    company: 'dealer',
    link: '/pages/index?name=me&shop_id=2001&invite_code=YX2001',
    carries: [LOGIN, { invite_code: 'YX2001' }],
  },
  "a goods of an agent's shop": {
    who: 'a visitor',
    company: 'agent',
    link: '/pages/goods/detail?goods_id=30001&shop_id=3002&invite_code=YX3004',
    tapped: '分享',
    carries: [VISIT, { type: 'shop', shop_id: '3002', invite_code: 'YX3004' }],
  },
  'a goods in a shop of the mall': {
    who: 'a visitor',
    company: 'mall',
    link: inner('/pages/goods/detail?goods_id=10160', 'shop_id=1002&invite_code=YX1004'),
    tapped: '分享',
    ends: ['/pages/index?shop_id=1002&invite_code=YX1004', '/pages/goods/detail?goods_id=10160'],
    carries: ['/api/user/in_shop', { shopId: 1002 }],
  },
  "the centre of an agent's shop": {
    who: 'a visitor',
    company: 'agent',
    link: '/pages/index?name=me&shop_id=3002&invite_code=YX3004',
    tapped: '优惠券',
    ends: ['/pages/index?name=me&shop_id=3002&invite_code=YX3004', '/pages_third/me/coupon'],
    carries: ['/api/user/coupon/list', { shopId: '3002' }],
  },
  'one of several stores': {
    who: 'an employee',
    company: 'admin',
    link: '/pages/index?shop_id=5002',
    carries: ['/api/cart/goods/list', { shop_id: '5002' }],
  },
  'an entry of the own centre': {
    who: 'a visitor',
    company: 'mall',
    link: '/pages/index?name=me&shop_id=1002&invite_code=YX1004',
    tapped: '优惠券',
    ends: ['/pages/index?name=me&shop_id=1002&invite_code=YX1004', '/pages_third/me/coupon'],
    carries: [LOGIN, { invite_code: 'YX1004' }],
  },
}

/**
 * Reads the stack of pages from the browser's history entry. Before the app has written one the
 * list is empty, so a poll goes on instead of throwing.
 */
const openPages = ({ page }: App) =>
  page.evaluate<string[]>('(history.state?.pages ?? []).map(({ url }) => url)')

/**
 * The body shared by both groups of tests. It gets an entry of `DOORS`, whose name it has no use
 * for.
 */
async function enter([, door]: [string, Door], { app }: { app: App }) {
  const { who, company, link, isRunning, tapped, ends = [link], carries } = door
  const { user, logIn } = GUESTS[who]
  const [path, params] = carries
  await app.open(isRunning ? '/pages/index' : link, { company, user })
  if (isRunning) {
    // The menu shows that the home page is up; the link is pushed only then, so that it lands
    // above that page.
    await app.page.locator('#J_menu').waitFor()
    await push(app, link)
  }
  if (tapped) await tapEntry(app, tapped)
  // For the owner of another shop this does nothing, since they keep the account they came with.
  await logIn(app)
  // The whole list is compared, so a login page left in the stack or a page opened twice fails.
  // The longer timeout leaves room for the moves that follow a login.
  await expect.poll(() => openPages(app), { timeout: 15_000 }).toEqual(ends)
  // One fitting request among those sent to the path is enough, and it may carry further
  // parameters.
  await expect.poll(() => sentTo(app, path)).toContainEqual(expect.objectContaining(params))
  // Takes the shop from the outer query alone. The `?` of an encoded inner link is `%3F`, so
  // `split` doesn't cut there. A link without a shop gives null, and the next check is skipped.
  const named = new URLSearchParams(link.split('?')[1]).get('shop_id')
  const visits = await sentTo(app, VISIT)
  // Each visit has to name the link's shop, including any told before the login. Without visits
  // there is nothing to compare, and this passes.
  for (const visit of visits) if (named) expect(visit).toMatchObject({ shop_id: named })
  // The map is keyed by a visit's JSON text, so equal visits fall together. If A, B, A were sent,
  // the right side would be A, B and the comparison would fail.
  expect(visits, 'each visit is told once').toEqual([
    ...new Map(visits.map((one) => [JSON.stringify(one), one])).values(),
  ])
}

const doors = Object.entries(DOORS)
// A missing `isRunning` counts as false, so a case lands in exactly one of the two groups.
hurried.for(doors.filter(([, { isRunning }]) => !isRunning))('%s', enter)
// Nobody taps within half a second after a link has opened by itself.
base.for(doors.filter(([, { isRunning }]) => isRunning))('%s', enter)
