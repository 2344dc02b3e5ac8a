/*
 * Drives `askAsShown` within a real `useAction`, on a mounted page that reads its rows either by
 * `useLoad` or through a `VPage`. A test starts the run, leaves its question open, changes what
 * the server answers next, and then resolves the question, so that the reload inside `askAsShown`
 * meets the new answer. `sent` stands where the changing request would go, and so shows whether
 * the run got past the comparison. `begin` has to finish before `cancel`, or there are no rows to
 * compare with.
 */
import { expect, it, vi } from 'vitest'
import { h, ref, useTemplateRef } from 'vue'
import { serverPath } from '@/common/ajax'
import { Deferred } from '@/common/deferred'
import { usePagedList } from '@/components/list/pagedList'
import type { PagerHandle } from '@/components/list/pager'
import VPage from '@/components/list/vPage.vue'
import { useLoad } from '@/components/page/load'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useAction } from './action'
import { askAsShown } from './lookAgain'

interface Row {
  id: number
  state: number
  secondsLeft: number
}

const ROWS: Row[] = [
  { id: 1, state: 1, secondsLeft: 60 },
  { id: 2, state: 1, secondsLeft: 60 },
]
/**
 * Other seconds and another order, but the same facts: sorted, both read `[1,1],[2,1]`, so the run
 * goes on.
 */
const LATER = ROWS.map((row) => ({ ...row, secondsLeft: 30 })).reverse()
/**
 * Row 1 is now in state 2: `[1,2],[2,1]` against `[1,1],[2,1]` ends the run.
 */
const PAID = ROWS.map((row) => (row.id === 1 ? { ...row, state: 2 } : row))
const CHANGED = '内容已更新，请核对后再操作'

/** A page that shows the rows by a load or a list, and cancels them after a question. */
function openPage(kind: string) {
  let answer: () => object = () => ({ data: ROWS })
  // Looks up `answer` at each request, so `answerWith` changes the next load and leaves the rows
  // already shown alone.
  const fresh = freshServices({ token: 'login', answers: { '/api/test/rows': () => answer() } })
  const question = new Deferred()
  /** Tells whether a mask lies over the page by then. */
  const sent = vi.fn(() => fresh.services.loading.mask)
  let cancel = () => Promise.resolve(false)

  const facts = (rows?: Row[]) => rows?.map(({ id, state }) => [id, state])
  const ByLoad = {
    setup() {
      const rows = useLoad(() => fresh.services.$ajax(serverPath('/api/test/rows')), { on: 'show' })
      cancel = useAction(async (steps) => {
        await askAsShown(steps, question, rows, () => facts(rows.data as Row[]))
        sent()
      })
      return () => (rows.data ? '已加载' : '')
    },
  }
  const ByList = {
    setup() {
      const list = ref<unknown[]>()
      const pager = useTemplateRef<PagerHandle<unknown>>('pager')
      usePagedList(pager, (n) => pager.value?.init({ url: serverPath('/api/test/rows'), n }))
      cancel = useAction(async (steps) => {
        // The pager is read when the run starts, as the template ref is still empty during setup.
        await askAsShown(steps, question, pager.value, () => facts(list.value as Row[]))
        sent()
      })
      const take = (rows?: unknown[]) => {
        list.value = rows
      }
      return () => [
        h(VPage, { ref: 'pager', list: list.value, 'onUpdate:list': take }),
        list.value ? '已加载' : '',
      ]
    },
  }
  const mounted = mountComponent(kind === 'load' ? ByLoad : ByList, fresh.services)
  return {
    ...fresh,
    ...mounted,
    question,
    sent,
    cancel: () => cancel(),
    async begin() {
      emit(mounted.page, 'onLoad', mounted.page.query)
      emit(mounted.page, 'onShow')
      await vi.waitFor(() => expect(mounted.element.textContent).toContain('已加载'))
    },
    answerWith(next: object) {
      // A function is taken as it is, so that a test can also let the request fail or hang.
      answer = typeof next === 'function' ? (next as typeof answer) : () => next
    },
  }
}

it.each([
  ['load', 'only what nobody decides on has changed', { data: LATER }, undefined],
  ['list', 'only what nobody decides on has changed', { data: LATER }, undefined],
  ['load', 'somebody has paid', { data: PAID }, CHANGED],
  ['list', 'somebody has paid', { data: PAID }, CHANGED],
  ['load', 'the server is busy', { code: 500, msg: '服务繁忙' }, '服务繁忙'],
  ['list', 'the server is busy', { code: 500, msg: '服务繁忙' }, '服务繁忙'],
  ['load', 'there is no network', () => Promise.reject(new HttpFailure('network')), '网络异常'],
])('of a %s, after the question %s', async (kind, _, next, told) => {
  const { begin, cancel, question, answerWith, sent, feedback } = openPage(kind)
  await begin()
  // Not awaited, as the run stands at the question until that is resolved below.
  const run = cancel()
  answerWith(next)
  question.resolve()
  expect(await run).toBe(!told)
  expect(sent).toHaveBeenCalledTimes(told ? 0 : 1)
  // `lookAgain` takes its mask away in `finally`, before the facts are compared, so `sent` must
  // find none.
  if (told) expect(feedback.toast).toHaveBeenCalledWith(told)
  else expect(sent).toHaveReturnedWith(false)
})

it('compares with what was read at the question, though the page was shown anew behind it', async () => {
  const { begin, cancel, question, answerWith, sent, page, sentTo } = openPage('load')
  await begin()
  const run = cancel()
  // The page itself now loads the paid rows behind the question. Facts read only at the answer
  // would equal the reloaded ones and let the run pass.
  answerWith({ data: PAID })
  emit(page, 'onShow')
  await vi.waitFor(() => expect(sentTo('/api/test/rows')).toHaveLength(2))
  question.resolve()
  expect(await run).toBe(false)
  expect(sent).not.toHaveBeenCalled()
})

it('sends nothing once the user has gone back from a line that hangs', async () => {
  const { begin, cancel, question, answerWith, sent, unmount, services } = openPage('load')
  await begin()
  const hanging = new Deferred<object>()
  answerWith(() => hanging.promise())
  cancel()
  question.resolve()
  await vi.waitFor(() => expect(services.loading.mask).toBe(true))
  expect(services.loading.holdsBack).toBeFalsy()
  unmount()
  // The rows are unchanged, so the comparison alone wouldn't stop the run; only the user's leaving
  // does.
  hanging.resolve({ data: ROWS })
  // A full turn of the event loop gives a late `sent` the chance to show up.
  await new Promise((resolve) => setTimeout(resolve))
  expect([sent.mock.calls.length, services.loading.mask]).toEqual([0, false])
})
