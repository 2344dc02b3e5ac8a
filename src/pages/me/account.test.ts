/*
 * Mounts the account page over faked services and checks what a user sees, where the rows lead and
 * how a new picture is saved. openAccount prepares the answers and the store, mounts the page and
 * returns once the profile shows. The tests then tap by text and look at the recorded requests,
 * navigation and toasts. The page works asynchronously, so they wait for a request or a text
 * before they judge.
 */
import { expect, it, test, vi } from 'vitest'
import type { CompanyType } from '@/common/api/home'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Account from './account.vue'

/**
 * Answers in more replace the defaults for the same path, since they are spread last.
 */
async function openAccount(info = {}, purpose: CompanyType = 'social_mall', more: Answers = {}) {
  const fresh = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, nickname: '林晓晴', ...info } } },
      '/api/password/state': { data: { account: true, payment: false } },
      '/api/user/info/get': { data: { wxAvatar: '/wx.png', ctmAvatar: '/old.png' } },
      '/api/user/info/set': {},
      '/api/moment/media/upload': ({ file }) => ({ data: { thumbUrl: `/stored/${file}` } }),
      ...more,
    },
  })
  fresh.services.store.homeConfig = { app: { purpose }, mine: { account: { showDeregister: 1 } } }
  const { element, page } = mountComponent(Account, fresh.services)
  // The nickname shows that the profile has arrived. An info with another nickname would leave
  // this waiting until it times out.
  await vi.waitUntil(() => element.textContent?.includes('林晓晴'))
  const tap = (text: string) => tapIn(element, text)
  return { ...fresh, element, page, tap }
}

const ofPhone = ['手机号', '登录密码', '支付密码', '我的银行卡', '隐私设置', '帐号注销']

test.each([
  ['a bound phone', { phone: '13800138001' }, 'social_mall', []],
  ['no phone', {}, 'social_mall', ofPhone],
  ['a company that delivers nothing', { phone: '13800138001' }, 'commission', ['我的地址']],
] as const)('a user with %s sees what concerns them', async (_, info, purpose, hidden) => {
  const { element } = await openAccount(info, purpose)
  const all = [...ofPhone, '我的地址', '登录帐号', '退出登录']
  // Collects the cells that are missing, in the order of all, so an expected list has to keep that
  // order too.
  expect(all.filter((cell) => !element.textContent?.includes(cell))).toEqual(hidden)
})

const told = { data: { account: true, payment: false } }
test.each([
  ['登录密码', told, '/pages_sub/login/password?login=1'],
  ['支付密码', told, '/pages_sub/login/password?t=1'],
  ['支付密码', { code: 1, msg: '繁忙' }, '/pages_sub/login/password'],
])('the row %s, with the state %j, opens %s', async (row, state, address) => {
  const more: Answers = { '/api/password/state': state }
  const { element, pages, sentTo, tap } = await openAccount({ phone: '13800138001' }, 'social_mall', more)
  await vi.waitUntil(() => sentTo('/api/password/state').length)
  // 去设置 is expected only with the answer told, whose payment is false. After a failed answer it is
  // absent, and the row opens its page without a query.
  await vi.waitFor(() => expect(element.textContent?.includes('去设置')).toBe(state === told))
  tap(row)
  await vi.waitFor(() => expect(vi.mocked(pages.navigateTo).mock.calls).toEqual([[address]]))
})

test.each([
  [false, '去开启'],
  [undefined, undefined],
])('the notifications, allowed: %s, read "%s"', async (isAllowed, state) => {
  const { element, page, push } = await openAccount()
  // Set after the page has opened, so onShow has to be emitted for this answer to be shown.
  push.isAllowed.mockResolvedValue(isAllowed)
  emit(page, 'onShow')
  const row = [...element.querySelectorAll('.row')].find((one) => one.textContent?.includes('消息通知'))
  await vi.waitFor(() => expect(row?.querySelector('.value')?.textContent?.trim()).toBe(state))
})

test.each([
  [{ data: { latest: { version: '9.0.0' } } }, '新版本：v9.0.0'],
  [{ data: null }, '已是最新版本'],
  [{ status: 502, body: '' }, undefined],
])('the version, answered with %j, reads "%s"', async (answer, state) => {
  const { element, sent } = await openAccount({}, 'social_mall', { '/api/app/version': answer })
  await vi.waitUntil(() => sent.some(({ path }) => path === '/api/app/version'))
  // Gives the answer a turn to be handled. The failing case expects undefined, which a row without
  // a value reads as well, so it could otherwise pass too early.
  await new Promise((resolve) => setTimeout(resolve))
  const row = [...element.querySelectorAll('.row')].find((one) => one.textContent?.includes('检查新版本'))
  await vi.waitFor(() => expect(row?.querySelector('.value')?.textContent?.trim()).toBe(state))
})

it('saves a picture from the album unless it is too large', async () => {
  const { tap, sent, element, pickers, feedback } = await openAccount()
  // 8388608 bytes are still accepted and 8388609 are refused. The large picture comes first, which
  // shows that its refusal does not keep the good one from being uploaded.
  const most = 8 * 1024 * 1024
  const picked = [
    { path: 'large', name: 'large', size: most + 1 },
    { path: 'good', name: 'good', size: most },
  ]
  pickers.images.mockResolvedValue(picked)
  tap('头像')
  await vi.waitUntil(() => element.textContent?.includes('使用微信头像'))
  tap('访问相册')
  await vi.waitUntil(() => sent.some(({ path }) => path === '/api/user/info/set'))
  expect(feedback.toast).toHaveBeenCalledWith('图片超过8m的限制大小')
  expect(sent.filter(({ file }) => file).map(({ file }) => file)).toEqual(['good'])
  expect(sent.find(({ path }) => path === '/api/user/info/set')?.params).toEqual({
    state: 2,
    avatar: '/stored/good',
  })
})

it('saves no picture that was on its way when its user cancelled, and takes the next one', async () => {
  // Each upload replaces this with the resolver of its own promise, so the test decides when and
  // in which order the uploads end.
  let answer = (_: object) => {}
  const { tap, sent, sentTo, pickers, feedback } = await openAccount({}, 'social_mall', {
    '/api/moment/media/upload': () => new Promise<object>((resolve) => (answer = resolve)),
  })
  pickers.images.mockImplementation(async () => [{ path: 'any', name: 'any', size: 1 }])
  const uploads = () => sent.filter(({ file }) => file).length
  async function choose() {
    tap('头像')
    const before = uploads()
    await new Promise((resolve) => setTimeout(resolve))
    tap('访问相册')
    await vi.waitUntil(() => uploads() > before)
  }
  await choose()
  tap('取消')
  // Keeps the resolver of the cancelled upload before the second choose() overwrites answer, and
  // counts the toasts so far so that only later ones are compared.
  const [late, toasts] = [answer, feedback.toast.mock.calls.length]
  await choose()
  late(new HttpFailure('network'))
  answer({ data: { thumbUrl: '/stored/next' } })
  await vi.waitUntil(() => sentTo('/api/user/info/set').length)
  expect(sentTo('/api/user/info/set')).toEqual([{ state: 2, avatar: '/stored/next' }])
  // Waits for the toast as well, which may follow the request. A toast for the late failure would
  // stand in the slice below and break the comparison.
  await vi.waitUntil(() => feedback.toast.mock.calls.length > toasts)
  expect(feedback.toast.mock.calls.slice(toasts)).toEqual([['保存成功', { icon: 'success' }]])
})
