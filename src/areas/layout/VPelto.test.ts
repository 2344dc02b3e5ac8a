// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the placeholders of layouts look like this
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { PeltoLayout } from '@/common/api/layout'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import VPelto from './VPelto.vue'

const info = { user_id: 7, phone: '13800000000', vip_auth: 1, invitor_user_id: 3 }

/**
 * Mounts a layout for a logged-in user, loads its figures once and lets everything settle before
 * the test goes on. `answers` is spread last, so a test can replace a default such as the user's
 * profile.
 */
async function draw(content: PeltoLayout, answers: FreshOptions['answers'] = {}) {
  const phone = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
      '/api/user/profile': { data: { info, progress: { id: 5, state: 2 } } },
      ...answers,
    },
  })
  // Reactive, so that a test can put another layout into `props.content` while the component stays
  // mounted.
  const props = reactive({ content })
  const { element, exposed } = mountComponent<{ getPnData(): Promise<void> }>(VPelto, phone.services, {
    props,
  })
  // Has to exceed the longest delay that a test gives to an answer, which is 500 ms below.
  const settle = () => vi.advanceTimersByTimeAsync(600)
  await exposed.getPnData()
  await settle()
  return {
    ...phone,
    props,
    element,
    exposed,
    settle,
    // Counts from the mounting on, so the requests that `draw` itself causes are included.
    count: (path: string) => phone.sent.filter((request) => request.path === path).length,
    texts: () => Array.from(element.querySelectorAll('.element span'), (span) => span.textContent?.trim()),
    async tapBox() {
      element.querySelector<HTMLElement>('.pelto')?.click()
      await settle()
    },
    // Takes the first span or button whose whole trimmed text matches. Without a match nothing is
    // tapped and nothing fails here, so a test must check what the tap brings.
    async tap(text: string) {
      const parts = [...element.querySelectorAll<HTMLElement>('span, button')]
      parts.find((part) => part.textContent?.trim() === text)?.click()
      await settle()
    },
  }
}

// `settle` moves the fake clock, so it must be in place before `draw` runs.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a path that would lead to another host is not asked, by an element or by a dialog', async () => {
  // Neither path starts with a slash. Put directly behind a host, `1/steal` would lengthen its
  // name or port, and `@` would turn what stands before it into user info.
  const modal = { content: `\${a}`, api: ['@evil.example/steal'] }
  const { sent, tap, texts } = await draw({
    position: [{ type: 'text', api: '1/steal', pn: 'a', text: '暂无', modal }],
  })
  expect(texts()).toEqual(['暂无'])
  await tap('暂无')
  // Searches all that was sent as one string, so the path would be found in any field of a
  // request.
  expect(JSON.stringify(sent)).not.toContain('steal')
})

// The value 150 reads as 1.50 with `isMoney` and as 150分 with a unit. The last element has neither
// an answer nor a text and adds no span, which is why five elements give four texts. The path that
// fails is also asked only once.
test('elements of one path share its request, and show their own text when it fails', async () => {
  const answers = { '/api/test/a': { data: { a: { b: 150 }, c: '丙' } } }
  const { texts, count } = await draw(
    {
      position: [
        { type: 'text', api: '/api/test/a', pn: 'a.b', isMoney: 1 },
        { type: 'text', api: '/api/test/a', pn: 'a.b', unit: '分' },
        { type: 'text', api: '/api/test/a', pn: 'c' },
        { type: 'text', api: '/api/none', pn: 'c', text: '暂无' },
        { type: 'text', api: '/api/none', pn: 'c', bgc: 'red' },
      ],
    },
    answers,
  )
  expect(texts()).toEqual(['1.50', '150分', '丙', '暂无'])
  expect([count('/api/test/a'), count('/api/none')]).toEqual([1, 1])
})

test('an answer that comes late takes the place of no newer one', async () => {
  let asked = 0
  const { texts, exposed, settle } = await draw(
    { position: [{ type: 'text', api: '/api/test/a', pn: 'n' }] },
    {
      async '/api/test/a'() {
        // `draw` causes request 1, the loop below 2 and 3. Number 2 is held back for 500 ms, so 3
        // is there first and must stay when 2 arrives.
        const n = ++asked
        await new Promise((come) => setTimeout(come, n === 2 ? 500 : 0))
        return { data: { n } }
      },
    },
  )
  // Not awaited, so that both requests are under way at the same time.
  for (const _ of [2, 3]) exposed.getPnData()
  await settle()
  expect(texts()).toEqual(['3'])
})

test.each([
  [1, ['活动']],
  [0, []],
])('a layout shows by its own answer: %s', async (open, shown) => {
  const { texts } = await draw(
    { api: '/api/test/a', show: 'open', position: [{ type: 'text', text: '活动' }] },
    { '/api/test/a': { data: { open } } },
  )
  expect(texts()).toEqual(shown)
})

// The layout's `clickIndex` of 1 shows the element with `show: 1`. A tap on 二 changes the choice
// to 2, where the empty `pn` takes the whole answer, TWO, as the text.
test('texts choose among the elements, and the bare box goes back to the first choice', async () => {
  const layout: PeltoLayout = {
    clickIndex: 1,
    position: [
      { type: 'text', text: '二', clickIndex: 2 },
      { type: 'text', text: 'one', show: 1 },
      { type: 'text', text: 'two', show: 2, api: '/api/test/a', pn: '' },
    ],
  }
  const { texts, tap, tapBox, count, props, settle } = await draw(layout, { '/api/test/a': { data: 'TWO' } })
  expect(texts()).toEqual(['二', 'one'])
  await tap('二')
  expect(texts()).toEqual(['二', 'TWO'])
  expect(count('/api/test/a')).toBe(2)
  await tapBox()
  expect(texts()).toEqual(['二', 'one'])
  await tap('二')
  // An equal layout in a new object must not undo what the user has chosen.
  props.content = structuredClone(layout)
  await settle()
  expect(texts()).toEqual(['二', 'TWO'])
  await tapBox()
  // The box was just set back to 1, so TWO can only come from the new `clickIndex` of 2.
  props.content = { ...layout, clickIndex: 2 }
  await settle()
  expect(texts()).toEqual(['二', 'TWO'])
})

// The login gets a way back only when the address is complete. `${id}` cannot be filled in for a
// guest, so those cases expect the login page without a query. The coupon page is handed over
// under its `/pages_third` address.
test.each([
  [
    'the page that they asked for',
    '/pages/me/coupon',
    `?reback=${encodeURIComponent('/pages_third/me/coupon')}`,
  ],
  ['the login alone, while only a user completes the address', '/pages/me/account?id=${id}', ''],
  [
    'the login alone, while what completes the address is refused',
    '/pages/me/account?id=${id}',
    '',
    '/api/none',
  ],
])("a guest's tap leads through the login to %s", async (_, url, query, api?: string) => {
  const answers = { '/api/user/profile': { code: -23, msg: '' } }
  const element = { type: 'text', text: '优惠券', url, api, pn: '', noRead: 1 } as const
  const { services, tap, pages } = await draw({ position: [element] }, answers)
  // `draw` starts with a token. It is gone once the profile is answered with this code, and that
  // makes the visitor a guest.
  expect(services.token.token).toBeNull()
  await tap('优惠券')
  expect(pages.navigateTo.mock.calls).toEqual([[`/pages/login/index${query}`]])
})

// `noRead` keeps the answer out of the text, as `readText` does in content.ts, so `tap` still
// finds the elements by their own words while the answer fills in the address.
test('a tap without an action of its own opens what the layout leads to', async () => {
  const { tap, pages } = await draw(
    {
      url: '/pages/me/account?id=${id}',
      position: [
        { type: 'text', text: 'plain' },
        { type: 'text', text: 'stopped', stopClick: 1 },
        { type: 'text', text: 'own', api: '/api/test/a', pn: '', noRead: 1, url: '/pages/a?id=${id}' },
        { type: 'text', text: 'failed', api: '/api/none', pn: '', noRead: 1, url: '/pages/b?id=${id}' },
      ],
    },
    { '/api/test/a': { data: { id: 9 } } },
  )
  for (const text of ['stopped', 'own', 'failed', 'plain']) await tap(text)
  // Four taps open three pages, as `stopClick` ends the first one. An answer with id 9 completes
  // the address, a failed one leaves the id empty, and the layout's own address keeps its
  // placeholder as written.
  expect(pages.navigateTo.mock.calls.flat()).toEqual([
    '/pages/a?id=9',
    '/pages/b?id=',
    '/pages/me/account?id=${id}',
  ])
})

test('an upgrade is confirmed with the inviter first', async () => {
  const { tap, sent, feedback, count } = await draw(
    { position: [{ type: 'text', text: '免费升级', showChangShen: 1 }] },
    { '/api/vip/progress/confirm': {} },
  )
  await tap('免费升级')
  // The first tap only opens the dialog; nothing may be sent before 确定.
  expect(count('/api/vip/progress/confirm')).toBe(0)
  await tap('确定')
  expect(sent.find(({ path }) => path === '/api/vip/progress/confirm')?.params).toEqual({ id: '5' })
  expect(feedback.toast).toHaveBeenCalledWith('升级成功', { icon: 'success' })
  // Once while drawing and once more after the upgrade, so that the page shows the new state.
  expect(count('/api/user/profile')).toBe(2)
})

test('the other view of the shop opens on the home page', async () => {
  const { tap, services, pages } = await draw(
    { position: [{ type: 'text', text: '卖家', goShop: 'seller', show: 'userInfo.info' }] },
    {},
  )
  // Starts from the other view, so that the change to `seller` can only come from the tap.
  services.store.onGoshop = 'buyer'
  await tap('卖家')
  expect(services.store.onGoshop).toBe('seller')
  expect(pages.reLaunch).toHaveBeenCalledWith('/pages/index')
})

test('a text can be copied', async () => {
  const { tap, device } = await draw({ position: [{ type: 'text', text: 'YX7', copy: {}, tip: 'no' }] })
  await tap('复制')
  expect(device.copy).toHaveBeenCalledWith('YX7')
})

// The dialog is cancelled and opened again to show that the known id is filled in the second time
// too, then without waiting.
test('a user fills in the own WeChat id, more than once', async () => {
  const answers = { '/api/vip/index': { data: { info: { wx: 'xiaoqing' } } } }
  const { tap, element } = await draw({ position: [{ type: 'text', text: '微信号', invitorWx: 1 }] }, answers)
  const input = () => element.querySelector<HTMLInputElement>('input[type="text"], input:not([type])')
  await tap('微信号')
  await vi.waitFor(() => expect(input()?.value).toBe('xiaoqing'))
  await tap('取消')
  await tap('微信号')
  expect(input()?.value).toBe('xiaoqing')
})

/**
 * Has no words of its own, only a size of 100 by 100. Laid over other elements, it needs its name
 * from them.
 */
const area = { type: 'text', text: ' ', width: 100, height: 100 }
// In the first case 待付款 ends at 60 + 30 = 90 and the 3 starts at 70, so both lie within the area
// and name it, while 待发货 starts at 120 and stays a text of its own. The sign of the icon font is
// left out of the name. Places given in percent or as `relative` cannot be compared like this, so
// that area is called 查看详情.
test.each<[string, PeltoLayout, string[]]>([
  [
    'an area by the texts that it lies over',
    {
      position: [
        { type: 'text', text: '\ue601', iconfont: 1, width: 100, lh: 50, align: 'center' },
        { type: 'text', text: '待付款', top: 60, width: 100, lh: 30, align: 'center' },
        { type: 'text', text: '3', left: 70, size: 20 },
        { type: 'text', text: '待发货', left: 120, top: 60, lh: 30 },
        { ...area, url: '/pages/me/order_list' },
      ],
    },
    ['待发货', '[待付款 3]'],
  ],
  [
    'a picture, also with a number, by the page it leads to',
    {
      position: [
        { type: 'img', lei: 'avatar', width: 50, height: 50, url: '/pages/me/account' },
        { type: 'text', text: '6', left: 200, size: 20 },
        { ...area, left: 150, url: '/pages/message/index' },
      ],
    },
    ['[/pages/me/account的标题]', '[/pages/message/index的标题 6]'],
  ],
  [
    'only the upper one of two that lie over each other',
    {
      position: [
        { type: 'text', text: '登录 / 注册', top: 20, size: 30, url: '/pages/me/account' },
        { ...area, login: 1 },
      ],
    },
    ['[登录 / 注册]'],
  ],
  [
    'a wide area, and a picture that lies on its end',
    {
      position: [
        { type: 'text', text: '林晓晴', left: 120, size: 20 },
        { ...area, width: 500, url: '/pages/member/index' },
        { type: 'img', lei: 'avatar', width: 100, height: 100, url: '/pages/me/account' },
      ],
    },
    ['[林晓晴]', '[/pages/me/account的标题]'],
  ],
  [
    'no text whose place only the screen tells',
    {
      position: [
        { type: 'text', text: '百分之十', left: '10%', size: 20 },
        { type: 'text', text: '余额', relative: 1, size: 20 },
        { ...area, tip: '稍后开放' },
      ],
    },
    ['百分之十', '余额', '[查看详情]'],
  ],
  [
    'no text with a button of its own',
    { position: [{ type: 'text', text: 'YX7', copy: {}, tip: '邀请码' }] },
    ['YX7复制'],
  ],
  [
    'a layout that is tapped as a whole',
    { url: '/pages/member/index', position: [{ type: 'text', text: '会员日' }, { ...area }] },
    ['[会员日]'],
  ],
])('a screen reader hears as a button %s', async (_, layout, heard) => {
  // Starts with an empty layout, because the page titles must be mocked before the tested layout
  // is drawn.
  const { element, pages, props, settle } = await draw({})
  pages.titleOf.mockImplementation((url) => url && `${url}的标题`)
  props.content = layout
  await settle()
  // Where the whole box is the button, it alone is read and its elements are passed over.
  const whole = element.querySelector('.pelto[role=button]')
  const parts = whole ? [whole] : [...element.querySelectorAll('.element:not([aria-hidden=true])')]
  // Square brackets mark a button and hold its label; anything else is given by its text without
  // white space.
  const words = parts.map((part) =>
    part.role === 'button' ? `[${part.getAttribute('aria-label')}]` : part.textContent?.replace(/\s/g, ''),
  )
  expect(words).toEqual(heard)
})

test('a key presses an element once, and nothing that its tap brings', async () => {
  const { element, feedback } = await draw({ position: [{ type: 'text', text: '活动', tip: '稍后开放' }] })
  // `cancelable` is needed for `defaultPrevented` to become true. Tab must keep its default, or
  // the focus could not move on, while Enter and the space bar each press once, which makes two
  // toasts.
  const keys = ['Tab', 'Enter', ' '].map(
    (key) => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
  )
  for (const key of keys) element.querySelector('[role=button]')?.dispatchEvent(key)
  expect(keys.map(({ defaultPrevented }) => defaultPrevented)).toEqual([false, true, true])
  expect(feedback.toast).toHaveBeenCalledTimes(2)
})
