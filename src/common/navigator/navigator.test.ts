/*
 * Follows links, scanned codes and customer-service calls through the real navigator and checks
 * where they lead. Test cases build their own services with `freshServices`, set the store to the
 * state they need, make the call and then read the mocks of the platform's pages, maps, device and
 * feedback. The navigator keeps its tap guard, company, shop and sharer in the store, so several
 * calls on one set of services affect each other, and some cases rely on that. Time is faked, so
 * the guard stays shut until a case moves the clock.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { PageEntry } from '@/platform/pages'
import { freshServices } from '../../../tests/support/services'
import type { UserProfile } from '../api/account'
import type { LaunchQuery } from '../api/common'
import type { MineConfig } from '../api/home'
import type { Link } from '.'

// The 500 ms that shut out a second tap run on this clock. Two app pages opened on the same
// services without moving it count as one tap.
beforeEach(() => {
  vi.useFakeTimers()
})

/**
 * With a phone in the profile, an address that still reads `{_phone_}` shows that the navigator
 * left the placeholder alone, not that it had nothing to put there.
 */
const person = { info: { user_id: 7, invite_code: 'AB12', phone: '13800000000' } } as UserProfile
/**
 * The address is encoded as a whole, so that its own `?` and `&` stay inside `src`: `?x=1&y=2`
 * becomes `%3Fx%3D1%26y%3D2`.
 */
const web = (address: string) => `/pages/home/webview?src=${encodeURIComponent(address)}`

/** Follows one link and tells which navigations it led to. */
async function follow(link: Link, { token = 't' } = {}) {
  // An empty token sends pages to the login unless the configuration lists them as public.
  const { services, pages } = freshServices({ token })
  services.store.changUserInfo(person)
  await services.goPage(link)
  // Results are grouped by operation, not in order of time. An empty list means that the link
  // opened no page.
  return (['navigateTo', 'redirectTo', 'reLaunch'] as const).flatMap((operation) =>
    pages[operation].mock.calls.map(([url]) => `${operation} ${url}`),
  )
}

test.each<[string, Link, string[]]>([
  ['a web address', 'https://a.cn/?x=1&y=2', [`navigateTo ${web('https://a.cn/?x=1&y=2')}`]],
  ["a stranger's address", 'https://a.cn/?p={_phone_}', [`navigateTo ${web('https://a.cn/?p={_phone_}')}`]],
  ['a decorated page', 'page_12', ['navigateTo /pages/home/page?uri=page_12']],
  ['the home page', '/pages/index?name=me', ['reLaunch /pages/index?name=me']],
  ['a page', '/pages/me/account', ['navigateTo /pages/me/account']],
  [
    'a page in place of this one',
    { url: '/pages/me/account', replace: true },
    ['redirectTo /pages/me/account'],
  ],
  [
    'a retired path',
    '/pages/goods/group?id=5&from=/a?b=1',
    ['navigateTo /pages_third/goods/group?id=5&from=/a?b=1'],
  ],
  [
    'a page with an address inside',
    '/pages/me/agree?from=https://a.cn',
    ['navigateTo /pages/me/agree?from=https://a.cn'],
  ],
  ['a retired path alone', '/pages/me/coupon', ['navigateTo /pages_third/me/coupon']],
  ['another app', 'appid_wx1', []],
  ['nothing', '', []],
])('follows %s', async (_, link, opened) => {
  expect(await follow(link)).toEqual(opened)
})

test('a document opens outside the app, and a page about one inside', async () => {
  const { services, pages, device } = freshServices()
  services.store.changUserInfo(person)
  const report = services.trust('https://a.cn/report.PDF?by={_invite_code_}')
  // Neither link passes the tap guard or the login check, which apply to app pages alone. That is
  // why two in a row work here without a token or a move of the clock.
  for (const link of [report, 'https://a.cn/view?file=report.pdf']) await services.goPage(link)
  expect(device.openUrl.mock.calls).toEqual([['https://a.cn/report.PDF?by=AB12']])
  expect(pages.navigateTo.mock.calls).toEqual([[web('https://a.cn/view?file=report.pdf')]])
})

describe('trust', () => {
  // Of the three placeholders the navigator fills just the first; the other two are left for the
  // web host.
  const asking = 'https://a.cn/?i={_invite_code_}&p=_md5({_phone_})_&q={_phone_}'
  // `page` has to end with the name of the parameter that is to hold the link, without its `=`.
  const inside = (page: string, link: string) => `${page}=${encodeURIComponent(link)}`

  test('a trusted address gets the invitation code, and stays trusted', async () => {
    const { services, pages } = freshServices()
    services.store.changUserInfo(person)
    await services.goPage(services.trust(asking))
    const filled = 'https://a.cn/?i=AB12&p=_md5({_phone_})_&q={_phone_}'
    expect(pages.navigateTo).toHaveBeenCalledWith(web(filled))
    // Trust belongs to a whole address, and filling in the code makes a new one. The navigator
    // therefore trusts the result again; otherwise the web host would take it for a stranger's.
    expect(services.isTrusted(filled)).toBe(true)
  })

  test('it outlasts a reload', () => {
    const { services, windowStorage } = freshServices()
    services.trust(asking)
    // The second services share nothing with the first but the storage, so the answer has to come
    // from there.
    expect(freshServices({ modules: { windowStorage } }).services.isTrusted(asking)).toBe(true)
  })

  // The columns after the name are the company signed in to, whether the address is trusted there,
  // and whether it is trusted after the return to `test`, the company at home. Without a login, a
  // company that a link led to is not heard at all.
  test.each([
    ['that a link has led to', undefined, false, false],
    ['to which the user has signed in', 'other', true, false],
    ["of the user's own", 'own', true, true],
  ])('the word of a company %s', (_, app_code, isHeardThere, isHeardAtHome) => {
    const { services } = freshServices()
    const { store, trust, isTrusted } = services
    if (app_code !== 'own') store.followLink({ header: 'other' })
    if (app_code) store.changUserInfo({ ...person, app_code })
    trust(asking)
    // This has to be read before the company changes below, since the same address may get another
    // answer afterwards.
    const isHeard = isTrusted(asking)
    store.leaveLink()
    if (app_code !== 'own') store.changUserInfo({ ...person, app_code: 'test' })
    expect([isHeard, isTrusted(asking)]).toEqual([isHeardThere, isHeardAtHome])
  })

  // Trust in a link reaches an address inside it where a page is going to open that address, even
  // two levels deep, as in the home page's `url` holding the web host's `src`. It does not reach
  // text that a page merely shows or searches for, nor what another site's query holds.
  test.each([
    ['the web host', web(asking), true],
    ['the image viewer', inside('/pages_sub/image?src=a.png&url', asking), true],
    ['the home page and the web host', inside('/pages/index?url', web(asking)), true],
    ['a search word', inside('/pages/goods/search?name', asking), false],
    ['the query of a web address', inside('https://b.cn/?url', asking), false],
    ['a part of it', 'https://a.cn/', false],
  ])('through %s', (_, link, reaches) => {
    const { trust, isTrusted } = freshServices().services
    trust(link)
    expect(isTrusted(asking)).toBe(reaches)
  })
})

describe('without a login', () => {
  test('one login page opens, and knows the way back', async () => {
    const { services, pages } = freshServices()
    services.store.setLoginStatus(0)
    await services.goPage('/pages/me/address_list?c=1')
    // This asks for a token while the login opened by `goPage` is under way. Whether it is refused
    // doesn't matter here, just that no second page opens.
    await services.store.getToken().catch(() => {})
    expect(pages.navigateTo.mock.calls).toEqual([
      [`/pages/login/index?reback=${encodeURIComponent('/pages/me/address_list?c=1')}`],
    ])
  })

  test('a login page that a request has just opened gets to know the way', async () => {
    const { services, pages } = freshServices()
    services.store.setLoginStatus(0)
    // The navigator compares the current route with the login page's, which has no leading slash,
    // hence `slice(1)`. Without this mock it would not see that the login is open and would put a
    // second one on top.
    pages.navigateTo.mockImplementation((url) => {
      pages.current.mockReturnValue({ route: url.slice(1) } as PageEntry)
      return true
    })
    // The request has to come first: it opens the login page without a way back, and `goPage` then
    // replaces that page with one that has it.
    services.$ajax('/api/user/address/list')
    await services.goPage('/pages/me/address_list')
    expect(pages.navigateTo.mock.calls).toEqual([['/pages/login/index']])
    expect(pages.redirectTo.mock.calls).toEqual([
      [`/pages/login/index?reback=${encodeURIComponent('/pages/me/address_list')}`],
    ])
  })

  // Public pages are matched by the beginning of the whole link, query included. So `type=goods`
  // passes where `type=series` does not, and a public path inside `from=` opens nothing.
  test('public pages open, of the searches only those that are named', async () => {
    expect(await follow('/pages/goods/search?type=goods&name=a', { token: '' })).toEqual([
      'navigateTo /pages/goods/search?type=goods&name=a',
    ])
    for (const link of ['/pages/goods/search?type=series', '/pages/me/account?from=/pages/goods/detail'])
      expect((await follow(link, { token: '' }))[0]).toContain('/pages/login/index')
  })
})

// The taps fall at 0, 200 and 600 ms. The first shuts the guard until 500, the second is refused
// and does not prolong it, and the third opens. Had the second restarted the time, the guard would
// last until 700.
test('a second tap within half a second opens nothing', async () => {
  const { services, pages } = freshServices({ token: 't' })
  services.goPage('/pages/me/account')
  vi.advanceTimersByTime(200)
  services.goPage('/pages/me/account')
  vi.advanceTimersByTime(400)
  services.goPage('/pages/me/account')
  expect(pages.navigateTo).toHaveBeenCalledTimes(2)
})

// An empty latitude counts as missing. The coordinates arrive as numbers, and a name or address
// that is left out as empty text.
test('a place opens in the map only with both coordinates', async () => {
  const { services, maps } = freshServices()
  await services.goPage('location://,120.1')
  await services.goPage('location://30.2,120.1')
  expect(maps.open.mock.calls).toEqual([[{ latitude: 30.2, longitude: 120.1, name: '', address: '' }]])
})

describe('a scanned code', () => {
  async function scan(text: string) {
    const { services, pages, scanner, feedback } = freshServices({ token: 't' })
    services.store.changUserInfo(person)
    scanner.scan.mockResolvedValue(text)
    await services.goPage('scan://')
    // `goPage` resolves before the scanner has answered, so the outcome, one page or one toast,
    // has to be waited for.
    await vi.waitFor(() =>
      expect(pages.navigateTo.mock.calls.length + feedback.toast.mock.calls.length).toBe(1),
    )
    return pages.navigateTo.mock.calls[0]?.[0] ?? feedback.toast.mock.calls[0]?.[0]
  }

  // Values are decoded on reading and encoded again for the new page: `A%261` is read as `A&1`,
  // and written plainly its `&1` would start another parameter. A write-off code needs its order
  // id, order number and code together; what holds no serial number is followed as a shared link.
  test.each([
    ['AB12', '/pages_sub/fake/index?inner=1&sn=AB12'],
    ['https://x.cn/security-code?sn=A%261', '/pages_sub/fake/index?inner=1&sn=A%261'],
    [
      'https://x.cn/pages/order/write_off?orderId=7&orderNo=N7&code=1%262',
      '/pages/me/order_detail?id=7&whose=seller&code=1%262',
    ],
    ['https://x.cn/pages/order/write_off?orderId=7', '请使用正确的核销码'],
    // Whoever printed the code learns nothing about the user.
    ['https://x.cn/?p={_phone_}', web('https://x.cn/?p={_phone_}')],
  ])('%s', async (text, outcome) => {
    expect(await scan(text)).toBe(outcome)
  })
})

describe('a link from outside', () => {
  const shared = '/pages/index?shop_id=5&invite_code=AB12&url=%2Fpages%2Fgoods%2Fdetail%3Fgoods_id%3D3'

  test.each([
    ['a page', shared],
    ["a poster's code", `${window.location.origin}/#${shared}`],
    ['a shared web link', `https://m.velmora.example/#${shared}`],
  ])('opens %s and credits its sharer', (_, link) => {
    const { services, pages } = freshServices()
    services.goLink(link)
    expect(pages.reLaunch.mock.calls).toEqual([[shared]])
    expect(services.store.queryVal).toMatchObject({ invite_code: 'AB12', shopId: '5', _firstData: true })
  })

  test('of another web app on the same site opens as a web page', () => {
    const { origin } = window.location
    // The app's own address is the folder of the current one, here `/shop/`. A link under `/crm/`
    // has the same origin but not that beginning, so it is a stranger's.
    window.history.replaceState(null, '', '/shop/index.html#/pages/index')
    onTestFinished(() => window.history.replaceState(null, '', '/'))
    const { services, pages } = freshServices()
    services.goLink(`${origin}/crm/#${shared}`)
    services.goLink(`${origin}/shop/#${shared}`)
    expect(pages.navigateTo.mock.calls).toMatchObject([[expect.stringContaining('/pages/home/webview')]])
    expect(pages.reLaunch.mock.calls).toEqual([[shared]])
  })

  test('of another company goes through the home page, which takes the app there', async () => {
    const answers = { '/api/app/config/template': { data: {} } }
    const { services, pages, sent } = freshServices({ token: 't', answers })
    const live = '/pages_sub/live/index?liveId=1&header=other'
    await services.goLink(live)
    expect(sent[0]?.headers).toMatchObject({ 'x-platform': 'other' })
    // The first call took over the company `other` while crediting the link, so the same link now
    // names the company the user is in and opens directly.
    await services.goLink(live)
    expect(pages.reLaunch.mock.calls).toEqual([[`/pages/index?header=other&url=${encodeURIComponent(live)}`]])
    expect(pages.navigateTo.mock.calls).toEqual([[live]])
  })

  // The company is checked before the sharer is credited. In the reverse order the refused link
  // would already have changed `companyCode` and `queryVal`.
  test('of an unknown company leaves the user where they are', async () => {
    const answers = { '/api/app/config/template': { code: -60, msg: '平台不存在' } }
    const { services, pages, feedback } = freshServices({ token: 't', answers })
    await services.goLink('/pages/index?shop_id=5&invite_code=AB12&header=guess')
    expect(feedback.toast).toHaveBeenCalledWith('平台不存在')
    expect(pages.reLaunch).not.toHaveBeenCalled()
    expect([services.store.companyCode, services.store.queryVal]).toEqual(['test', null])
  })

  test("of an agent's goods is bought in that agent's shop, also from another one", async () => {
    const { services, pages, sentTo } = freshServices({
      token: 't',
      answers: {
        '/api/shop/info': ({ params }) => ({ data: { shop: { shop_id: Number(params.shop_id) } } }),
      },
    })
    services.store.homeConfig = { app: { purpose: 'agent' } }
    services.store.shop = { shop_id: 1 }
    const goods = '/pages/goods/detail?goods_id=3&shop_id=5&invite_code=AB12'
    services.goLink(goods)
    await vi.waitFor(() => expect(pages.navigateTo.mock.calls).toEqual([[goods]]))
    expect(services.store.shop).toMatchObject({ shop_id: 5 })
    // The shop is 5 by now, the one the link names, so it is not asked for again.
    services.goLink(goods)
    expect(sentTo('/api/shop/info')).toHaveLength(1)
  })

  test('enters no shop again where the company has only one', async () => {
    const { services, pages, sentTo } = freshServices({ token: 't' })
    // The company's own `shopId` goes before the link's 5, and it is the shop already shown.
    services.store.homeConfig = { app: { purpose: 'agent' }, mine: { agent: { shopId: 1 } } }
    services.store.shop = { shop_id: 1 }
    const goods = '/pages/goods/detail?goods_id=3&shop_id=5&invite_code=AB12'
    await services.goLink(goods)
    expect(pages.navigateTo.mock.calls).toEqual([[goods]])
    expect(sentTo('/api/shop/info')).toEqual([])
  })

  test("that names nobody leaves the last one's sharer", () => {
    const { services, pages } = freshServices({ token: 't' })
    services.goLink(shared)
    // Following a shared link sets `_firstData` to true. Set to false by hand, it would show if
    // either of the next links were credited: the first names no sharer, and the second is no page
    // of this app, so its `invite_code` is not read.
    services.store.queryVal = { ...services.store.queryVal, _firstData: false } as LaunchQuery
    services.goLink('/pages/message/index')
    services.goLink('https://other.example/#/pages/me/account?invite_code=EVIL')
    expect(services.store.queryVal).toMatchObject({ invite_code: 'AB12', _firstData: false })
    expect(pages.navigateTo).toHaveBeenCalledTimes(2)
  })
})

describe('customer service', () => {
  const configure = (mine: MineConfig, phone?: string) => {
    const phoneAndServices = freshServices({ token: 't' })
    const { store } = phoneAndServices.services
    store.homeConfig = { mine }
    store.setVal({ key: 'shop', val: { shop_id: 1, phone } })
    return phoneAndServices
  }

  test('opens the configured address with the record encoded twice', async () => {
    const { services, pages } = configure({ kefu: 'https://k.cn/?a=1' }, '400')
    // The `%` is taken out of the note before it is encoded twice. `web` then encodes the whole
    // address once more, and as the configured one already has a `?`, the record follows after
    // `&`.
    services.goKefuForApp(JSON.stringify({ openid: 7, note: '满100%赠' }))
    const note = encodeURIComponent(encodeURIComponent('满100赠'))
    expect(pages.navigateTo).toHaveBeenCalledWith(web(`https://k.cn/?a=1&openid=7&note=${note}`))
  })

  test('needs a phone, unless the tenant says that its page does without', () => {
    const none = configure({ kefu: 'https://k.cn' })
    none.services.goKefuForApp()
    expect(none.feedback.toast).toHaveBeenCalledWith('暂无客服配置')
    const h5 = configure({ kefu: 'https://k.cn', kefuUseH5: 1 })
    h5.services.goKefuForApp()
    expect(h5.pages.navigateTo).toHaveBeenCalledOnce()
  })
})

// The event is an object, not a number, so `goBack` falls back to one page.
test('a masked number is not called, and a tap event goes back one page', () => {
  const { services, device, pages } = freshServices()
  services.telphone('138****0000')
  expect(device.call).not.toHaveBeenCalled()
  services.goBack(new Event('tap'))
  expect(pages.navigateBack).toHaveBeenCalledWith(1)
})
