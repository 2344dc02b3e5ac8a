/*
 * Mounts the whole centre on faked services and checks what the user reads, which requests go out
 * and which pages are opened. `openCentre` answers requests by path, mounts the page and waits
 * until it is drawn. The tests then tap buttons, change the store or emit `onShow`, and wait for
 * the text or the request that should follow, since loading is asynchronous.
 */
import { describe, expect, it, vi } from 'vitest'
import type { CompanyType, HomeConfig, MineConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages/stack'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import Centre from './index.vue'

// The mock draws nothing but keeps a `getData` method, so a parent that calls it through a ref
// still finds it.
vi.mock('@/areas/customer/VRelation.vue', () => ({
  __esModule: true,
  default: { render: () => null, methods: { getData() {} } },
}))

/**
 * The offset is written out, so the moment is the same in whatever time zone the tests run.
 */
const NOW = new Date('2026-03-01T08:00:00+08:00').getTime()
/**
 * The 7 matches the `user_id` in the default profile that `openCentre` answers with.
 */
const KEY = 'test_7_memberAuth'

interface Options extends FreshOptions {
  purpose?: CompanyType
  mine?: MineConfig
  shop?: ShopRecord
  /** The text that tells that the centre is drawn. */
  until?: string
}

/**
 * Opens the centre for a logged-in user of a social mall, unless the options say otherwise.
 * Answers given by a test are spread last and replace the default for the same path, while the
 * other defaults stay.
 */
async function openCentre(options: Options = {}) {
  const { purpose = 'social_mall', mine = {}, shop = { shop_id: 1 }, answers } = options
  const config: HomeConfig = { app: { purpose }, mine }
  // The merged `answers` must come after `...options`. The other way round, the table of the test
  // would push out the defaults, and the page would lack its configuration.
  const fresh = freshServices({
    token: 't',
    ...options,
    answers: {
      '/api/app/config/template': { data: config },
      '/api/home/conf': { data: { shop } },
      '/api/shop/info': { data: { shop, my_shop: shop.my_shop } },
      '/api/user/profile': { data: { info: { user_id: 7, phone: '13800138001', invitor_user_id: 1 } } },
      '/api/seller/profile': {},
      ...answers,
    },
  })
  const { element, page } = mountComponent(Centre, fresh.services, { url: '/pages/me/index' })
  const text = () => element.textContent ?? ''
  // The caption must match the whole trimmed text of a button. When no button has it, nothing is
  // clicked and nothing fails here; the wait or check after the tap is what notices.
  const tap = (caption: string) =>
    [...element.querySelectorAll('button')].find((button) => button.textContent?.trim() === caption)?.click()
  // The text for a network failure also ends the wait, so that tests of a failed load get their
  // page back instead of running into the timeout.
  await vi.waitUntil(() => text().includes(options.until ?? '我的') || text().includes('网络异常'))
  return { ...fresh, element, page, text, tap }
}

describe('a user without a profile', () => {
  it.each(['dealer', 'social_mall'] as const)(
    'of a %s keeps the login while the server cannot be reached, and can try again',
    async (purpose) => {
      // The answer is a function that reads this variable at each request, so setting it later
      // changes what the next try gets.
      let profile: HttpFailure | object = new HttpFailure('network')
      const { secrets, pages, sent, text, tap } = await openCentre({
        purpose,
        answers: { '/api/user/profile': () => profile },
      })
      // Once for the page and once for the login check.
      await vi.waitUntil(() => sent.filter(({ path }) => path === '/api/user/profile').length > 1)
      // Something that must not happen can't be waited for. The pause gives a wrong logout or
      // redirect time to show itself before the checks.
      await new Promise((resolve) => setTimeout(resolve, 50))
      expect(text()).not.toContain('登录')
      expect(secrets.get('test_token')).toBe('t')
      expect(pages.navigateTo).not.toHaveBeenCalled()
      expect(pages.reLaunch).not.toHaveBeenCalled()

      // The same page recovers after one tap, without a new login, because the token was kept.
      profile = { data: { info: { user_id: 7, nickname: '林晓晴' } } }
      tap('重新加载')
      await vi.waitUntil(() => text().includes('林晓晴'))
    },
  )

  it('of a dealer is logged out once the login has lapsed', async () => {
    const { secrets, pages } = await openCentre({
      purpose: 'dealer',
      answers: { '/api/user/profile': { code: -23, msg: '登录已失效' } },
    })
    await vi.waitUntil(() => pages.reLaunch.mock.calls.length)
    // Unlike an unreachable server, the refusal with code -23 costs the token. The user is sent to
    // the login with the encoded path of this page to come back to.
    expect(secrets.has('test_token')).toBe(false)
    expect(pages.reLaunch).toHaveBeenCalledExactlyOnceWith('/pages/login/index?reback=%2Fpages%2Fme%2Findex')
    expect(pages.navigateTo).not.toHaveBeenCalled()
  })
})

// The stored number is the moment from which the reminder may come again. With a cycle of 24 it is
// the current time plus 24 hours, 86,400,000 ms.
describe('the reminder to synchronise', () => {
  const DAY = 24 * 3_600_000
  const content = '请同步会员数据'

  it.each([
    ['comes again a day after it was shown', false, NOW + DAY],
    ['comes again until it is confirmed, when it has to be', true, undefined],
  ])('%s', async (_, force, postponed) => {
    // The clock stands still, so the stored moment can be compared exactly with `NOW + DAY`.
    vi.spyOn(Date, 'now').mockReturnValue(NOW)
    const { text, tap, kept, sent } = await openCentre({
      mine: { memberAuth: { cycle: 24, content, force } },
      answers: { '/api/vip/auth_sync': {} },
    })
    await vi.waitUntil(() => text().includes(content))
    // Without `force`, showing the reminder already postpones it. With `force`, nothing is stored
    // until the user confirms, so leaving the page doesn't silence it.
    expect(kept.get(KEY)).toBe(postponed)
    tap('确定')
    // Read straight after the tap, with no wait between: the new moment has to be stored without
    // waiting for the server's answer.
    expect(kept.get(KEY)).toBe(NOW + DAY)
    await vi.waitUntil(() => sent.some(({ path }) => path === '/api/vip/auth_sync'))
    vi.restoreAllMocks()
  })

  it('rests until it is due', async () => {
    const { text } = await openCentre({
      mine: { memberAuth: { cycle: 24, content } },
      stored: { [KEY]: Date.now() + DAY },
    })
    // The wait for another part of the page comes first, as the missing reminder would prove
    // nothing on a page that isn't drawn yet.
    await vi.waitUntil(() => text().includes('更多'))
    expect(text()).not.toContain(content)
  })
})

// Both entries name the same `api` and differ in `pn`, a dotted path into the answer: 'a' gives 11
// and 'b.c' gives 22. One request has to serve both.
it('asks once for the numbers of one path, and never shows them to the next user', async () => {
  let points: object = { data: { a: 11, b: { c: 22 } } }
  const { sent, text, page, services } = await openCentre({
    mine: {
      meBuyer: {
        data: [
          { name: '积分', api: '/api/test/points', pn: 'a' },
          { name: '等级分', api: '/api/test/points', pn: 'b.c' },
        ],
      },
    },
    answers: { '/api/test/points': () => points },
  })
  await vi.waitUntil(() => text().includes('11积分22等级分'))
  expect(sent.filter(({ path }) => path === '/api/test/points')).toHaveLength(1)

  // The next request fails and the user is now another one. Both numbers must turn into dashes,
  // since keeping the last good answer would show user 8 the points of user 7.
  points = { code: 5 }
  services.store.changUserInfo({ info: { user_id: 8 } })
  emit(page, 'onShow')
  await vi.waitUntil(() => text().includes('-积分-等级分'))
})

it('shows a block of goods with the title and the cells of its query', async () => {
  const { sent, text } = await openCentre({
    mine: {
      meBlock: [{ type: 'good', query: { condition: 'goods_tag', goods_tag: 4, title: '新品', col: 2 } }],
    },
    answers: { '/api/goods/list': { data: [{ goods_id: 1, goods_name: '面霜' }] } },
  })
  // `waitFor` repeats a check that throws, whereas the `waitUntil` used elsewhere repeats one
  // until it is truthy.
  await vi.waitFor(() => expect(text()).toMatch(/新品\s*更多\s*面霜/))
  expect(document.querySelector('.goods-cell.small')).not.toBeNull()
  const asked = sent.find(({ path }) => path === '/api/goods/list')
  // The tag 4 of the query goes out as `tag_id`, and the numbers are sent as text.
  expect(asked?.params).toEqual({ is_shows: '0,1', shop_id: '1', tag_id: '4' })
})

// The shop in view and the user's own shop share the id 3, which makes this user a seller here, so
// the seller's tab comes first.
it('opens on the tab that a seller chose last, and on the personal one for a buyer', async () => {
  const shop = { shop_id: 3, my_shop: { shop_id: 3 } }
  const { page, text, tap, services } = await openCentre({ purpose: 'agent', shop })
  await vi.waitUntil(() => text().includes('商品管理') || text().includes('待发货'))
  expect(text()).not.toContain('更多')

  tap('个人中心')
  await vi.waitUntil(() => text().includes('更多'))
  // Showing the page again must not throw the seller back to their first tab. The short pause lets
  // a wrong change happen before the check.
  emit(page, 'onShow')
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(text()).toContain('更多')

  tap('卖家管理')
  // This value outranks the tab tapped just before: the next `onShow` opens the personal one.
  services.store.setVal({ key: 'onGoshop', val: 'buyer' })
  emit(page, 'onShow')
  await vi.waitUntil(() => text().includes('切换到卖家') && text().includes('更多'))
})

// A block without `identity` is for everyone. It is also the text waited for, because it appears
// for both identities.
it.each([
  ['seller', ['我的钱包', '店主数字', '店主菜单', '公共菜单']],
  ['clerk', ['公共菜单']],
])('shows a %s only the blocks of that identity', async (identity, shown) => {
  const list = [{ name: '入口', url: '/pages/index' }]
  const { text } = await openCentre({
    purpose: 'agent',
    shop: { shop_id: 3, my_shop: { shop_id: 3 } },
    mine: {
      meSeller: {
        accountIdentity: ['seller'],
        tkbIdentity: ['seller'],
        data: [{ name: '店主数字', identity: ['seller'] }],
        list: [
          { title: '店主菜单', identity: ['seller'], list },
          { title: '公共菜单', list },
        ],
      },
    },
    answers: {
      '/api/user/profile': { data: { identity, info: { user_id: 7, phone: '1', invitor_user_id: 1 } } },
    },
    until: '公共菜单',
  })
  const blocks = ['我的钱包', '店主数字', '店主菜单', '公共菜单']
  expect(blocks.filter((block) => text().includes(block))).toEqual(shown)
  expect(text().includes('Morlune')).toBe(identity === 'seller')
})

// The lapsed login is met by a tap here, so the login page is opened on top with a way back, and
// exactly once.
it('offers the login to whoever asks for their member code after it has lapsed', async () => {
  const { element, pages, services } = await openCentre({
    mine: { agent: { showMineCode: 1 } },
    answers: { '/api/vip/code/get_code': { code: -23, msg: '登录已失效' } },
  })
  // The login page has been shown before.
  services.store.setLoginStatus(1)
  element.querySelector<HTMLElement>('[aria-label=会员码]')?.click()
  await vi.waitUntil(() => pages.navigateTo.mock.calls.length)
  expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index?back=1')
})

it('turns to the own shop in place, even when the server refuses the switch', async () => {
  const own = { shop_id: 3 }
  const { element, text, pages, sent } = await openCentre({
    purpose: 'agent',
    answers: {
      '/api/shop/info': ({ params }) => ({
        data: { shop: params.shop_id ? own : { shop_id: 1 }, my_shop: own },
      }),
    },
  })
  await vi.waitUntil(() => text().includes('回我的店铺'))
  // Counting the profile requests before and after the click shows that the page loaded its data
  // again, and didn't merely change its captions.
  const loads = () => sent.filter(({ path }) => path === '/api/user/profile').length
  const before = loads()
  element.querySelector<HTMLElement>('button.banner')?.click()
  await vi.waitUntil(() => text().includes('卖家管理') && loads() > before)
  expect(text()).not.toContain('回我的店铺')
  // A page that opens anew would ask for the shop that the server still remembers.
  expect(pages.redirectTo).not.toHaveBeenCalled()
  // Neither way of opening a page may be used, so the switch has to happen within the mounted one.
  expect(pages.reLaunch).not.toHaveBeenCalled()
})
