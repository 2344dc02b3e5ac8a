/*
 * Opens the live list, the preview list and the user's own page with prepared answers, and checks
 * the requests they send, the texts they show and the addresses they open. Timers are faked, so a
 * countdown or a delayed load moves on only when a test lets time pass. `open` hands back the
 * services' spies together with the mounted page.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages/stack'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { type Answers, freshServices } from '../../../../tests/support/services'
import LiveList from '../live_list.vue'
import Me from '../me.vue'
import PreList from '../pre_list.vue'
import { itemAddress, subscriptionItems } from './items'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The title holds a line break that the page must not show: the test for following expects 预告1 in
 * one piece.
 */
const preview = (id: number, userId: number, more = {}) => ({
  id,
  userId,
  companyId: 6,
  roomTitle: `预告\n${id}`,
  liveSecond: 90,
  ...more,
})

/**
 * The answers in `more` are spread last and so replace a default of the same path. The `answers`
 * object is returned too, so that a test can change it in place and have a retry answered
 * differently.
 */
async function open(more: Answers = {}, { query = '', isDvBo = false, view = LiveList as object } = {}) {
  const answers: Answers = {
    '/api/user/profile': { data: { info: { user_id: 1, phone: '138', invite_code: 'A&1' } } },
    '/api/user/login_by_company': { data: { token: 'company' } },
    '/api/live/has_permission': {},
    '/api/live/home/page': { data: { preacquaint: [preview(1, 7), preview(2, 7), preview(3, 8)] } },
    '/api/live/playback/listByApp': { data: [{ id: 5, roomId: 70, companyId: 6, roomTitle: '回放五' }] },
    '/api/live/subscribe': {},
    ...more,
  }
  const fresh = freshServices({ token: 'token', answers, config: { isDvBo } })
  const mounted = mountComponent(view, fresh.services, { url: `/pages_sub/live/live_list?${query}` })
  await pass(600)
  return { ...fresh, ...mounted, answers }
}

test('a subscription shows the live on air, else the playback, else the preview', () => {
  const [room, playback] = [
    { roomId: 70, companyId: 6, liveId: 2 },
    { id: 5, roomId: 70, companyId: 6, liveId: 1 },
  ]
  // Four subscriptions make three items: the third one is off air and has neither a playback nor a
  // preview, so it is left out. The second has both, and the playback wins.
  const items = subscriptionItems([
    { subscribe: { ...room, status: 1 }, playback },
    { subscribe: { ...room, status: 0 }, playback, preacquaint: preview(1, 7) },
    { subscribe: { ...room, status: 0 } },
    { preacquaint: preview(1, 7) },
  ])
  expect(items.map(itemAddress)).toEqual([
    '/pages_sub/live/index?roomId=70&companyId=6&liveId=2',
    '/pages_sub/live/index?roomId=70&companyId=6&pbId=5',
    '/pages_sub/live/notice?id=1&companyId=6',
  ])
})

// A company named in the address wins, even if the user's list lacks it, as with 9. Otherwise the
// one marked as recent is entered, or else the first; with an empty list there is no company
// login.
test.each([
  ['', [{ company_id: 3 }, { company_id: 4, is_recent: 1 }], ['4']],
  ['', [{ company_id: 3 }, { company_id: 4 }], ['3']],
  ['', [], []],
  ['companyId=9', [{ company_id: 3 }], ['9']],
])('the live-only build, opened with "%s" by a user of %j, enters %j once', async (query, data, entered) => {
  const answers = { '/api/live/user_com_list': { data }, '/api/app/config/template': { data: {} } }
  const { page, sent, sentTo } = await open(answers, { query, isDvBo: true })
  emit(page, 'onShow')
  await pass()
  // The page has been shown twice by now, yet the login is sent once at most, while the home data
  // further down is asked for both times.
  expect(sentTo('/api/user/login_by_company').map(({ company_id }) => company_id)).toEqual(entered)
  const shops = ['/api/user/login_by_company', '/api/home/conf']
  // Only the earlier of the two requests matters: a shop configuration loaded before the company
  // login would not be that of the company. Without a company neither may be sent.
  const first = sent.find(({ path }) => shops.includes(path))
  expect(first?.path, 'the shop is that of the company').toBe(entered.length ? shops[0] : undefined)
  expect(sentTo('/api/live/home/page')).toHaveLength(2)
})

test('a refused company login loads nothing and offers another try', async () => {
  const refused = { '/api/user/login_by_company': { code: 404, msg: '品牌不存在' } }
  const { element, sentTo } = await open(refused, { query: 'companyId=9', isDvBo: true })
  expect(element.textContent).toContain('品牌不存在')
  await tapText('重新加载')
  expect(sentTo('/api/user/login_by_company')).toHaveLength(2)
  // The refusal fails the load, so the home data must not be requested on the first try or on the
  // second.
  expect(sentTo('/api/live/home/page')).toEqual([])
})

test("the list's retry also brings back the previews and the anchor's entry", async () => {
  const paths = ['/api/live/has_permission', '/api/live/home/page', '/api/live/playback/listByApp']
  const { element, answers, sentTo } = await open(
    Object.fromEntries(paths.map((path) => [path, { code: 500 }])),
  )
  // Only the home data recovers; the permission and the playbacks go on failing, so the retry has
  // to cope with mixed results.
  answers['/api/live/home/page'] = { data: { preacquaint: [preview(1, 7, { liveSecond: 5 })] } }
  await tapText('重新加载')
  expect(element.textContent).toContain('距开播')
  expect(sentTo('/api/live/has_permission')).toHaveLength(2)
  // The preview had 5 seconds left, so 6000 ms take it past its end.
  await pass(6000)
  expect(element.textContent).toContain('已到期')
})

test('following marks every preview of that anchor', async () => {
  const { element, sentTo } = await open()
  const buttons = () => [...element.querySelectorAll<HTMLElement>('.preview .btn')]
  buttons()[0]?.click()
  await pass()
  expect(sentTo('/api/live/subscribe')).toEqual([{ userId: 7, action: 1 }])
  // Previews 1 and 2 belong to anchor 7, so one tap and one request change both buttons. The third
  // belongs to anchor 8 and is left out of the slice.
  expect(
    buttons()
      .slice(0, 2)
      .map((button) => button.textContent?.trim()),
  ).toEqual(['已关注', '已关注'])
  expect(element.textContent).toContain('预告1')
})

test('a share button names its item, and the menu the page', async () => {
  const { page } = await open({}, { query: 'companyId=6' })
  // The invite code `A&1` has to arrive as `A%261`, or its ampersand would end the parameter
  // early. Under fake timers `Date.now()` stands still between the call and the comparison, so the
  // share time can be matched exactly.
  expect(emit(page, 'onShareAppMessage', { from: 'button', target: { id: '0_type4' } })).toMatchObject({
    title: '回放五',
    path: `/pages_sub/live/index?roomId=70&companyId=6&pbId=5&invite_code=A%261&header=test&share_time=${Date.now()}`,
  })
  expect(emit(page, 'onShareAppMessage', { from: 'menu' })?.path).toContain(
    'live_list?companyId=6&invite_code=',
  )
})

// A room that is off air and one that isn't found both lead to the start page. A network failure
// says nothing about the room, so no page may open.
test.each([
  [{ data: { status: 1 } }, '/pages_sub/live/index'],
  [{ data: { status: 0 } }, '/pages_sub/live/start_play?type=1'],
  [{ code: 404 }, '/pages_sub/live/start_play?type=1'],
  // It may be running.
  [new HttpFailure('network'), undefined],
])('going live past a waiting preview, with the room %j, opens %s', async (room, address) => {
  const { pages } = await open({
    '/api/live/preacquaint/last': { data: { id: 1 } },
    '/api/live/detail': room,
  })
  // The waiting preview is turned down with 取消 before going live at once is confirmed.
  for (const text of ['开播', '取消', '立即开播']) await tapText(text)
  expect(pages.navigateTo.mock.calls).toEqual(address ? [[address]] : [])
})

test('the preview list opens only what is still counting down', async () => {
  // The first preview has no seconds left and the second already has a live, so only the third,
  // with its default 90 seconds, may open.
  const data = [preview(1, 7, { liveSecond: 0 }), preview(2, 7, { roomId: 70, liveId: 2 }), preview(3, 7)]
  const { pages } = await open(
    { '/api/live/preacquaint/listByUser': { data } },
    { query: 'mine=1', view: PreList },
  )
  for (const { roomTitle } of data) await tapText(roomTitle)
  // All three titles have been tapped, so "exactly once" also proves that the other two did
  // nothing.
  expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages_sub/live/notice?id=3&companyId=6')
})

test.each([
  ['buyer', '我的余额', '/pages/member/balance'],
  ['seller', '店铺余额', '/pages/member/balance?shop=1'],
])('what a %s earns can be reached by %s', async (identity, entry, address) => {
  // The identity stands beside `info` in the profile, not inside it. It decides the entry's name
  // and whether the balance page is opened with `shop=1`.
  const profile = { data: { info: { user_id: 1, phone: '138' }, identity } }
  const { pages } = await open({ '/api/user/profile': profile }, { view: Me })
  await tapText(entry)
  expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith(address)
})
