/*
 * Checks that a page shows what the server holds after an action whose answer was lost or refused.
 * `openPage` mounts a record, a paged list and two actions over a small fake server: `remove`
 * changes its state whatever it answers, and record and rows then read differently. Tests start
 * the action, let fake time run, and compare what is shown with how often each path was asked.
 * `cut` takes the network away, and `work` keeps a second action open until `endWork`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type Component, defineComponent, h, ref } from 'vue'
import { serverPath } from '@/common/ajax'
import { POST_JSON } from '@/common/ajax/options'
import { answerOf } from '@/common/ajax/unanswered'
import { useAction } from '@/components/action/action'
import { usePagedList } from '@/components/list/pagedList'
import type { PagerHandle } from '@/components/list/pager'
import VPage from '@/components/list/vPage.vue'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { type LoadOptions, useLoad } from './load'
import { useLostAnswers } from './lostAnswers'

const [RECORD, ROWS, REMOVE] = ['/api/test/record', '/api/test/rows', '/api/test/remove'] as const

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A page with a record, a list and a button. The server does what it is asked, though its answer is lost. */
async function openPage(
  options: LoadOptions<unknown> = {},
  looks = false,
  outcome: object = new HttpFailure('timeout'),
) {
  let isReachable = true
  let isDone = false
  // `data` is called anew for each request, so one handler says 'open' before the removal and
  // 'done' after it.
  const answer =
    <T>(data: () => T) =>
    () =>
      isReachable ? { data: data() } : new HttpFailure('network')
  const { services, sentTo, feedback } = freshServices({
    token: 't',
    answers: {
      [RECORD]: answer(() => (isDone ? 'done' : 'open')),
      [ROWS]: answer(() => (isDone ? [] : [1])),
      // Ignores `isReachable`: the removal takes effect even while the network is cut, and only
      // the answer fails.
      [REMOVE]() {
        isDone = true
        return outcome
      },
      '/api/company/stat_type': answer(() => ({})),
    },
  })
  const look = vi.fn()
  let endWork = () => {}
  let page!: { remove(): Promise<boolean>; work(): Promise<boolean>; shown(): unknown[] }
  const Page = defineComponent(() => {
    const [pager, list] = [ref<PagerHandle<unknown> | null>(null), ref<unknown[]>([])]
    usePagedList(pager, (n) => pager.value?.init({ url: serverPath(ROWS), n }), { on: 'change' })
    const load = useLoad(() => services.$ajax(serverPath(RECORD)), options)
    const remove = useAction(() => {
      const request = services.$ajax(serverPath(REMOVE), {}, POST_JSON)
      // With `looks` the action reloads the record itself to learn how it went, which makes that
      // load newer than the lost answer.
      return looks ? answerOf(request, load.reload) : request.promise()
    })
    const work = useAction(
      () =>
        new Promise<void>((resolve) => {
          endWork = resolve
        }),
    )
    useLostAnswers(look)
    page = { remove, work, shown: () => [load.data, list.value] }
    return () =>
      h(VPage as Component, {
        ref: (mounted: PagerHandle<unknown> | null) => {
          pager.value = mounted
        },
        list: list.value,
        'onUpdate:list': (rows: unknown[]) => {
          list.value = rows
        },
      })
  })
  const mounted = mountComponent(Page, services)
  // Lets the opening loads finish, so that the counts a test takes next are a settled baseline.
  await vi.runAllTimersAsync()
  return {
    ...mounted,
    ...page,
    services,
    look,
    // `endWork` is replaced when `work` starts; handing out the variable itself would give the
    // empty function it holds now.
    endWork: () => endWork(),
    toasts: () => feedback.toast.mock.calls.map(([text]) => text),
    counts: () => [RECORD, ROWS].map((path) => sentTo(path).length),
    cut(how = true) {
      isReachable = !how
    },
  }
}

it.each([[{ on: 'show' }], [{ on: 'change' }], [{ on: 'load' }]] as const)(
  'shows what the server holds after a lost answer, asked for once: %j',
  async (options) => {
    const fill = vi.fn()
    const { remove, shown, counts } = await openPage({ ...options, fill })
    const before = counts()
    remove()
    await vi.runAllTimersAsync()
    expect([shown(), counts()]).toEqual([['done', []], before.map((times) => times + 1)])
    // The record was loaded twice, but the second answer must not write over a form.
    expect(fill.mock.calls).toEqual([['open']])
  },
)

it('shows what a record has become that somebody else has changed first, and asks once', async () => {
  // The fake server still marks the record as done, as if another user had got there first, so the
  // page has to load although the answer was a plain refusal.
  const refusal = { code: 1, msg: '订单已取消' }
  const { remove, shown, counts, toasts } = await openPage({ on: 'show' }, false, refusal)
  const before = counts()
  remove()
  await vi.runAllTimersAsync()
  expect([shown(), counts()]).toEqual([['done', []], before.map((times) => times + 1)])
  expect(toasts()).toEqual(['订单已取消'])
})

it('leaves a form at its first answer, and asks for nothing that was asked for since', async () => {
  // Either option makes `isRenewed` false in `useLoad`, so the record stays 'open' while the list
  // beside it is renewed and comes back empty.
  for (const filled of [{ pull: false }, { done: vi.fn() }]) {
    const form = await openPage(filled)
    form.remove()
    await vi.runAllTimersAsync()
    expect(form.shown()).toEqual(['open', []])
  }

  const looking = await openPage({}, true)
  looking.remove()
  await vi.runAllTimersAsync()
  // The record was asked for on opening and by the action's own look, the rows on opening and
  // after the lost answer. A third request for the record would repeat what is already fresh.
  expect(looking.counts()).toEqual([2, 2])
})

it('waits for the network, and tells of its loss only once', async () => {
  const { remove, shown, counts, cut, toasts } = await openPage()
  const before = counts()
  cut()
  remove()
  await vi.advanceTimersByTimeAsync(60_000)
  // A minute without network adds no request to the counts and no toast beyond the one for the
  // action.
  expect([shown(), counts(), toasts()]).toEqual([['open', [1]], before, ['网络超时']])
  cut(false)
  await vi.runAllTimersAsync()
  expect([shown(), toasts()]).toEqual([['done', []], ['网络超时']])
})

it('shows it on a return to the page, too', async () => {
  const { remove, shown, look, page, cut } = await openPage()
  cut()
  remove()
  await vi.advanceTimersByTimeAsync(100)
  page.state.shown = false
  emit(page, 'onHide')
  cut(false)
  await vi.runAllTimersAsync()
  // The network is back, but a hidden page asks for nothing, and `look` waits as well.
  expect([shown(), look.mock.calls.length]).toEqual([['open', [1]], 0])
  page.state.shown = true
  emit(page, 'onShow')
  await vi.runAllTimersAsync()
  expect([shown(), look.mock.calls.length]).toEqual([['done', []], 1])
})

it('leaves alone what another action works on, until that ends', async () => {
  const { remove, work, endWork, shown } = await openPage()
  work()
  remove()
  await vi.runAllTimersAsync()
  // `work` is still open, so the lost answer of `remove` must not change the data under it yet;
  // the renewal is put off, not dropped.
  expect(shown()).toEqual(['open', [1]])
  endWork()
  await vi.runAllTimersAsync()
  expect(shown()).toEqual(['done', []])
})
