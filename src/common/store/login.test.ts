/*
 * Checks how a missing login leads to the login page and what remains when a login ends. Each case
 * builds fresh services, sets the login status or the current page, then compares the calls made
 * on the mocked pages. The status matters as much as the token: without a token getToken rejects
 * either way, but it opens a page only at status 0.
 */
import { describe, expect, it } from 'vitest'
import type { PageEntry } from '@/platform/pages'
import { freshServices } from '../../../tests/support/services'
import { LOGIN_PAGE } from './login'

const LOGIN = `/${LOGIN_PAGE}`
const PREVIEW = { route: 'pages_sub/live/notice', url: '/pages_sub/live/notice?id=7&a=1' } as PageEntry

describe('getToken', () => {
  it('opens one login page, and only where one is wanted', async () => {
    const { services, pages } = freshServices()
    const { store } = services
    await expect(store.getToken()).rejects.toBeUndefined()
    expect(pages.navigateTo).not.toHaveBeenCalled()
    store.setLoginStatus(0)
    // The first call sets the status to 1 before it yields, so the other two find it changed and
    // only reject. All three reject, hence allSettled.
    await Promise.allSettled([store.getToken(), store.getToken(), store.getToken()])
    expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
    expect(store.loginStatus).toBe(1)
  })

  it('drops the held login when forced', async () => {
    const { services, secrets } = freshServices({ token: 'old' })
    await expect(services.store.getToken()).resolves.toBe('old')
    // From status 2 a forced call only goes back to 0; the page would open on the next call.
    services.store.setLoginStatus(2)
    await expect(services.store.getToken(true)).rejects.toBeUndefined()
    expect(services.token.token).toBeNull()
    expect(secrets.size).toBe(0)
    expect(services.store.loginStatus).toBe(0)
  })

  it.each([
    [1, 'redirectTo', `${LOGIN}?reback=${encodeURIComponent(PREVIEW.url)}`],
    [2, 'navigateTo', LOGIN],
  ] as const)('with %i pages of the live-only build calls %s', async (count, move, address) => {
    const { services, pages } = freshServices({ config: { isDvBo: true } })
    // Empty slots are enough, as the count decides: 1 is below 2 and replaces the page, 2 opens
    // the login above it.
    Object.assign(pages, { entries: Array(count) })
    pages.current.mockReturnValue(PREVIEW)
    services.store.setLoginStatus(0)
    await expect(services.store.getToken()).rejects.toBeUndefined()
    expect(pages[move]).toHaveBeenCalledExactlyOnceWith(address)
  })
})

it.each([
  ['forced leads back', { isForced: true }, PREVIEW, [`${LOGIN}?reback=${encodeURIComponent(PREVIEW.url)}`]],
  ['forced leaves an open login page alone', { isForced: true }, { route: LOGIN_PAGE } as PageEntry, []],
  ['asked for leads nowhere', {}, PREVIEW, [LOGIN]],
])('a logout that is %s', (_, how, page, opened) => {
  const { services, pages } = freshServices()
  pages.current.mockReturnValue(page)
  services.token.logout(how)
  // Flattened to the bare addresses, so an empty list also proves that nothing was relaunched.
  expect(pages.reLaunch.mock.calls.flat()).toEqual(opened)
})

it('keeps the company of a login until the login goes', () => {
  const { token } = freshServices().services
  token.setDv({ token: 'a', companyId: 12 })
  token.set('b')
  expect([token.token, token.isDv]).toEqual(['b', 12])
  // Removing the token moves the company to lapsedDv, and only the logout clears it there.
  token.remove()
  expect([token.token, token.isDv, token.lapsedDv]).toEqual([null, null, 12])
  token.logout()
  expect(token.lapsedDv).toBeNull()
})
