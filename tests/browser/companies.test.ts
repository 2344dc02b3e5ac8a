/*
 * Opens the app as three visitors in turn and compares the company code and login token in a
 * request's headers.
 */
import { expect, test } from './app'

test('a phone can be that of any company and user', async ({ app }) => {
  const visits = [
    [{ company: 'dealer', user: 'main' }, 'velmora-dealer', 'dev-login'],
    [{ company: 'mall', user: 3004 }, 'velmora-mall', 'dev-login-3004'],
    [{ user: 'none' }, 'velmora-mall', undefined],
  ] as const
  for (const [visitor, code, token] of visits) {
    // With the app gone, the request caught next belongs to the new visitor.
    await app.page.goto('about:blank')
    const asked = app.page.waitForRequest('**/api/**')
    await app.open('/pages/index', visitor)
    const headers = (await asked).headers()
    expect([headers['x-platform'], headers['x-user-token'] || undefined]).toEqual([code, token])
  }
})
