/*
 * Starts the lifecycle on mocked platform parts and then plays the phone: it fires the handlers
 * that were registered, moves the fake clock and resolves the promises of consent and guide. The
 * results are read from the store, from the calls to the mocked pages and from the requests sent.
 * Much of the work waits for a timer or for consent, so the order of show, resolve and advance is
 * itself what several tests check.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { CHOSEN_ADDRESS } from '@/common/store/address'
import type { ShowEvent } from '@/platform/runtime'
import { LOGGED_OUT } from '@/platform/storage'
import { type FreshOptions, freshServices } from '../../tests/support/services'
import { startLifecycle } from './lifecycle'

beforeEach(() => {
  vi.useFakeTimers()
})

function start(options?: FreshOptions) {
  const phone = freshServices(options)
  startLifecycle(phone.services)
  // Calls only the first handler given to onShow, so the one that follows launch parameters must
  // stay the first that startLifecycle registers.
  const show = (event: Partial<ShowEvent> = {}) =>
    phone.runtime.onShow.mock.calls[0]?.[0]({ path: 'pages/index', query: {}, ...event })
  return { ...phone, show }
}

test('launch parameters stay until a later launch replaces them, but for the moment of sharing', () => {
  const { services, show } = start()
  show({ query: { invite_code: 'AB12', share_time: '17', shop_id: '3' }, scene: '1007' })
  expect(services.store.queryVal).toMatchObject({
    invite_code: 'AB12',
    t_share: '17',
    shopId: '3',
    scene: '1007',
  })
  // The user looks at another app.
  const launch = { ...services.store.queryVal }
  // Coming back without a query leaves the stored parameters alone. The next launch has one: its
  // empty invite code doesn't replace AB12, but the missing share time resets t_share to 0.
  show({ query: undefined })
  expect(services.store.queryVal).toEqual(launch)
  show({ query: { invite_code: '', shop_id: '4' } })
  expect(services.store.queryVal).toMatchObject({ invite_code: 'AB12', t_share: 0, shopId: '4', scene: '' })
})

const look = () => document.dispatchEvent(new Event('visibilitychange'))
/**
 * The browser sends this event only to the other windows, so a test has to send it itself. The
 * listener looks just at the end of the key.
 */
const hearOf = (key: string) => () =>
  window.dispatchEvent(new StorageEvent('storage', { key: `velmora:user:1:${key}` }))

test.each([
  [
    'that is looked at is loaded anew without the link and the chosen address of its user',
    look,
    'visible',
    '1',
    true,
  ],
  ['beside it is so at once', hearOf(LOGGED_OUT), 'visible', '1', true],
  ['is loaded anew by no other write', hearOf('draft'), 'visible', '1', false],
  ['behind it waits, as its user may sign in again', hearOf(LOGGED_OUT), 'hidden', '1', false],
  ['of a visitor stays as it is', look, 'visible', '', false],
] as const)('after a logout in another one, a window %s', (_, hear, visibility, user, isLoaded) => {
  const reload = vi.spyOn(window.location, 'reload').mockReturnValue()
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility)
  const { platform, runtime } = start()
  platform.storage.belongTo(user)
  platform.windowStorage.set(CHOSEN_ADDRESS, { addr_id: 2 })
  // Heard before the mark of a logout is set, the event must do nothing; the same event after it
  // decides the case.
  hear()
  expect(reload).not.toHaveBeenCalled()
  platform.storage.set(LOGGED_OUT, true)
  hear()
  expect([reload.mock.calls.length, document.body.hidden]).toEqual([Number(isLoaded), isLoaded])
  // Flattened by two levels, the calls become a plain list of the names to forget. The header
  // names a company, not a sharer, so it must not be among them.
  const forgotten = runtime.forgetLaunch.mock.calls.flat(2)
  expect([forgotten.includes('invite_code'), forgotten.includes('header')]).toEqual([isLoaded, false])
  expect(!platform.windowStorage.get(CHOSEN_ADDRESS)).toBe(isLoaded)
  // All cases share one document, so the next must not find it hidden.
  document.body.hidden = false
  vi.restoreAllMocks()
})

test("an outside link waits for the user's consent, and opens once with all its parameters", () => {
  const { services, pages, runtime, show } = start()
  const address = 'https://a.cn/?x=1&y=2'
  runtime.launchArguments.mockReturnValue(`velmora://open?url=${encodeURIComponent(address)}`)
  // Once cleared, the arguments read as empty, which is what keeps the second show from opening
  // the link again.
  runtime.clearLaunchArguments.mockImplementation(() => runtime.launchArguments.mockReturnValue(''))
  show()
  // The delay of the deep link has passed here, so consent alone holds it back.
  vi.advanceTimersByTime(300)
  expect(pages.reLaunch).not.toHaveBeenCalled()
  services.hasConsent.resolve()
  show()
  vi.advanceTimersByTime(300)
  expect(pages.reLaunch.mock.calls).toEqual([[`/pages/index?url=${encodeURIComponent(address)}`]])
})

test("the web app's bare address opens the home page", () => {
  const { services, pages, runtime, show } = start()
  runtime.launchArguments.mockReturnValue('https://m.velmora.example/#/')
  services.hasConsent.resolve()
  show()
  vi.advanceTimersByTime(300)
  // The address has no page behind its "#/", so it must end at the home page rather than be passed
  // on as an outside link.
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/index']])
})

test('a shared web link opens the app as its card does', () => {
  const { services, pages, runtime, show } = start()
  const page = `/pages/index?shop_id=5&invite_code=AB12&url=${encodeURIComponent('/pages/goods/detail?goods_id=3')}`
  runtime.launchArguments.mockReturnValue(`https://m.velmora.example/#${page}`)
  services.hasConsent.resolve()
  show()
  vi.advanceTimersByTime(300)
  expect(pages.reLaunch.mock.calls).toEqual([[page]])
  // The show event came with an empty query, so both values can only stem from the link itself.
  expect(services.store.queryVal).toMatchObject({ invite_code: 'AB12', shopId: '5' })
})

test('a tapped notification waits for the guide; one without a page is ignored', () => {
  const { services, pages, push } = start({ token: 't' })
  const tap = (payload: unknown) => push.onClick.mock.calls[0]?.[0]({ title: '', content: '', payload })
  tap('{"page":"/pages/message/index"}')
  expect(pages.navigateTo).not.toHaveBeenCalled()
  services.isGuideReady.resolve()
  expect(pages.navigateTo).toHaveBeenCalledWith('/pages/message/index')
  vi.advanceTimersByTime(500)
  // Broken JSON, null and a missing payload all end as an empty record, and a page that is no
  // string is passed over. None may throw.
  for (const payload of ['{', 'null', null, undefined, {}, { page: 5 }]) tap(payload)
  expect(pages.navigateTo).toHaveBeenCalledOnce()
})

test('the check of a membership waits for the consent, and leads nobody away from the way into the app', async () => {
  const answers = {
    '/api/app/config/template': {
      data: { app: { purpose: 'social_mall' }, config: { vipAudit: { enable: 1 } } },
    },
    '/api/vip/audit/apply/result': { data: null },
  }
  const { services, pages, show } = start({ answers })
  // The calls are cleared first, so each answer tells of its own show alone.
  const isLedAway = async (path: string) => {
    pages.redirectTo.mockClear()
    show({ path })
    await vi.advanceTimersByTimeAsync(100)
    return pages.redirectTo.mock.calls.length > 0
  }
  expect(await isLedAway('pages/guide/index')).toBe(false)
  // The check asked for on the guide page was held, not dropped: consent now runs it, and it leads
  // to the examination page.
  services.hasConsent.resolve()
  await vi.advanceTimersByTimeAsync(100)
  expect(pages.redirectTo.mock.calls).toEqual([['/pages_third/examine/index']])
  // The path of the password page begins with "pages_sub/login", which exempts it even after
  // consent. The goods page has no such exemption.
  expect(await isLedAway('pages_sub/login/password')).toBe(false)
  expect(await isLedAway('pages/goods/detail')).toBe(true)
})

test("requests name the user's own company until a logout, unless a link names another", async () => {
  const answers = { '/api/user/profile': { data: { info: { user_id: 1 }, app_code: 'own' } } }
  const { services, show, sent } = start({ token: 't', answers })
  // Only the header of the request matters here, so a failure of the request itself is swallowed.
  const named = async () => {
    await services
      .$ajax('/api/home/conf', {}, { canNoToken: true, noAlert: true })
      .promise()
      .catch(() => {})
    return sent.at(-1)?.headers['x-platform']
  }
  show()
  // The company comes with the profile, which is fetched in the background once the app is shown.
  await vi.waitFor(() => expect(services.store.userInfo).not.toBeNull())
  expect([services.store.queryVal?.header, await named()]).toEqual(['', 'own'])
  show({ query: { header: 'other' } })
  expect(await named()).toBe('other')
  services.token.logout()
  expect(await named()).toBe('test')
})

test('the home page below names the shop that the user has gone on to', async () => {
  const { services, pages } = start()
  const [home, other] = ['/pages/index?shop_id=3&name=me', '/pages/goods/detail?shop_id=3'].map((url) => ({
    url,
  }))
  // Both addresses name shop 3, but only the home page's may change: the shop is taken out of its
  // query and put back at the end as 4.
  Object.assign(pages, { entries: [home, other] })
  services.store.shop = { shop_id: 4 }
  // The watcher on the shop runs only after this tick.
  await nextTick()
  expect(pages.setAddress.mock.calls).toEqual([['/pages/index?name=me&shop_id=4', home]])
})
