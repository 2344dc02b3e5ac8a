/*
 * Walks through the closing of an account on a mounted page with canned answers. `openPage` mounts
 * it, waits for the conditions and hands back helpers that tap, submit and wait for a text. The
 * tests cover the whole way to the application, a page that was dropped midway, an application
 * already made, and what stays in storage after leaving.
 */
import { expect, it, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { createUserStorage, phoneStorage } from '@/platform/storage'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import Uninstall from './uninstall.vue'

/**
 * `state` is the server's answer on the application: 0 for none yet, 1 for one under way.
 * `modules` lets a test put in storage of its own.
 */
async function openPage(state = 0, modules?: FreshOptions['modules']) {
  const fresh = freshServices({
    token: 'test',
    modules,
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/user/deregister/state': { data: state },
      '/api/user/deregister/captcha/send': {},
      '/api/user/deregister/captcha/valid': {},
      '/api/user/deregister/apply': {},
    },
  })
  const { element, page } = mountComponent(Uninstall, fresh.services)
  // Polls, because the page changes only after its requests are answered; a text that doesn't come
  // in time fails the test.
  const shows = (text: string) => vi.waitUntil(() => element.textContent?.includes(text))
  await shows('注销条件')
  const tap = (text: string) => tapIn(element, text)
  const next = () => element.querySelector('form')?.dispatchEvent(new Event('submit'))
  return { ...fresh, element, page, shows, tap, next }
}

it('goes from the conditions over a code and a reason to the application', async () => {
  const { element, page, sent, feedback, shows, tap, next } = await openPage()
  next()
  await shows('138****8001')
  const code = element.querySelector('input') as HTMLInputElement
  code.value = '123456'
  code.dispatchEvent(new Event('input'))
  next()
  // A typed code isn't enough: without a request for one the page stays on this step.
  expect(feedback.toast).toHaveBeenLastCalledWith('请先获取验证码', { duration: 1000 })

  // Tapped twice in a row, and once more during the countdown; the list of posts below must still
  // hold a single request for a code.
  tap('获取验证码')
  tap('获取验证码')
  await shows('s后重新获取')
  tap('s后重新获取')
  next()
  await shows('请选择注销原因')
  // Coming back to the page asks for the state again, which makes the second such request. The
  // answer is still 0, so the chosen step must remain.
  emit(page, 'onShow')
  await vi.waitUntil(() => sent.filter(({ path }) => path.endsWith('/state')).length === 2)
  next()
  expect(feedback.toast).toHaveBeenLastCalledWith('请先选择注销原因', { duration: 1000 })
  tap('其他原因')
  // Lets the work that the tap has queued finish before the submit.
  await new Promise((resolve) => setTimeout(resolve))
  next()
  await shows('注销申请已提交')
  const posts = sent.filter(({ method }) => method === 'POST')
  expect(posts.map(({ path, params }) => [path.replace('/api/user/deregister/', ''), params])).toEqual([
    ['captcha/send', { phone: '13800138001' }],
    ['captcha/valid', { phone: '13800138001', validCode: '123456' }],
    ['apply', { type: 4 }],
  ])
})

it('takes a code that was read in another app, for which the phone has dropped the page', async () => {
  const { services, shows, tap, next } = await openPage()
  next()
  await shows('获取验证码')
  tap('获取验证码')
  await shows('s后重新获取')
  // A second page on the same services stands for the one that is opened after the drop.
  const { element } = mountComponent(Uninstall, services)
  await vi.waitUntil(() => element.textContent?.includes('重新获取'))
})

it('shows an application that is under way', async () => {
  const { shows } = await openPage(1)
  await shows('注销申请已提交')
})

it('leaves nothing on the phone of whoever leaves for good, and all of the others', async () => {
  const storage = createUserStorage()
  const { shows, tap } = await openPage(1, { storage, phoneStorage })
  await shows('注销申请已提交')
  phoneStorage.set('login_phone', '13800138001')
  // User 1 comes last and so is the current one when the tap logs out; user 2's entry must
  // survive.
  for (const user of ['2', '1']) {
    storage.belongTo(user)
    storage.set('searches', user)
  }
  tap('退出登录')
  const left = ['1', '2'].map((user) => {
    storage.belongTo(user)
    return storage.get('searches')
  })
  expect([phoneStorage.get('login_phone'), left]).toEqual([undefined, [undefined, '2']])
})
