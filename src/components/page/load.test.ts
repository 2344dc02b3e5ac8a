/*
 * Drives `useLoad` through mounted pages and checks when it asks, what it keeps and which answers
 * count. `open` mounts a page around a source, with `VLoad` drawing the load; `requests` supplies
 * a source whose calls pile up in `asked`, so that a test settles them by index in whatever order
 * it needs. Page hooks are fired with `emit`, network changes with `changeNetwork`. Where the
 * source asks at once, the length of `asked` is the number of loads begun. A request must exist
 * before it is settled, as `asked[n]?.` passes over a missing one in silence.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { type Component, h, nextTick, ref } from 'vue'
import { Deferred } from '@/common/deferred'
import { platform } from '@/platform'
import type { NetworkType } from '@/platform/device'
import { emit, type Pane, usePage, usePaneHost } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { type Load, type LoadOptions, type LoadTurn, useLoad } from './load'
import VLoad from './vLoad.vue'

/**
 * Mounts a page that loads from `source`. The `id=7` of its address is what a source finds in
 * `query`, and setting `isDrawn` to false takes the view away while the load lives on.
 */
function open(source: (turn: LoadTurn) => unknown, options?: LoadOptions<unknown>, token?: string) {
  const { services } = freshServices({ token })
  const isDrawn = ref(true)
  let load!: Load<unknown>
  const Page = {
    setup() {
      load = useLoad(source, options)
      return () =>
        isDrawn.value &&
        h(VLoad as Component, { load }, { default: ({ data }: { data: unknown }) => h('main', String(data)) })
    },
  }
  const mounted = mountComponent(Page, services, { url: '/pages/any?id=7' })
  const shows = (text: string) => vi.waitFor(() => expect(mounted.element.textContent).toContain(text))
  return { ...mounted, load, services, shows, isDrawn }
}

/** A source whose requests the test answers. */
function requests() {
  // `useLoad` takes a step for a request only if it is a `Deferred` with an `abort`; then it hands
  // on the `data` of the answer. The mocks settle nothing, so even an aborted request can still be
  // answered.
  const make = () =>
    Object.assign(new Deferred<{ data: unknown }>(), { abort: vi.fn(), mute: vi.fn(), unmask: vi.fn() })
  const asked: ReturnType<typeof make>[] = []
  function ask() {
    const request = make()
    asked.push(request)
    return request
  }
  return { asked, ask }
}

afterEach(() => vi.useRealTimers())

it('waits, fails with a retry, and keeps what it holds through a failed reload', async () => {
  const { asked, ask } = requests()
  const { element, page, shows } = open(ask)
  expect(element.querySelector('[aria-busy=true]')).not.toBeNull()
  asked[0]?.reject({ msg: '服务异常' })
  await shows('服务异常')
  element.querySelector('button')?.click()
  asked[1]?.resolve({ data: '茶' })
  await shows('茶')

  page.state.refreshing = true
  emit(page, 'onPullDownRefresh')
  await nextTick()
  expect(element.textContent).toBe('茶')
  // A rejection without a reason ends the load, too: `fail` calls `rest`, which clears
  // `refreshing` as no other load of the page is under way.
  asked[2]?.reject()
  await shows('更新失败')
  expect(element.querySelector('main')?.textContent).toBe('茶')
  expect(page.state.refreshing).toBe(false)
})

it('leads whoever updates what a lapsed login has left to the next one', async () => {
  const { asked, ask } = requests()
  const { element, load, shows } = open(ask)
  asked[0]?.resolve({ data: '茶' })
  await shows('茶')
  load.reload()
  asked[1]?.reject({ code: -23, msg: '请先登录' })
  await shows('更新失败')
  // The reload came from code, not from a tap, so the refusal alone must not take the user away
  // from what they see.
  expect(platform.pages.navigateTo).not.toHaveBeenCalled()
  element.querySelector('button')?.click()
  asked[2]?.reject({ code: -23, msg: '请先登录' })
  await vi.waitFor(() => expect(platform.pages.navigateTo).toHaveBeenCalledWith('/pages/login/index?back=1'))
})

it('loads again on a return after which the server may have changed, and fills a form only once', async () => {
  const { asked, ask } = requests()
  const [fill, done] = [vi.fn(), vi.fn()]
  const { page, services, load } = open(ask, { on: 'change', fill, done })
  asked[0]?.resolve({ data: 'old' })
  async function comeBack() {
    emit(page, 'onHide')
    emit(page, 'onShow')
    // `followChanges` awaits `changes.since` before it asks, so a new request shows up only after
    // pending promises have run.
    await new Promise((resolve) => setTimeout(resolve))
  }
  await comeBack()
  expect(asked).toHaveLength(1)

  // While a change is under way the return waits for it: the count stays at 1 until `end` is
  // called, then goes to 2.
  const end = services.changes.begin()
  await comeBack()
  expect(asked).toHaveLength(1)
  end()
  await vi.waitFor(() => expect(asked).toHaveLength(2))
  expect(asked[1]?.unmask).toHaveBeenCalled()
  expect(load.data).toBe('old')
  asked[1]?.reject({ msg: '网络异常' })
  // The failed reload has left `load.failure` set, so this return loads again without any further
  // change on the server.
  await comeBack()
  asked[2]?.resolve({ data: 'new' })
  // `fill` runs only while nothing has loaded, hence 'old' alone; `done` gets both answers, and
  // the failed load in between reaches neither.
  expect([fill.mock.calls, done.mock.calls]).toEqual([[['old']], [['old'], ['new']]])
})

it.each([
  ['asks again for yesterday’s figures', {}, 2],
  ['leaves what the user edits', { done() {} }, 1],
])('on another day, by the clock in China, it %s', async (_, options, times) => {
  vi.useFakeTimers({ now: new Date('2026-12-27T23:50+08:00') })
  // A plain value is taken at once, so `showAt` can count the calls right after the hook.
  const source = vi.fn(() => '今日')
  const { page } = open(source, options)
  const showAt = (time: string) => {
    vi.setSystemTime(new Date(time))
    emit(page, 'onShow')
    return source.mock.calls.length
  }
  expect(showAt('2026-12-27T23:59+08:00')).toBe(1)
  expect(showAt('2026-12-28T00:01+08:00')).toBe(times)
  // 08:01 in China is 00:01 in UTC. A day that turned by UTC would bring one more call here, and
  // none at 00:01 in China.
  expect(showAt('2026-12-28T08:01+08:00')).toBe(times)
})

it('loads what a visitor was shown again for the user that they turn out to be', async () => {
  const { asked, ask } = requests()
  const { page, services, load } = open(ask)
  asked[0]?.resolve({ data: 'not liked' })
  emit(page, 'onShow')
  expect(asked).toHaveLength(1)
  services.token.set('t')
  emit(page, 'onShow')
  // The token has come since the load began as a visitor's, so `isOutdated` holds once. The old
  // answer stays on show until the new one replaces it.
  expect([asked.length, load.data]).toEqual([2, 'not liked'])
  asked[1]?.resolve({ data: 'liked' })
  emit(page, 'onShow')
  expect([asked.length, load.data]).toEqual([2, 'liked'])
})

function changeNetwork(type: NetworkType) {
  // The mock keeps the handlers that were passed to it, and calling them stands for the device's
  // own event.
  for (const [tell] of vi.mocked(platform.device.onNetworkChange).mock.calls) tell(type)
}

it('asks again for what the network had kept away, once there is one or on a return', async () => {
  const { asked, ask } = requests()
  const { page, load } = open(ask)
  asked[0]?.reject({ msg: '网络异常' })
  changeNetwork('none')
  expect(asked).toHaveLength(1)
  changeNetwork('wifi')
  // The first 'wifi' has begun a load and so cleared `failure`; the second finds nothing cut off,
  // which leaves 2 requests, not 3.
  changeNetwork('wifi')
  expect(asked).toHaveLength(2)
  asked[1]?.reject({ msg: '网络异常' })
  // A hidden page lets the network change pass and catches up in `onShow`, where `isCutOff` still
  // holds.
  page.state.shown = false
  changeNetwork('wifi')
  expect(asked).toHaveLength(2)
  emit(page, 'onShow')
  asked[2]?.resolve({ data: '茶' })
  changeNetwork('wifi')
  expect([asked.length, load.data]).toEqual([3, '茶'])
})

// The first two failures don't pass `isCutOff`: one is an answer from the server, the other has no
// reason and gets the default text. The third would pass, but `on: 'call'` rules out loading
// unasked.
it.each<[string, LoadOptions<unknown>, unknown]>([
  ['the server has refused', {}, { code: 1, msg: '无权限' }],
  ['the user has declined', {}, undefined],
  ['the page asks for itself', { on: 'call' }, { msg: '网络异常' }],
])('leaves alone what %s when the network changes', (_, options, reason) => {
  const { asked, ask } = requests()
  const { load } = open(ask, options)
  // With 'call' nothing is asked on opening, so there would be no request to reject.
  if (options.on) load.reload()
  asked[0]?.reject(reason as undefined)
  changeNetwork('wifi')
  expect(asked).toHaveLength(1)
})

it('lets the view tell of a reload that fails, not a toast as well, as long as there is one', async () => {
  const { asked, ask } = requests()
  const { load, isDrawn } = open(ask)
  asked[0]?.resolve({ data: '茶' })
  load.reload()
  isDrawn.value = false
  // The view has to be unmounted before the next reload, or that one would still count as drawn.
  await nextTick()
  load.reload()
  // By request: 0 as nothing was held yet, 1 as the view can tell of the failure, 0 as the view
  // has gone.
  expect(asked.map(({ mute }) => mute.mock.calls.length)).toEqual([0, 1, 0])
})

// Zero is falsy but an answer to draw, unlike null and an empty list.
it.each([
  [null, '暂无数据'],
  [[], '暂无数据'],
  [0, '0'],
])('draws %j as %s', (data, text) => open(() => data).shows(text))

it('lets whoever awaits a reload wait for the load that replaces it', async () => {
  const { asked, ask } = requests()
  const { load } = open(ask, { on: 'call' })
  const seen = load.reload().then(() => load.data)
  load.reload()
  // Gives `seen` the chance to settle too early; it would then read `data` while that is still
  // undefined.
  await nextTick()
  asked[1]?.resolve({ data: 'paid' })
  expect(await seen).toBe('paid')
})

it('stays pending when an answer begins the next load', () => {
  const { asked, ask } = requests()
  // The reload inside `done` replaces the current turn, so `take` skips `rest` for the old one,
  // which would otherwise set `pending` to false under the new load.
  const { load } = open(ask, { done: () => void load.reload() })
  asked[0]?.resolve({ data: 'unpaid' })
  expect(load.pending).toBe(true)
})

it('aborts an outdated load and drops its answer, also once the page has gone', () => {
  const { asked, ask } = requests()
  const done = vi.fn()
  const { load, unmount } = open(ask, { done })
  load.reload()
  asked[1]?.resolve({ data: 'new' })
  // The newer answer is already in. Only the comparison of turns keeps 'old' from replacing it.
  asked[0]?.resolve({ data: 'old' })
  load.reload()
  unmount()
  asked[2]?.resolve({ data: 'late' })
  expect(done.mock.calls).toEqual([['new']])
  expect(asked[0]?.abort).toHaveBeenCalled()
  expect(asked[2]?.abort).toHaveBeenCalled()
})

it('takes an outdated chain no further', async () => {
  const { asked, ask } = requests()
  const shop = new Deferred()
  const { load, shows } = open(async ({ wait, query }) => {
    await wait(shop)
    return `${query.id}${(await wait(ask())).data}`
  })
  load.reload()
  // Both turns wait for the same `shop`. The first is outdated, so its `wait` never settles and
  // only the second goes on to ask: one request, not two.
  shop.resolve()
  await vi.waitFor(() => expect(asked).toHaveLength(1))
  asked[0]?.resolve({ data: '号' })
  await shows('7号')
})

it('marks a failure of our own code, and tells the console', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The throw is caught in `take` before the data is stored, so `hasLoaded` stays false although
  // the source has answered.
  const { element, load, shows } = open(() => 1, { done: () => JSON.parse('{') })
  await shows('页面出错了')
  expect(element.querySelector('[data-thrown]')).not.toBeNull()
  expect(load.hasLoaded).toBe(false)
  expect(error).toHaveBeenCalledOnce()
  error.mockRestore()
})

it('offers another try when nothing comes, and still takes the answer', async () => {
  vi.useFakeTimers()
  const { asked, ask } = requests()
  const { load } = open(ask)
  // Well past the 20 seconds of `PATIENCE_MS`. The timer reports a failure but leaves the turn
  // current, which is why the late answer below still counts.
  vi.advanceTimersByTime(60_000)
  expect(load).toMatchObject({ pending: false, failure: { msg: '网络超时' } })
  expect(asked[0]?.unmask).toHaveBeenCalled()
  asked[0]?.resolve({ data: '茶' })
  expect(load).toMatchObject({ data: '茶', failure: undefined })
})

describe.each([
  ['stays open', () => new Deferred()],
  ['is refused', () => new Deferred().reject()],
  ['has lapsed', () => new Deferred().reject({ code: -23, msg: '登录已失效' })],
])('a login that %s', (_, getLogin) => {
  it('is offered to a user who turns back, and the load goes on once it is there', async () => {
    const source = vi.fn<() => unknown>(getLogin)
    const { page, services, shows } = open(source, { on: 'show' })
    emit(page, 'onHide')
    emit(page, 'onShow')
    await shows('请先登录')
    // The user is the same as before, so `resume` doesn't run the source again, which would ask
    // for the login once more.
    expect(source).toHaveBeenCalledOnce()

    emit(page, 'onHide')
    // The token has to change after `onHide`, which notes the user while the login step is open;
    // `resume` loads only if that user differs from the one it finds.
    services.token.set('fresh')
    source.mockReturnValue('茶')
    emit(page, 'onShow')
    await shows('茶')
  })
})

it('serves a pane beside its own hooks, and ends the pull-down with the last load', () => {
  const { asked, ask } = requests()
  const panes: Pane[] = []
  const Page = {
    setup() {
      useLoad(ask)
      usePage()
      useLoad(ask)
      return () => null
    },
  }
  const Host = {
    setup() {
      usePaneHost((pane) => panes.push(pane))
      return () => h(Page)
    },
  }
  const { page } = mountComponent(Host, freshServices().services)
  expect(panes).toHaveLength(1)
  page.state.refreshing = true
  // `Host` only collects the pane, so the pull-down makes the first two requests, one for each
  // `useLoad`. The first answer leaves the other load among the page's loads under way, and
  // `refreshing` stays true.
  panes[0]?._onPullDownRefresh?.()
  asked[0]?.resolve({ data: 1 })
  expect(page.state.refreshing).toBe(true)
  asked[1]?.resolve({ data: 2 })
  expect(page.state.refreshing).toBe(false)
})

it('gives a tap what is held, what is on its way, or what another try brings', async () => {
  const { asked, ask } = requests()
  const { load } = open(ask)
  const first = load.need()
  asked[0]?.reject({ msg: '网络异常' })
  await expect(first).rejects.toMatchObject({ msg: '网络异常' })
  const second = load.need()
  asked[1]?.resolve({ data: [] })
  expect(await second).toEqual([])
  // An empty list counts as loaded, and `second` returns it, but the next `need` asks again. Once
  // '茶' is held, a further call makes no request: 3 in all.
  const third = load.need()
  asked[2]?.resolve({ data: ['茶'] })
  expect([await third, await load.need(), asked.length]).toEqual([['茶'], ['茶'], 3])
})
