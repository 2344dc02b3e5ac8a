import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { type Pane, usePage } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { createShell, OVER } from './shell'

const CONFIG = '/api/app/config/template'

const template = (...urls: string[]) => ({
  data: { app: { purpose: 'social_mall' }, tab: urls.map((url) => ({ url, name: url })) },
})

function openShell(options: FreshOptions = {}) {
  const answers = {
    [CONFIG]: template('goods', 'cart', 'me'),
    '/api/home/conf': { data: { shop: { shop_id: 1 } } },
    '/api/radar/action': {},
    ...options.answers,
  }
  const phone = freshServices({ ...options, answers })
  const made: { shell?: ReturnType<typeof createShell> } = {}
  const Host = {
    setup() {
      made.shell = createShell(phone.services, usePage().entry)
      return () => null
    },
  }
  const { page } = mountComponent(Host, phone.services)
  const shell = made.shell as ReturnType<typeof createShell>
  return {
    ...phone,
    page,
    shell,
    /** What the phone does when it opens the page. */
    async launch(query: Record<string, string> = {}) {
      shell.load(query)
      shell.show()
      shell.getPage()
      await vi.runAllTimersAsync()
    },
    tap: (url: string) => {
      const tab = shell.menuList.value.find((known) => known.url === url)
      if (!tab) throw new Error(`No tab "${url}"`)
      shell.handleMenuClick(tab, new MouseEvent('click'))
    },
    /** The component of a selected pane comes. */
    arrive(url: string) {
      const open = shell.panes.find((known) => known.url === url)
      if (!open) throw new Error(`"${url}" was never selected`)
      const calls: unknown[] = []
      const pane: Pane = {
        _onLoad: (query) => calls.push(['load', query]),
        _onReady: () => calls.push('ready'),
        _onShow: () => calls.push('show'),
      }
      shell.adopt(open, pane)
      return calls
    },
  }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('selects nothing before the update check has ended, and hands the launch query to the first pane', async () => {
  const { shell, launch, arrive, tap } = openShell()
  await launch({ name: 'cart', id: '7', shop_id: '9' })
  expect(shell.nowTab.value).toBe('')
  shell.changeReady()
  await vi.runAllTimersAsync()
  expect(shell.nowTab.value).toBe('cart')
  expect(arrive('cart')).toEqual([['load', { name: 'cart', id: '7', shop_id: '7' }], 'ready', 'show'])
  tap('me')
  await vi.runAllTimersAsync()
  expect(arrive('me')).toEqual([['load', {}], 'ready', 'show'])
})

it.each([
  ['7', 7],
  ['404', 1],
])('a link to shop %s that drops the held shop ends in shop %i on any tab', async (shop_id, held) => {
  const { shell, launch, services } = openShell({
    answers: {
      '/api/home/conf': ({ params }) =>
        params.shop_id === '404'
          ? { code: 404, msg: '店铺不存在' }
          : { data: { shop: { shop_id: Number(params.shop_id ?? 1) } } },
    },
  })
  services.store.shop = { shop_id: 2 }
  services.store.followLink({ header: 'tenant', shop_id })
  shell.changeReady()
  await launch({ name: 'me', shop_id, header: 'tenant' })
  expect(services.store.shop?.shop_id).toBe(held)
})

it('keeps the shop and the user through a restart, in whichever company a link has led them', async () => {
  const { shell, launch, services, sentTo } = openShell()
  const userInfo = { info: { user_id: 1 }, app_code: 'own' }
  Object.assign(services.store, { queryVal: { header: 'tenant' }, shop: { shop_id: 2 }, userInfo })
  shell.changeReady()
  await launch()
  expect([services.store.shop, services.store.userInfo]).toEqual([{ shop_id: 2 }, userInfo])
  expect(sentTo('/api/home/conf')).toEqual([])
})

it.each([
  ['social_mall', '/api/home/conf', 1],
  ['agent', '/api/shop/info', 0],
])(
  'in a company of the type %s, %s goes out after %i question for the first page',
  async (purpose, path, count) => {
    const before: number[] = []
    const { shell, launch, sentTo } = openShell({
      answers: {
        [CONFIG]: { data: { app: { purpose }, tab: [{ url: 'page_7', name: '首页' }] } },
        [path]() {
          before.push(sentTo('/api/app/config/page').length)
          return { data: { shop: { shop_id: 1 } } }
        },
        '/api/app/config/page': { data: {} },
      },
    })
    shell.changeReady()
    await launch()
    expect(before).toEqual([count])
  },
)

it('loads a pane that comes late only once its tab is selected again', async () => {
  const { shell, launch, arrive, tap } = openShell()
  shell.changeReady()
  await launch({ invite_code: 'AB12' })
  tap('cart')
  await vi.runAllTimersAsync()
  const goods = arrive('goods')
  expect(goods).toEqual([])
  tap('goods')
  await vi.runAllTimersAsync()
  expect(goods).toEqual([['load', { invite_code: 'AB12' }], 'ready', 'show'])
})

it('shows the pane again on every return, but leaves a tab that was tapped meanwhile', async () => {
  const { pages, shell, launch, arrive, tap } = openShell()
  shell.changeReady()
  await launch()
  const goods = arrive('goods')
  shell.show()
  await vi.runAllTimersAsync()
  expect(goods.slice(3)).toEqual(['show'])

  shell.show()
  tap('me')
  await vi.runAllTimersAsync()
  expect(shell.nowTab.value).toBe('me')
  expect(pages.setAddress.mock.lastCall?.[0]).toContain('name=me')
})

it('opens the inner page of a link, decoded once, and builds the tabs on the return', async () => {
  const { shell, launch, pages, page } = openShell({ token: 'a' })
  shell.changeReady()
  let isCovered = false
  Object.assign(pages, { current: () => (isCovered ? undefined : page) })
  pages.navigateTo.mockImplementation(() => {
    isCovered = true
    return true
  })
  const inner = '/pages/home/webview?src=https%3A%2F%2Fexample.com%2F%3Fa%3D1'
  await launch({ url: encodeURIComponent(inner) })
  expect(pages.navigateTo.mock.calls).toEqual([[inner]])
  expect(shell.nowTab.value).toBe('')

  isCovered = false
  shell.show()
  await vi.runAllTimersAsync()
  expect(shell.nowTab.value).toBe('goods')
})

it('shows the failure of a scanned code and goes on with the tabs after a reload', async () => {
  const { shell, launch, sent } = openShell({
    answers: { '/api/qrcode/info': { code: 404, msg: '二维码已失效' } },
  })
  shell.changeReady()
  await launch({ scene: encodeURIComponent('code=g1') })
  expect(shell.err.value?.msg).toBe('二维码已失效')
  expect(sent.find(({ path }) => path === '/api/qrcode/info')?.params).toEqual({ code: 'g1' })
  shell.reloadIndex()
  await vi.runAllTimersAsync()
  expect(shell.err.value).toBeNull()
  expect(shell.nowTab.value).toBe('goods')
})

it('recovers when somebody else gets the configuration', async () => {
  let isDown = true
  const answer = () => (isDown ? { code: 500, msg: '系统繁忙' } : template('goods'))
  const { shell, launch, services } = openShell({ answers: { [CONFIG]: answer } })
  shell.changeReady()
  await launch()
  expect(shell.err.value?.msg).toBe('系统繁忙')
  isDown = false
  await services.store.getHomeConfig()
  await vi.runAllTimersAsync()
  expect([shell.err.value, shell.nowTab.value]).toEqual([null, 'goods'])
})

it('goes on with the tabs that it holds when a refresh fails', async () => {
  const answer = vi
    .fn()
    .mockReturnValueOnce(template('goods', 'me'))
    .mockReturnValue(new HttpFailure('network'))
  const { shell, launch, feedback } = openShell({ answers: { [CONFIG]: answer } })
  shell.changeReady()
  await launch()
  await shell.refresh()
  expect([shell.err.value, shell.nowTab.value]).toEqual([null, 'goods'])
  expect(feedback.toast).toHaveBeenLastCalledWith('网络异常')
})

it('goes on telling of a failed refresh when only the shop comes anew', async () => {
  let answer: object = template('goods', 'me')
  const { shell, launch, services } = openShell({ answers: { [CONFIG]: () => answer } })
  shell.changeReady()
  await launch()
  answer = { code: OVER, msg: '平台已到期' }
  await shell.refresh()
  await services.store.getShop({ flag: true })
  await vi.runAllTimersAsync()
  expect(shell.err.value?.msg).toBe('平台已到期')
})

it('keeps the selected tab while it is listed, else takes the one in its place', async () => {
  const { shell, launch, tap, services } = openShell()
  shell.changeReady()
  await launch()
  tap('me')
  await vi.runAllTimersAsync()

  const relist = async (...urls: string[]) => {
    services.store.homeConfig = template(...urls).data as never
    await vi.runAllTimersAsync()
    return [shell.nowTab.value, shell.nowIndex.value]
  }
  expect(await relist('me', 'goods')).toEqual(['me', 0])
  expect(await relist('cart', 'goods', 'me')).toEqual(['me', 2])
  expect(await relist('cart', 'goods')).toEqual(['goods', 1])
})
