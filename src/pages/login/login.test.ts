/*
 * Drives the mounted login page through its buttons and fields and checks what it sends, says and
 * opens. `openLogin` prepares the services, the store and the page stack before mounting, since
 * the page reads them while it is set up, and returns helpers that act and then let timers and
 * promises run. `logInByCode` goes on from there through a whole login with a texted code. Timers
 * are fake throughout, so time passes just where a test or a helper moves it on.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { HomeConfig, MineConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import { md5 } from '@/common/md5'
import { HttpFailure } from '@/platform/http'
import type { PageEntry } from '@/platform/pages'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import LoginPage from './index.vue'

const LOGIN = '/pages/login/index'
const PHONE = '13800138001'
const SEND = '/api/wx_app/login/send/captcha'

/**
 * What a test may vary. Fields that are left out give a mall with WeChat on the phone, a user who
 * has a phone number, and the home page below the login page.
 */
interface LoginOptions extends FreshOptions {
  url?: string
  purpose?: string
  login?: MineConfig['login']
  /**
   * Ends up as `mutipleShop` 1 or 0 in the configuration that the server answers with.
   */
  hasStores?: boolean
  /** The phone of the user who logs in. */
  phone?: string
  invite_code?: string
  /** The one that is shown. */
  shop?: ShopRecord
  /** Where a link has led. */
  shopId?: string
  /** The routes of the pages below the login page. */
  below?: readonly string[]
  /**
   * Put on the token before mounting, because `useBrands` reads it once during setup and holds on
   * to it.
   */
  lapsedDv?: number
  /** The configuration that the app holds. */
  held?: HomeConfig
  /** The company that the held profile names. */
  heldCompany?: string
  hasWechat?: boolean
}

/**
 * Opens the login page over a stack of other pages. The answers of a test are spread last, so they
 * replace the default for the same path and leave the others in force.
 */
async function openLogin(options: LoginOptions = {}) {
  const {
    url = '/pages/login/index',
    purpose = 'social_mall',
    login,
    hasStores,
    phone = PHONE,
    below = ['pages/index'],
  } = options
  const fresh = freshServices({
    ...options,
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose }, mine: { login, agent: { mutipleShop: hasStores ? 1 : 0 } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1, phone, invitor_user_id: 2 } } },
      '/api/shop/info': { data: { shop: { shop_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/radar/action': {},
      '/api/wx_app/login': { data: { token: 'new' } },
      '/api/wx_app/auth': { data: { token: 'new' } },
      '/api/wx_app/bind/userphone': {},
      '/api/appPush/save': {},
      [SEND]: {},
      '/api/wechat/send/captcha': {},
      ...options.answers,
    },
  })
  const { invite_code = '', shop = null, shopId = '' } = options
  // Has to come before the mount: a store filled later would look to the page like a change and
  // not like the state it was opened in.
  Object.assign(fresh.services.store, {
    queryVal: { invite_code, shopId },
    shop,
    homeConfig: options.held ?? null,
    userInfo: options.heldCompany ? { info: { user_id: 1 }, app_code: options.heldCompany } : null,
  })
  fresh.device.hasApp.mockReturnValue(options.hasWechat ?? true)
  fresh.services.token.lapsedDv = options.lapsedDv ?? null
  if (options.lapsedDv) fresh.storage.belongTo('1')
  const { element, page, unmount } = mountComponent(LoginPage, fresh.services, { url })
  // The login page must be the last entry: `findHome` looks at the one before it and counts them.
  // With the default there are two, which means that a login restarts the home page.
  Object.assign(fresh.pages, {
    entries: [...below.map((route): PageEntry => ({ ...page, route, url: `/${route}` })), page],
  })
  // Answers as the platform would: false where no page has the address, which makes `goBack` turn
  // back instead. Otherwise the login page is unloaded, so anything it still does after the move
  // happens on a closed page.
  fresh.pages.redirectTo.mockImplementation((url) => {
    if (url.includes('nowhere')) return false
    emit(page, 'onUnload')
    return true
  })
  // Finds the first button that contains the text, or none. `tap` does nothing when there is none,
  // so a missing button shows up in a later expectation and not at the tap.
  const find = (text: string) =>
    [...element.querySelectorAll('button')].find((button) => button.textContent?.includes(text))
  // Moves the fake clock on and lets pending promises run in between. The default of 10 ms is
  // enough for the faked answers but leaves a countdown in seconds where it is.
  const settle = (time = 10) => vi.advanceTimersByTimeAsync(time)
  await settle()
  return {
    ...fresh,
    element,
    page,
    unmount,
    settle,
    find,
    codeButton: () => element.querySelector('.field .btn')?.textContent?.trim(),
    async tap(text: string) {
      find(text)?.click()
      await settle()
    },
    // The placeholder has to match exactly, and it differs between the ways of logging in: `输入手机号`
    // for a code, `输入手机号/帐号` for a password. Typing into the wrong form therefore throws here.
    async type(placeholder: string, text: string) {
      const input = element.querySelector<HTMLInputElement>(`[placeholder="${placeholder}"]`)
      if (!input) throw new Error(`No field "${placeholder}"`)
      input.value = text
      // Setting `value` from a script fires no event, and without one the bound form would keep
      // its old text.
      input.dispatchEvent(new Event('input', { bubbles: true }))
      await settle()
    },
    // Sends the event to the form itself, so a disabled button doesn't stop it and the page's own
    // checks have to.
    async submit() {
      element.querySelector('form')?.dispatchEvent(new Event('submit'))
      await settle()
    },
    // The requests to one path, in the order in which they were sent.
    called: (path: string) => fresh.sent.filter((request) => request.path === path),
    toasts: () => fresh.feedback.toast.mock.calls.map(([text]) => text),
  }
}

/**
 * Ends right after the submit has settled. Whatever the answers allow has happened by then, the
 * move to the next page included.
 */
async function logInByCode(options?: LoginOptions) {
  const page = await openLogin(options)
  await page.tap('使用手机号登录')
  await page.type('输入手机号', PHONE)
  await page.type('输入验证码', '123456')
  await page.submit()
  return page
}

// Needed before the page is mounted, as `openLogin` already waits with `settle`, which works on
// the fake clock alone.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('sends the digest of a password and keeps the typed one to itself', async () => {
  const { tap, type, submit, called, sent, kept } = await openLogin({ stored: { login_phone: PHONE } })
  await tap('使用手机号登录')
  await tap('密码登录')
  await submit()
  // The phone is filled in from storage but the password is still empty, so the first submit must
  // send nothing.
  expect(called('/api/wx_app/login')).toEqual([])
  await type('输入密码', 'velmora1')
  await submit()
  expect(called('/api/wx_app/login')[0]?.params).toEqual({
    type: 'password',
    phone: PHONE,
    country_code: '',
    password: md5('velmora1'),
  })
  // Looks through the requests and the storage together: neither may hold the password as it was
  // typed.
  expect(JSON.stringify([sent, [...kept]])).not.toContain('velmora1')
})

// A password login takes an account name as well as a phone. The name passes unchanged, while a
// phone loses its country prefix, spaces and dash.
it.each([
  ['dianyuan01', 'dianyuan01'],
  ['+86 138-0013 8001', PHONE],
])('takes the account %s', async (typed, sent) => {
  const { tap, type, submit, called, element } = await openLogin()
  await tap('使用手机号登录')
  await tap('密码登录')
  await type('输入手机号/帐号', typed)
  await type('输入密码', 'velmora1')
  await submit()
  expect(called('/api/wx_app/login')[0]?.params.phone).toBe(sent)
  // A numeric keyboard would make an account name with letters impossible to enter.
  expect(element.querySelector('[inputmode=numeric]')).toBeNull()
})

it('asks for a code, and for a new password, with what a copied number says', async () => {
  const { tap, type, called, pages } = await openLogin()
  await tap('使用手机号登录')
  await tap('密码登录')
  // Numbers copied from elsewhere can carry invisible marks of writing direction, here around the
  // whole text. They must be gone both from the address of the password page and from the request
  // for a code.
  await type('输入手机号/帐号', '\u202d+86 138-0013-8001\u202c')
  await tap('忘记密码')
  expect(pages.navigateTo).toHaveBeenCalledWith(`/pages_sub/login/password?login=1&t=2&phone=${PHONE}`)
  await tap('验证码登录')
  await tap('获取验证码')
  expect(called(SEND)[0]?.params.phone).toBe(PHONE)
})

it('takes a code that was read in another app, for which the phone has dropped the page', async () => {
  // 1 is what `changeLoginWay` stores for the password form. The page that is opened again must
  // show the code form all the same, since that is where the user was.
  const { services, tap, type } = await openLogin({ stored: { login_passway: 1 } })
  await tap('使用手机号登录')
  await type('输入手机号', PHONE)
  await tap('获取验证码')
  // A second mount on the same services plays the page being built anew. It finds the phone and
  // the way of logging in that were kept; the code isn't among them, so its field is empty.
  const { element } = mountComponent(LoginPage, services)
  await vi.advanceTimersByTimeAsync(10)
  expect([...element.querySelectorAll('input')].map(({ value }) => value)).toEqual([PHONE, ''])
  expect(element.querySelector('[placeholder=输入验证码]')).not.toBeNull()
})

it('opens on the phone form, and names WeChat nowhere, where there is none', async () => {
  const { element } = await openLogin({ hasWechat: false })
  expect(element.querySelector('[placeholder=输入手机号]')).not.toBeNull()
  expect(element.innerHTML).not.toContain('微信')
})

it('waits for the company, whose terms must be agreed to', async () => {
  const config = {
    data: { app: { purpose: 'agent' }, mine: { login: { agree: [{ name: '协议', url: '/' }] } } },
  }
  // Read through a function at the time of each request, so assigning to it changes what the
  // reload gets.
  let answer: object = { status: 502, body: '' }
  const { element, tap, find } = await openLogin({ answers: { '/api/app/config/template': () => answer } })
  // Without the configuration the page can't know whether there are terms to agree to, so it
  // offers no way to log in yet.
  expect(find('使用手机号登录')).toBeUndefined()
  answer = config
  await tap('重新加载')
  expect(element.querySelector('[role=checkbox]')).not.toBeNull()
})

it('holds back what the user has not agreed to', async () => {
  const { tap, submit, called, toasts, element } = await logInByCode({
    login: { agree: [{ name: '用户协议', url: '/pages/me/agree' }] },
  })
  expect([called('/api/wx_app/login').length, toasts()]).toEqual([0, ['请先阅读并同意协议']])
  // Opening the terms must not count as agreeing to them: the box is still unticked afterwards.
  await tap('用户协议')
  const row = element.querySelector<HTMLElement>('[role=checkbox]')
  // The attribute is the fallback for a DOM that doesn't reflect `ariaChecked` as a property.
  expect(row?.ariaChecked ?? row?.getAttribute('aria-checked')).toBe('false')
  row?.click()
  await submit()
  expect(called('/api/wx_app/login')).toHaveLength(1)
})

it('logs in once, also while the inviter is looked up', async () => {
  // The profile requires an inviter and names none, so the login isn't finished when `logInByCode`
  // returns. A second submit at that point must not send a second login.
  const { submit, called } = await logInByCode({
    invite_code: 'YX9',
    answers: { '/api/user/profile': { data: { info: { user_id: 1, phone: PHONE, invitor_required: 1 } } } },
  })
  await submit()
  expect(called('/api/wx_app/login')).toHaveLength(1)
})

describe('asking for a code', () => {
  it('asks once a minute, signed', async () => {
    const { tap, type, settle, find, called, codeButton, toasts } = await openLogin({ invite_code: 'YX9' })
    await tap('使用手机号登录')
    // The wrong first digit is caught before anything is sent, and starts no countdown.
    await type('输入手机号', '23800138001')
    await tap('获取验证码')
    expect([toasts(), called(SEND).length]).toEqual([['手机号码不正确'], 0])
    await type('输入手机号', PHONE)
    // Clicked twice without settling in between, so the second click comes before the first
    // request has been answered. One request in the list below proves that it was ignored.
    find('获取验证码')?.click()
    find('获取验证码')?.click()
    await settle()
    expect([codeButton(), toasts().at(-1)]).toEqual(['59s', '获取验证码成功'])
    expect(called(SEND)).toMatchObject([
      { params: { phone: PHONE, countryCode: '', inviteWay: '2', inviteCode: 'YX9' } },
    ])
    const { sign, timestamp } = called(SEND)[0]?.headers ?? {}
    // Computed again from the timestamp in the header, so the signature and the timestamp must
    // belong together and the phone must be the one that was sent.
    expect(sign).toBe(md5(`phone=${PHONE}&salt=${import.meta.env.VITE_MESS_SALT}&timestamp=${timestamp}`))
    // The label runs from 59s down to 0s and is shown for a second at 0s too: the button is free
    // again after sixty seconds, not after 59.
    await settle(59_000)
    expect(codeButton()).toBe('0s')
    await settle(1000)
    expect(codeButton()).toBe('重新获取')
  })

  it('lets the user ask again after a failure', async () => {
    const { tap, type, codeButton } = await openLogin({ answers: { [SEND]: { code: 1, msg: '' } } })
    await tap('使用手机号登录')
    await type('输入手机号', PHONE)
    await tap('获取验证码')
    // A refused request must not start the countdown, or the user would wait a minute for a code
    // that was never sent.
    expect(codeButton()).toBe('重新获取')
  })
})

describe('the brand to log in to', () => {
  // Brand 13 is marked as recent and is the default choice. The tests let the login of 12 lapse,
  // so going on in the lapsed brand differs both from the recent one and from the first.
  const several: LoginOptions = {
    login: { multiBrand: 1 },
    answers: {
      '/api/user/company_list': {
        data: [
          { companyId: 11, name: '云栖良品' },
          { companyId: 12, name: '星浪直播' },
          { companyId: 13, name: '青禾生活', isRecent: 1 },
        ],
      },
      '/api/user/login_by_company': { data: { token: 'theirs' } },
    },
  }
  const shown = (element: Element) => element.querySelector('.brand')?.textContent

  // The columns are the build, the lapsed brand, the company of the held profile and the brand
  // expected. Without a lapsed brand the recent one, 13, is preselected.
  it.each([
    ['a logout in the live-only build', true, undefined, '', '青禾生活'],
    ['a lapsed login in the live-only build', true, 12, 'brand', '星浪直播'],
    ['a lapsed login that has left no profile', false, 12, '', '星浪直播'],
    ['a lapsed login that its page has ended', false, undefined, '', '青禾生活'],
  ])('can be chosen after %s', async (_, isDvBo, lapsedDv, heldCompany, name) => {
    // The held configuration says nothing of several brands, so the choice can appear only if the
    // page asks for the configuration again.
    const ofBrand = { app: { purpose: 'social_mall' } } as const
    const options = { ...several, config: { isDvBo, header_platform: 'own' }, held: ofBrand, lapsedDv }
    const { element, called } = await logInByCode({ ...options, heldCompany })
    expect(called('/api/app/config/template')[0]?.headers['x-platform']).toBe('own')
    expect(shown(element)).toBe(name)
    // What is shown and what is sent must agree: the preselected brand goes along with the login
    // although nobody picked it.
    expect(called('/api/wx_app/login')).toMatchObject([{ params: { company_id: String(lapsedDv ?? 13) } }])
  })

  it('is looked for beside the form, which a lapsed login finds though the server is busy', async () => {
    // The fresh configuration fails here, but the held one is enough to show the form. A lapsed
    // login must not lock the user out because of it.
    const busy = { '/api/app/config/template': { code: 1, msg: '系统繁忙' } }
    const { find } = await openLogin({
      held: { app: { purpose: 'social_mall' } },
      lapsedDv: 12,
      answers: busy,
    })
    expect(find('使用手机号登录')).toBeDefined()
  })

  it('can be chosen once the profile of a lapsed login has gone, or else after a refused login', async () => {
    // Two rounds: in the first the brands come as soon as the profile is dropped, in the second
    // the server is busy then and they have to come after the refused login.
    for (const isBusy of [false, true]) {
      const brands = { data: { mine: { login: { multiBrand: 1 } } } }
      let answer: object = isBusy ? { code: 1, msg: '系统繁忙' } : brands
      const { services, element, tap, type, submit, settle } = await openLogin({
        held: { app: { purpose: 'social_mall' } },
        heldCompany: 'brand',
        lapsedDv: 12,
        answers: {
          ...several.answers,
          '/api/app/config/template': () => answer,
          '/api/wx_app/login': { code: 400, msg: '请选择品牌' },
        },
      })
      await tap('使用手机号登录')
      services.store.changUserInfo(null)
      await settle()
      expect(shown(element)).toBe(isBusy ? undefined : '星浪直播')
      // Makes a difference in the busy round alone, where the next request for the configuration
      // now succeeds.
      answer = brands
      await type('输入手机号', PHONE)
      await type('输入验证码', '123456')
      await submit()
      expect(shown(element)).toBe('星浪直播')
    }
  })

  /** Picks the brand in this place of the list. */
  async function pick({ tap, element, settle }: Awaited<ReturnType<typeof openLogin>>, place: number) {
    await tap('切换品牌')
    const wheel = element.querySelector('.wheel-column')
    if (wheel) wheel.scrollTop = place * 40
    wheel?.dispatchEvent(new Event('scroll'))
    await settle(200)
    await tap('确定')
  }

  it('is the chosen one, also once the phone has dropped the page, and not that of the lapsed login', async () => {
    const page = await openLogin({ ...several, lapsedDv: 12 })
    const { services, tap, element, settle } = page
    await tap('使用手机号登录')
    await pick(page, 0)
    // Picking clears the lapsed brand on the token. Otherwise it could be preselected again, and
    // the login would be led back into that company.
    expect([shown(element), services.token.lapsedDv]).toEqual(['云栖良品', null])
    const { element: again } = mountComponent(LoginPage, services)
    await settle()
    // The pick is restored from what the first page kept, which `getBrand` tries before the lapsed
    // brand and before the recent one.
    expect(shown(again)).toBe('云栖良品')
  })

  it('is entered without the shop of another one', async () => {
    // The login goes to brand 13, the recent one. A shop of 13 stays, while one of 11 is set to
    // null before the profile is loaded.
    const shopAfter = async (company_id: number) => {
      const { services } = await logInByCode({ ...several, shop: { shop_id: 1, company_id } })
      return services.store.shop?.company_id
    }
    expect([await shopAfter(13), await shopAfter(11)]).toEqual([13, undefined])
  })

  it('leads back to the page of a lapsed login only if it is the same one', async () => {
    const list = '/pages_sub/live/live_list?companyId=12'
    const url = `${LOGIN}?reback=${encodeURIComponent(list)}`
    // Picking 0 and then 1 ends on brand 12, the lapsed one, and leads back to its list. Picking
    // just 0 ends on 11, for which that list is the wrong place, so the home page opens. The first
    // pick clears the token's lapsed brand, so the comparison needs the copy that `useBrands` took
    // at setup.
    for (const places of [[0, 1], [0]]) {
      const page = await openLogin({ ...several, url, lapsedDv: 12 })
      await page.tap('使用手机号登录')
      for (const place of places) await pick(page, place)
      await page.type('输入手机号', PHONE)
      await page.type('输入验证码', '123456')
      await page.submit()
      const { redirectTo, reLaunch } = page.pages
      const moves = [redirectTo.mock.calls, reLaunch.mock.calls]
      expect(moves).toEqual(places.length > 1 ? [[[list]], []] : [[], [['/pages/index']]])
      // Ends the page of this round before the next one is opened.
      page.unmount()
    }
  })
})

describe('the way back', () => {
  it('opens the page that asked for the login, with its query as it was', async () => {
    // The name contains `&` and `=`, and the link is encoded once more inside the address.
    // Decoding it once too often would cut the name off at `a` and add a parameter `b`.
    const link = `/pages/me/order_list?name=${encodeURIComponent('a&b=1')}`
    const { pages, secrets } = await logInByCode({
      url: `/pages/login/index?reback=${encodeURIComponent(link)}`,
    })
    expect(pages.redirectTo).toHaveBeenCalledExactlyOnceWith(link)
    expect([...secrets.values()]).toEqual(['new'])
  })

  // The home page is opened anew only when it lies directly below the login page with nothing else
  // under it, or when the address names it. With `pages/me/account` in between there are three
  // entries, so the user simply goes back.
  it.each([
    [
      'goes back to a page above the home page',
      { below: ['pages/index', 'pages/me/account'] },
      'navigateBack',
    ],
    ['goes back to a first page that is not the home page', { below: ['pages/me/account'] }, 'navigateBack'],
    ['goes back where the opener says so', { url: `${LOGIN}?back=1` }, 'navigateBack'],
    [
      'goes back where no page answers to the address',
      { url: `${LOGIN}?back=1&reback=%2Fnowhere` },
      'navigateBack',
    ],
    ['restarts on the home page', {}, 'reLaunch'],
    ['restarts on the tab that asked', { url: `${LOGIN}?reback=%2Fpages%2Findex%3Fname%3Dme` }, 'reLaunch'],
  ] as const)('%s', async (_, options, move) => {
    const { pages } = await logInByCode(options)
    expect(pages[move]).toHaveBeenCalledOnce()
  })

  // The last column is the shop that is asked for. A purchase in progress or a link keeps shop 7;
  // coming straight from the home sends no shop, which leaves the choice to the server.
  it.each([
    ['goes on with a purchase', { below: ['pages/index', 'pages/goods/detail'] }, '7'],
    ['has come to it by a link', { shopId: '7' }, '7'],
    ['comes from the home, where the server may know a better one', {}, undefined],
  ])('keeps an agent’s shop for whoever %s', async (_, options, asked) => {
    const shop = { shop_id: 7 }
    const { called, sent } = await logInByCode({ purpose: 'agent', shop, ...options })
    expect(called('/api/shop/info').map(({ params }) => params.shop_id)).toEqual([asked])
    // With the profile, open pages ask for prices anew: by then the server knows the shop.
    const order = sent.map(({ path }) => path).filter((path) => /shop.info|profile/.test(path))
    expect(order).toEqual(['/api/shop/info', '/api/user/profile'])
  })

  // Both parts of the condition in `tellShop` count: a link must have named a shop, and then the
  // one shown wins over the one in the link. So 7 is told although the link said 9, and nothing is
  // told when the link named none.
  it.each([
    ['the one that is shown, and not that of a link that led nowhere', { shop: { shop_id: 7 } }, [7]],
    ['that of the link, before any is shown', {}, ['9']],
    ['none to whoever has not come to one', { shop: { shop_id: 7 }, shopId: '' }, []],
    ['also one with several stores', { shop: { shop_id: 7 }, hasStores: true }, [7]],
  ])('tells a mall of the shop: %s', async (_, options, told) => {
    const { called } = await logInByCode({ shopId: '9', ...options })
    expect(called('/api/user/in_shop').map(({ params }) => params.shopId)).toEqual(told)
  })

  it.each([
    ['comes from the home', {}, undefined],
    ['goes on with a purchase', { below: ['pages/index', 'pages/goods/detail'] }, '7'],
  ])(
    'brings their own store along, where a company has several, for whoever %s',
    async (_, options, asked) => {
      const own = { shop_id: 5 }
      const { services, called } = await logInByCode({
        hasStores: true,
        shop: { shop_id: 7 },
        answers: {
          '/api/home/conf': ({ params }) => ({
            data: { shop: { shop_id: Number(params.shop_id ?? 5), my_shop: own } },
          }),
        },
        ...options,
      })
      expect(called('/api/home/conf').map(({ params }) => params.shop_id)).toEqual([asked])
      // Whichever shop is shown, the user's own store has to come with it.
      expect(services.store.shop?.my_shop).toEqual(own)
    },
  )

  it.each(['shop_id', 'id'])(
    'lets a home page enter its shop by %s, once, and the one shown by now',
    async (key) => {
      const home = `/pages/index?name=me&${key}=`
      const { called, pages } = await logInByCode({
        purpose: 'agent',
        shop: { shop_id: 7 },
        url: `${LOGIN}?reback=${encodeURIComponent(`${home}5`)}`,
      })
      // Entering the shop counts as a visit, so the login page leaves the loading to the home
      // page, which would otherwise be the second to do it.
      expect(called('/api/shop/info')).toEqual([])
      // The address named shop 5, but 7 is shown by now and replaces it under the same key.
      expect(pages.reLaunch).toHaveBeenCalledExactlyOnceWith(`${home}7`)
    },
  )

  it('loads the shop for whoever turns back from a login to a home page that names it', async () => {
    const { called, page, settle } = await logInByCode({
      purpose: 'agent',
      shop: { shop_id: 7 },
      phone: '',
      url: `${LOGIN}?reback=${encodeURIComponent('/pages/index?shop_id=7')}`,
    })
    expect(called('/api/shop/info')).toEqual([])
    // Leaving now returns to a home page that stays as it is and won't enter the shop by itself.
    // The load that was put off has to happen here.
    emit(page, 'onUnload')
    await settle()
    expect(called('/api/shop/info')).toMatchObject([{ params: { shop_id: '7' } }])
  })

  // A refusal by the server and a request that timed out are told apart: the first leads to the
  // agent page, the second to the home page, as for an activated agent.
  it.each([
    [{ data: { activated: 1 } }, undefined],
    [{ data: { activated: 0 } }, '/pages_sub/warehouse/purchase_number'],
    [{ code: 1, msg: '' }, '/pages_sub/agent/index'],
    [new HttpFailure('timeout'), undefined],
  ])('leads a dealer with the agent record %j to %s', async (agent, target) => {
    const { pages } = await logInByCode({ purpose: 'dealer', answers: { '/api/agent/detail': agent } })
    if (target) expect(pages.redirectTo).toHaveBeenCalledExactlyOnceWith(target)
    else expect(pages.reLaunch).toHaveBeenCalledExactlyOnceWith('/pages/index')
  })

  it('leads back into the company whose login has lapsed, in the live-only build', async () => {
    const { services, called } = await logInByCode({
      lapsedDv: 12,
      answers: { '/api/user/login_by_company': { data: { token: 'theirs' } } },
    })
    expect(called('/api/user/login_by_company')).toMatchObject([{ params: { company_id: '12' } }])
    // The token of the login, `new`, has been exchanged for that of the company.
    expect(services.token).toMatchObject({ token: 'theirs', isDv: 12 })
  })

  it('moves nobody who has left the page', async () => {
    let answer = (_: object) => {}
    // Holds the profile back until the test calls `answer`, which leaves the login waiting
    // halfway.
    const profile = () => new Promise<object>((resolve) => (answer = resolve))
    const { page, pages, settle, services } = await logInByCode({
      answers: { '/api/user/profile': profile },
    })
    expect(services.loading.visible).toBe(true)
    emit(page, 'onUnload')
    // The loading layer goes with the page and doesn't wait for the answer.
    expect(services.loading.visible).toBe(false)
    answer({ data: { info: { user_id: 1, phone: PHONE } } })
    await settle()
    // The late profile is still stored, since the login itself succeeded. It just may not move a
    // user who is somewhere else by now.
    expect(services.store.userInfo).not.toBeNull()
    for (const move of ['redirectTo', 'navigateBack', 'reLaunch'] as const)
      expect(pages[move]).not.toHaveBeenCalled()
  })
})

describe('a WeChat user without a phone', () => {
  it('binds one', async () => {
    // Read at each request for the profile, so the server can know the phone from the moment it is
    // bound.
    let phone = ''
    const { tap, type, submit, find, called, pages, toasts } = await openLogin({
      invite_code: 'YX9',
      answers: {
        '/api/user/profile': () => ({ data: { info: { user_id: 1, phone, invitor_user_id: 2 } } }),
      },
    })
    await tap('微信一键登录')
    expect(toasts()).toEqual(['请绑定手机号'])
    // The account exists already, so there is no password to log in with: the switch is gone and
    // the submit button binds instead.
    expect([find('密码登录'), find('绑定手机号')?.type]).toEqual([undefined, 'submit'])
    await type('输入手机号', PHONE)
    await tap('获取验证码')
    await type('输入验证码', '123456')
    // Without this the profile loaded after the binding would still lack a phone, and the user
    // would be asked to bind one again.
    phone = PHONE
    await submit()
    // Binding uses another path than logging in, with the token of the new login. The invite code
    // of the link isn't sent along, which the exact comparison below makes sure of.
    expect(called('/api/wechat/send/captcha')).toMatchObject([{ headers: { 'X-User-Token': 'new' } }])
    expect(called('/api/wechat/send/captcha')[0]?.params).toEqual({ phone: PHONE, countryCode: '' })
    expect(called('/api/wx_app/bind/userphone')).toMatchObject([
      { params: { phone: PHONE, validCode: '123456', countryCode: '' } },
    ])
    expect(pages.reLaunch).toHaveBeenCalledExactlyOnceWith('/pages/index')
    expect(called('/api/radar/action').map(({ params }) => params.type)).toContain('auth')
  })

  it('goes on with that once the phone has dropped the page', async () => {
    // A token together with a profile without a phone means that the login was done and the
    // binding wasn't, so the page resumes there.
    const { find } = await openLogin({ token: 'old', phone: '' })
    expect(find('绑定手机号')).toBeDefined()
  })

  it('whose login has lapsed logs in first', async () => {
    const { find, services, page, settle } = await openLogin()
    // The profile is still held but there is no token. Binding would need one, so the missing
    // phone must not bring up that form.
    services.store.userInfo = { info: { user_id: 1, phone: '' } }
    emit(page, 'onShow')
    await settle()
    expect(find('微信一键登录')).toBeDefined()
  })
})
