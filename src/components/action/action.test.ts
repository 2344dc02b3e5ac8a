/*
 * Runs actions made by `useAction` in mounted setups on fake time, and checks when a tap runs, is
 * turned away or takes the place of an earlier one. Many cases start from `openPage`, which holds
 * keypads and posts as open `Deferred`s, so that the test decides when and how they settle. Once
 * one is settled, the test awaits `pass` or the action's own promise, as the run gets to its next
 * step only in later microtasks. The other cases mount small actions of their own for logins,
 * masks, sheets and ways to leave.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Deferred } from '@/common/deferred'
import { emit } from '@/platform/pages'
import { Cancelled } from '@/platform/pickers'
import { mountSetup } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import { useAction } from './action'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Even 0 ms lets pending promise callbacks run, so that the run behind a settled answer moves on.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

/** A withdrawal: the keypad, the request, then the page leaves. */
function openPage(options?: FreshOptions) {
  const fresh = freshServices(options)
  // `useAction` takes `goBack` out of the services once, during setup, so the spy has to stand
  // before the mount.
  const goBack = vi.spyOn(fresh.services, 'goBack').mockImplementation(() => {})
  const keypads: Deferred<string>[] = []
  const posts: { sent: unknown[]; answer: Deferred }[] = []
  function post(...sent: unknown[]) {
    const answer = new Deferred()
    posts.push({ sent, answer })
    return answer.promise()
  }

  const mounted = mountSetup(fresh.services, () => {
    const withdraw = useAction(async ({ ask, mask, leave }, amount: number) => {
      const keypad = new Deferred<string>()
      keypads.push(keypad)
      const password = await ask(keypad)
      mask()
      await post(amount, password)
      // This only starts the timer: the run ends here and its mask goes, but the page's leaving
      // mark keeps its actions busy.
      leave({ after: 1500 })
    })
    const key = (id: number) => id
    const accept = useAction((_, id: number) => post('accept', id), { key })
    // `excludes` makes it share the runs of `accept`, row by row, so `accept` has to be created
    // first.
    const refuse = useAction((_, id: number) => post('refuse', id), { key, excludes: accept })
    return { withdraw, accept, refuse }
  })

  // If the tap is turned away, no keypad is added, and `at(-1)` is the one that was answered
  // before.
  async function reachPost() {
    mounted.made.withdraw(100)
    keypads.at(-1)?.resolve('123456')
    await pass()
  }
  const sent = () => posts.map(({ sent }) => sent)
  return { ...fresh, ...mounted, ...mounted.made, goBack, keypads, posts, sent, reachPost }
}

it('posts once, from the first tap until the page has gone', async () => {
  const { withdraw, accept, services, posts, goBack, reachPost } = openPage()
  await reachPost()
  await reachPost()
  expect([withdraw.busy, services.loading.mask]).toEqual([true, true])

  posts[0]?.answer.resolve()
  await pass(1499)
  await reachPost()
  // Another action of the same page is turned away too, as the leaving mark belongs to the page
  // and not to one action.
  accept(1)
  expect([withdraw.busy, services.loading.mask, goBack.mock.calls.length]).toEqual([true, false, 0])
  await pass(1)
  expect([posts.length, goBack.mock.calls.length]).toEqual([1, 1])
})

it('gives a question that was left open to the next tap, and never follows the old answer', async () => {
  const { withdraw, keypads, sent } = openPage()
  const first = withdraw(100)
  expect(withdraw.busy).toBe(false)
  withdraw(200)
  expect(await first).toBe(false)
  // Both keypads are answered, but `goOn` finds the second run in the first one's place and leaves
  // the first pending, so 100 is never posted.
  for (const keypad of keypads) keypad.resolve('123456')
  await pass()
  expect([sent(), withdraw.busy]).toEqual([[[200, '123456']], true])
})

it.each([[{ msg: '余额不足' }], [undefined], [new Cancelled()]])('is freed by %o', async (reason) => {
  const { services, feedback, posts, reachPost } = openPage()
  await reachPost()
  posts[0]?.answer.reject(reason)
  await pass()
  expect([services.loading.visible, feedback.toast.mock.calls]).toEqual([false, []])
  await reachPost()
  expect(posts).toHaveLength(2)
})

it.each([
  ['the server says so', -23, {}],
  ['the enterprise chat says so', -33, { isWxwork: true }],
])('leads to the login and back when %s, and posts again only for another tap', async (_, code, config) => {
  const { services, pages, posts, accept, reachPost } = openPage({ config })
  // `start` raises 0 to 1 before the request goes out; the 1 expected below shows that.
  services.store.setLoginStatus(0)
  await reachPost()
  posts[0]?.answer.reject({ code, msg: '请先登录' })
  await pass()
  expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index?back=1')
  expect([services.store.loginStatus, posts.length]).toEqual([1, 1])
  accept(1)
  expect(posts).toHaveLength(2)
})

it('leads to the login also when its page has caught the failure, but not after a mere reading', async () => {
  const { services, pages } = freshServices({
    token: 'old',
    answers: { '/api/vip/auth_sync': { code: -23 }, '/api/user/profile': { code: -23 } },
  })
  // Both actions swallow the failure, so their runs end as complete. The login then comes from
  // `hasLapsed`, which is asked after a success as well.
  const { made } = mountSetup(services, () => ({
    collect: useAction(() =>
      Promise.allSettled([services.$ajax('/api/vip/auth_sync', {}, { type: 'post' }).promise()]),
    ),
    look: useAction(() => services.store.getProfile().catch(() => {})),
  }))
  await made.look()
  expect(pages.navigateTo).not.toHaveBeenCalled()
  await made.collect()
  expect(pages.navigateTo).toHaveBeenCalledOnce()
})

it('leads nobody to the login who has moved on', async () => {
  const { pages, page, posts, reachPost } = openPage()
  await reachPost()
  pages.current.mockReturnValue({ ...page, id: 2 })
  posts[0]?.answer.reject({ code: -23 })
  await pass()
  expect(pages.navigateTo).not.toHaveBeenCalled()
})

it('reports a fault of the code', async () => {
  const { accept, posts, feedback } = openPage()
  // `report` throws the fault again in a microtask, outside any promise. The spy holds that
  // callback back once, and the test calls it by hand to see what it throws.
  const later = vi.spyOn(globalThis, 'queueMicrotask').mockImplementationOnce(() => {})
  const outcome = accept(1)
  posts[0]?.answer.reject(new TypeError('no such field'))
  expect([await outcome, accept.busy]).toEqual([false, false])
  expect(later.mock.calls[0]?.[0]).toThrow('no such field')
  expect(feedback.toast).toHaveBeenCalledOnce()
  later.mockRestore()
})

it('posts nothing for an answer that comes after its page has gone', async () => {
  const { withdraw, keypads, posts, unmount } = openPage()
  withdraw(100)
  unmount()
  // The answer still reaches `goOn`, which sees that the component has gone and ends the run
  // before the post.
  keypads[0]?.resolve('123456')
  await pass()
  expect(posts).toEqual([])
})

it('closes no other page: a covered one leaves when the user is back on it', async () => {
  const { posts, pages, page, goBack, reachPost } = openPage()
  await reachPost()
  posts[0]?.answer.resolve()
  // Covered before the 1500 ms are over: the timer then finds another page on top and only adds a
  // listener for `onShow`.
  pages.current.mockReturnValue({ ...page, id: 2 })
  await pass(1500)
  expect(goBack).not.toHaveBeenCalled()
  pages.current.mockReturnValue(page)
  emit(page, 'onShow')
  await pass()
  expect(goBack).toHaveBeenCalledOnce()
})

it.each([
  ['/list', 'goBack'],
  ['/list?t=1', 'redirectTo'],
] as const)('opens no page above itself: above /list, %s comes by %s', (to, way) => {
  const { services, pages } = freshServices()
  const ways = { goBack: vi.spyOn(services, 'goBack'), redirectTo: pages.redirectTo }
  const { made, page } = mountSetup(services, () => useAction(({ leave }) => leave({ to })))
  // The page below is `entries.at(-2)`. Its url equals `/list`, so going back is enough;
  // `/list?t=1` is a different string and needs the redirect.
  Object.assign(pages, { entries: [{ ...page, id: 2, url: '/list' }, page] })
  made()
  expect(Object.values(ways).filter((one) => one.mock.calls.length)).toEqual([ways[way]])
})

it('lifts its mask for a dialog that follows a success, and stays busy', async () => {
  const { services } = freshServices()
  const { made: pay } = mountSetup(services, () =>
    useAction(async ({ ask, mask }) => {
      mask()
      await ask(new Deferred(), { busy: true })
    }),
  )
  pay()
  // The dialog is never answered. With `busy: true` the run doesn't count as asking, so the second
  // tap gives false instead of replacing it.
  expect([services.loading.mask, pay.busy, await pay()]).toEqual([false, true, false])
})

it('keeps its place while the sheet that it asked is paying', async () => {
  const [paid, answer, onPaid] = [new Deferred(), new Deferred(), vi.fn()]
  const { made } = mountSetup(freshServices().services, () => ({
    buy: useAction(({ ask }) => ask(paid).then(onPaid)),
    pay: useAction(() => answer.promise().then(() => void paid.resolve())),
  }))
  const first = made.buy()
  made.pay()
  // `buy` is asking and would be free by itself, but `pay` is at work on the same page, which
  // makes `buy` count as working.
  expect([made.buy.busy, await made.buy()]).toEqual([true, false])
  answer.resolve()
  expect([await first, onPaid.mock.calls.length]).toEqual([true, 1])
})

it('leaves no mask behind when its page goes', async () => {
  const { services, reachPost, unmount } = openPage()
  await reachPost()
  // The post is still open here, so it is the disposal of the scope that takes the mask away, not
  // the end of the run.
  unmount()
  expect(services.loading.mask).toBe(false)
})

it('lets rows act side by side, each in one way at a time', () => {
  const { accept, refuse, sent } = openPage()
  accept(1)
  accept(1)
  refuse(1)
  refuse(2)
  // The second `accept(1)` and `refuse(1)` both meet the run on row 1; row 2 is free, so two of
  // the four taps post.
  expect(sent().join(' ')).toBe('accept,1 refuse,2')
  expect([accept.busyWith(1), accept.busyWith(3)]).toEqual([true, false])
})
