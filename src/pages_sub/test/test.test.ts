/*
 * Checks the test page and its two helpers: installing a package only when its digest is the
 * published one, and switching or wiping local state. Each case works on fresh services with a
 * mocked platform, so installs and restarts are only recorded. The storage and secrets handed out
 * with them show what is left afterwards.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import type { UserProfile } from '@/common/api/account'
import { keepFile } from '@/platform/files'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import TestPage from '../test.vue'
import { chosenLine, switchLine, wipeLocalState } from './localState'
import { installTestPackage } from './testPackage'

test.each([
  ['as published', 'package', true],
  ['that was changed on its way', 'other', false],
])('a package %s', async (_, published, installed) => {
  // The download below is the bytes of `package` both times, so only the first digest matches.
  const digest = createHash('sha256').update(published).digest('hex')
  const { services, platform, runtime, feedback } = freshServices({
    answers: { '/app.sha256': { status: 200, body: `${digest}  app.apk\n` } },
  })
  Object.assign(services.CONFIG.settings, {
    updateUrl: 'http://x.cn/app',
    updateDigestUrl: 'http://x.cn/app.sha256',
  })
  platform.http.download = async () => ({ status: 200, path: keepFile(new Blob(['package']), 'app.apk') })
  await installTestPackage(services.CONFIG)
  expect(runtime.install).toHaveBeenCalledTimes(installed ? 1 : 0)
  expect(runtime.restart).toHaveBeenCalledTimes(installed ? 1 : 0)
  expect(feedback.hideLoading).toHaveBeenCalled()
})

test('wiping keeps the chosen line and nothing of the user', () => {
  const { services, kept, secrets } = freshServices({ token: 't', stored: { onGoshop: 'buyer' } })
  services.store.changUserInfo({ info: { user_id: 1 } } as UserProfile)
  switchLine(services, '3')
  // Switching has removed the token, so a new one is set for the wipe to remove.
  services.token.set('again')
  wipeLocalState(services)
  expect([...kept]).toEqual([['test_url_index', '3']])
  expect([secrets.size, services.token.token, services.store.userInfo]).toEqual([0, null, null])
  switchLine(services, '0')
  expect([kept.has('test_url_index'), chosenLine()]).toEqual([false, '0'])
})

test.each([true, false])('the page leads home in an online build: %s', (isOnline) => {
  const { services, pages } = freshServices({ config: { isOnline } })
  const { element } = mountComponent(TestPage, services, { url: '/pages_sub/test' })
  expect(element.querySelector('button') === null).toBe(isOnline)
  // Online, the page leaves for the index at once and shows no button.
  expect(pages.reLaunch.mock.calls).toEqual(isOnline ? [['/pages/index']] : [])
})
