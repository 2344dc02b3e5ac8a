import { expect, test, vi } from 'vitest'
import { md5 } from '@/common/md5'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import WebView from './webview.vue'

vi.mock('@/platform/webView.vue', () => ({
  __esModule: true,
  default: { props: ['src', 'trusted'], emits: ['message'], render: (view: { src: string }) => view.src },
}))

const profile = { data: { info: { user_id: 1, phone: '138', invitor_user_id: 2, open_user_id: 'op1' } } }

test('an address that names the user is shown once the user has logged in', async () => {
  const { services, pages } = freshServices({ answers: { '/api/user/profile': profile } })
  const src = encodeURIComponent(services.trust('https://a.cn/?u={_open_user_id_}'))
  const { element, page } = mountComponent(WebView, services, { url: `/pages/home/webview?src=${src}` })
  await vi.waitFor(() => expect(pages.navigateTo).toHaveBeenCalledWith('/pages/login/index'))

  // Back without a login: the user isn't sent there again.
  emit(page, 'onShow')
  await vi.waitFor(() => expect(element.textContent).toContain('请先登录'))
  expect(pages.navigateTo).toHaveBeenCalledOnce()

  services.token.set('t')
  emit(page, 'onShow')
  await vi.waitFor(() => expect(element.textContent).toContain('https://a.cn/?u=op1'))
})

test("the tenant's page learns the phone, but whoever it is shared with doesn't", async () => {
  const { services, pages } = freshServices({ token: 't', answers: { '/api/user/profile': profile } })
  await services.store.getProfile()
  await services.goPage(services.trust('https://a.cn/?p={_phone_}&s=_md5({_phone_})_'))
  const { element, page } = mountComponent(WebView, services, { url: pages.navigateTo.mock.lastCall?.[0] })
  await vi.waitFor(() => expect(element.textContent).toContain(`https://a.cn/?p=138&s=${md5('138')}`))
  const shared = decodeURIComponent(
    decodeURIComponent(emit(page, 'onShareAppMessage', { from: 'menu' })?.path ?? ''),
  )
  expect(shared).toContain('https://a.cn/?p={_phone_}&s=_md5({_phone_})_')
})

test.each([
  ['https://a.cn/', '登录', true],
  ['https://a.cn/', 'a.cn', false],
  ['https://login.velmora.example.evil-site.cn/', '…a.example.evil-site.cn', false],
])('%s is titled "%s" with a trust of %s', async (address, title, isTrusted) => {
  const { services, pages } = freshServices()
  if (isTrusted) services.trust(address)
  const url = `/pages/home/webview?src=${encodeURIComponent(address)}&t=${encodeURIComponent('登录')}`
  const { element } = mountComponent(WebView, services, { url })
  await vi.waitFor(() => expect(element.textContent).toContain(address))
  expect(pages.setTitle.mock.lastCall?.[0]).toBe(title)
})

test('without an address it says so and asks for no login', async () => {
  const { services, pages } = freshServices()
  const { element } = mountComponent(WebView, services, { url: '/pages/home/webview?src=' })
  await vi.waitFor(() => expect(element.textContent).toContain('无法打开此网页'))
  expect(pages.navigateTo).not.toHaveBeenCalled()
})
