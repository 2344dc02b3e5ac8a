/*
 * Mounts the paged list against a fake server and checks which pages it asks for, which rows it
 * holds and what text it shows. Data runs from the server's answer through the update handler into
 * held.list, where ids reads it. Requests are noted as page/size, so '1/16' is the first page of
 * sixteen rows. Rows come eight to a page unless a test sets another size. Timers are fake, so a
 * test has to run them before it can see the outcome of a request.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { serverPath } from '@/common/ajax'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices, type SentRequest } from '../../../tests/support/services'
import type { createPager, ListSource } from './pager'
import VPage from './vPage.vue'

interface Row {
  id: number
  more?: { key: string }
  ticked?: boolean
}
type Pager = ReturnType<typeof createPager<Row>>
type Server = (request: SentRequest) => object | Promise<object>

const PATH = '/api/test/rows'
const rows = (from: number, to: number): Row[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }))

const serving =
  (list: Row[]): Server =>
  ({ params }) => {
    // Pages count from 1: of 20 rows, page 3 at 8 a page gives rows 17 to 20, and the total stays
    // 20. A page past the end gives an empty list.
    const [page, num] = [Number(params.page), Number(params.num)]
    return { data: list.slice((page - 1) * num, page * num), page: { total: list.length } }
  }
/** A server with a list of `total` rows. */
const paged = (total: number) => serving(rows(1, total))

function openPager(server: Server) {
  // Looked up at each request, so answerWith can change the server under a pager that is already
  // mounted.
  let answer = server
  const { services, sent } = freshServices({ token: 't', answers: { [PATH]: (request) => answer(request) } })
  const held = shallowReactive({ list: [] as Row[] })
  // Plays the parent's part in v-model: the getter reads held, so a list that the pager emits, or
  // that a test sets, comes back as its prop.
  const props = {
    get list() {
      return held.list
    },
    'onUpdate:list': (list: Row[]) => {
      held.list = list
    },
  }
  const mounted = mountComponent<Pager>(VPage, services, { props })
  const pager = mounted.exposed
  return {
    ...mounted,
    pager,
    held,
    services,
    ids: () => held.list.map(({ id }) => id),
    asked: () => sent.map(({ params }) => `${params.page}/${params.num}`),
    sent,
    text: () => mounted.element.textContent ?? '',
    tap: (label: string) =>
      [...mounted.element.querySelectorAll('button')]
        .find((found) => found.textContent?.includes(label))
        ?.click(),
    answerWith(next: Server) {
      answer = next
    },
    async load(source: Omit<ListSource<Row>, 'url'> = {}) {
      // The source is spread last, so { n: undefined } overwrites the 1 and turns a fresh first
      // page into a reload in place.
      pager.init({ url: serverPath(PATH), n: 1, noAlert: true, ...source })
      await vi.runAllTimersAsync()
    },
    async next() {
      pager.next()
      await vi.runAllTimersAsync()
    },
  }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('passes no row over after one was dropped', async () => {
  const { load, next, pager, answerWith, ids, asked } = openPager(paged(20))
  await load()
  pager.drop(({ id }) => id === 1)
  expect(ids()).toHaveLength(7)
  // Page 2 of the shorter list would begin at row 10 while the pager holds 2 to 8, so row 9 would
  // be missed. Hence 1/16 asks from the top for rows 2 to 17, and 3/8 brings 18 to 20.
  answerWith(serving(rows(2, 20)))
  await next()
  await next()
  expect(asked()).toEqual(['1/8', '1/16', '3/8'])
  expect(ids()).toEqual(rows(2, 20).map(({ id }) => id))
})

// With row 0 added, page 2 begins at row 8, which is already shown; with row 1 gone, it begins at
// row 10 and would pass over row 9.
it.each<[string, Row[]]>([
  ['has come in', rows(0, 20)],
  ['has gone', rows(2, 20)],
  ['has moved to the top', [{ id: 20 }, ...rows(1, 19)]],
])('shows each row once when one %s meanwhile', async (_, now) => {
  const { load, next, answerWith, held, ids, asked } = openPager(paged(20))
  const serve = serving(now)
  await load()
  // A page may mark the rows that it shows.
  Object.assign(held.list?.at(-1) ?? {}, { isTicked: true })
  // Page 2 comes from the changed list, but the 1/16 that follows it fails. The next try asks for
  // 1/24, which covers the whole list, so the last call sends nothing.
  answerWith((request) => (request.params.page === '2' ? serve(request) : new HttpFailure('network')))
  await next()
  answerWith(serve)
  await next()
  await next()
  expect(ids()).toEqual(now.map(({ id }) => id))
  expect(asked()).toEqual(['1/8', '2/8', '1/16', '1/24'])
})

it('knows a row that comes again with another time to pay, where the list names its rows', async () => {
  const { load, next, answerWith, ids } = openPager(paged(20))
  await load({ own: { key: ({ id }) => id } })
  // The total is still 20 and the rows carry a new more.key, so it takes the id to tell that row
  // 8, first on the new page 2, is one already held.
  const now = [{ id: 21 }, ...rows(1, 19)].map((row) => ({ ...row, more: { key: 'later' } }))
  answerWith(serving(now))
  await next()
  expect(ids()).toEqual([21, ...rows(1, 15).map(({ id }) => id)])
})

it('takes a list that changes all the time as it comes', async () => {
  let total = 40
  // The three requests see totals of 40, 41 and 42. The change at page 2 leads to one request for
  // 1/16, whose answer is taken although its total differs again; otherwise the asking would never
  // stop.
  const { load, next, asked, ids } = openPager((request) => paged(total++)(request))
  await load()
  await next()
  expect(asked()).toEqual(['1/8', '2/8', '1/16'])
  expect(ids()).toHaveLength(16)
})

it('appends page after page until the total is reached, then reloads them all at once', async () => {
  const { load, next, ids, asked, text, page } = openPager(paged(17))
  page.state.refreshing = true
  await load()
  expect(page.state.refreshing).toBe(false)
  expect(text()).toContain('加载下一页')
  await next()
  await next()
  await next()
  expect(ids()).toEqual(rows(1, 17).map(({ id }) => id))
  expect(text()).toContain('END')
  // Three pages of 8 have been asked for, so a reload in place asks for 24 rows at once.
  await load({ n: undefined })
  expect(asked()).toEqual(['1/8', '2/8', '3/8', '1/24'])
  expect(ids()).toHaveLength(17)
})

it('asks for no further page when the total fills the last one', async () => {
  const { load, next, asked, text } = openPager(paged(16))
  await load()
  await next()
  expect(text()).toContain('END')
  await next()
  expect(asked()).toEqual(['1/8', '2/8'])
})

it('without a total goes on while batches are full', async () => {
  const { load, next, pager, asked } = openPager(({ params }) => ({
    data: params.page === '1' ? rows(1, 5) : [],
  }))
  // The num among the parameters sets the batch size, so 5 rows count as a full batch and the
  // empty one after it ends the list.
  await load({ parm: { num: 5 } })
  expect(pager.hasmore).toBe(true)
  await next()
  expect(pager.hasmore).toBe(false)
  expect(asked()).toEqual(['1/5', '2/5'])
})

it.each([
  ['more.key', 'k8'],
  ['gone.key', undefined],
])('sends the last row\'s "%s" for later pages', async (last_id, expected) => {
  const { load, next, sent } = openPager(() => ({
    data: rows(1, 8).map((row) => ({ ...row, more: { key: `k${row.id}` } })),
  }))
  // The path is followed into the last row held, here row 8. A path that leads nowhere sends
  // undefined instead of throwing, as the first page does.
  await load({ last_id })
  await next()
  expect(sent.map(({ params }) => params.last_id)).toEqual([undefined, expected])
})

it('hands on what the user has entered when it reloads in place, and begins page 1 afresh', async () => {
  const { load, held, pager } = openPager(paged(20))
  const source = {
    own: {
      key: (row: Row) => row.id,
      // Gets the new row and the one with the same key that it replaces; what isn't copied here is
      // lost in the reload.
      keep(row: Row, before: Row) {
        row.ticked = before.ticked
      },
    },
  }
  await load(source)
  const ticked = () => held.list.filter((row) => row.ticked).map(({ id }) => id)
  Object.assign(held.list[2] ?? {}, { ticked: true })
  await load({ ...source, n: undefined })
  expect(ticked()).toEqual([3])
  // Not awaited, so the reload in place comes while page 1 is pending. It must not turn the fresh
  // start back into one that keeps ticks.
  pager.init({ url: serverPath(PATH), n: 1, ...source })
  // The page is shown again before the answer has come.
  await load({ ...source, n: undefined })
  expect(ticked()).toEqual([])
})

it('offers a retry when the answer is no list', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { load, text, answerWith, tap, ids } = openPager(() => ({ data: { rows: [] } }))
  await load()
  expect(text()).toContain('页面出错了')
  answerWith(paged(2))
  tap('重新加载')
  await vi.runAllTimersAsync()
  expect(ids()).toEqual([1, 2])
  error.mockRestore()
})

it('drops the answer of an older filter, however late it comes', async () => {
  const late: (() => void)[] = []
  const { load, pager, ids } = openPager(
    ({ params }) =>
      new Promise((resolve) => {
        const answer = () => resolve({ data: [{ id: Number(params.filter) }], page: { total: 1 } })
        if (params.filter === '1') late.push(answer)
        else answer()
      }),
  )
  const counted = vi.fn()
  pager.init({ url: serverPath(PATH), n: 1, parm: { filter: 1 } }).done(counted)
  // Lets the first request go out, so that its answer is held in late before the second filter
  // takes over.
  await vi.advanceTimersByTimeAsync(0)
  await load({ parm: { filter: 2 } })
  for (const answer of late) answer()
  await vi.runAllTimersAsync()
  expect(ids()).toEqual([2])
  expect(counted).not.toHaveBeenCalled()
})

it.each<[string, Omit<ListSource<Row>, 'url'>, number]>([
  ['another search', { n: 1, parm: { word: 'b' } }, 0],
  ['another pool', { n: 1, header: { 'x-policy': '2' } }, 0],
  ['a pull-down', { n: 1 }, 8],
  ['a reload in place', { parm: { word: 'b' } }, 8],
  ['rows that follow', { n: 1, concat: true, parm: { word: 'b' } }, 8],
])('while the answer is on its way, %s shows %3$d rows', async (_, source, count) => {
  const { load, pager, ids } = openPager(paged(20))
  const first = { parm: { word: 'a' } }
  await load(first)
  // A case without its own parm keeps the word 'a' and so counts as the same search. No timer runs
  // before the check, so the count is what stands while the answer is pending.
  pager.init({ url: serverPath(PATH), ...first, ...source })
  expect(ids()).toHaveLength(count)
})

it('waits when its page has emptied the list and asks in place', async () => {
  const { load, pager, held, text } = openPager(paged(2))
  await load()
  held.list = []
  pager.init({ url: serverPath(PATH) })
  await nextTick()
  expect(text()).toContain('正在加载中')
  await vi.runAllTimersAsync()
  expect(text()).toContain('END')
})

it('loads no page twice when the end is reached again before it has come', async () => {
  const { load, next, pager, asked, ids } = openPager(paged(40))
  await load()
  pager.next()
  pager.next()
  await next()
  expect(asked()).toEqual(['1/8', '2/8'])
  expect(ids()).toHaveLength(16)
})

it('keeps the list when a page fails, and repeats that page', async () => {
  const { load, next, ids, text, tap, asked, answerWith } = openPager(paged(40))
  await load()
  answerWith(() => new HttpFailure('network'))
  await next()
  expect(ids()).toHaveLength(8)
  expect(text()).toContain('点击重新加载')
  expect(text()).toContain('网络异常')
  answerWith(paged(40))
  tap('点击重新加载')
  await vi.runAllTimersAsync()
  expect(asked()).toEqual(['1/8', '2/8', '2/8'])
  expect(ids()).toEqual(rows(1, 16).map(({ id }) => id))
})

it('waits, and tells of no end, while a reload that failed is tried again', async () => {
  const { load, text, tap, answerWith } = openPager(paged(40))
  await load()
  answerWith(() => new HttpFailure('network'))
  await load({ n: undefined })
  tap('点击重新加载')
  await nextTick()
  // The whole text is compared, so neither END nor the retry may stand beside the waiting line.
  expect(text()).toBe('·· 正在加载中 ··')
})

it('after a refresh that failed goes on where the list ends', async () => {
  const { load, next, pager, ids, answerWith } = openPager(paged(40))
  await load()
  await next()
  answerWith(() => ({ code: 1, msg: '系统繁忙' }))
  // The failed refresh of page 1 must not move the place back: with 16 rows held, the next page is
  // the third, rows 17 to 24.
  pager.getData(1)
  await vi.runAllTimersAsync()
  answerWith(paged(40))
  await next()
  expect(ids()).toEqual(rows(1, 24).map(({ id }) => id))
})

it('tries the whole way again when it failed before the list was asked for', async () => {
  const { pager, ids, text, tap } = openPager(paged(2))
  // The pager has no source yet, so the retry is the function handed to fail. Without a message
  // the text falls back to 网络错误.
  pager.fail(() => pager.init({ url: serverPath(PATH), n: 1 }))
  await vi.runAllTimersAsync()
  expect(text()).toContain('网络错误')
  tap('重新加载')
  await vi.runAllTimersAsync()
  expect(ids()).toEqual([1, 2])
})

it('shows the empty state without asking', async () => {
  const { load, pager, ids, text, sent, page } = openPager(paged(9))
  await load()
  page.state.refreshing = true
  pager.empty()
  expect(page.state.refreshing).toBe(false)
  await vi.runAllTimersAsync()
  expect(ids()).toEqual([])
  expect(text()).toContain('暂无数据')
  expect(sent).toHaveLength(1)
})

it.each([false, true])(
  'offers a lapsed login, and goes on with a new one (canNoToken: %s)',
  async (canNoToken) => {
    const { page, services, load, text, ids, sent, answerWith } = openPager(() => ({
      code: -23,
      msg: '登录已失效',
    }))
    async function comeBack(meanwhile = () => {}) {
      page.state.shown = false
      await vi.runAllTimersAsync()
      meanwhile()
      page.state.shown = true
      await vi.runAllTimersAsync()
    }
    await load({ canNoToken })
    expect(text()).toContain('请先登录')
    answerWith(paged(2))
    await comeBack()
    // Coming back with the same token sends nothing; only the changed token below leads to a
    // second request.
    expect(sent).toHaveLength(1)
    await comeBack(() => services.token.set('new'))
    expect(ids()).toEqual([1, 2])
  },
)

it.each<[string, (pager: Pager) => unknown, number]>([
  ['once more', () => {}, 2],
  ['no more if its page does', (pager) => pager.init({ url: serverPath(PATH) }), 2],
  ['no more if its page has emptied it', (pager) => pager.empty(), 1],
])('a list that a visitor has seen is asked for %s after a login', async (_, act, times) => {
  const { page, services, load, pager, sent } = openPager(paged(2))
  services.token.set('')
  await load({ canNoToken: true })
  page.state.shown = false
  await vi.runAllTimersAsync()
  services.token.set('new')
  page.state.shown = true
  // Runs before the timers do, so the page acts ahead of the list's own reload. An init by the
  // page then takes its place, which keeps the total at 2, and an emptied list stays at 1.
  act(pager)
  await vi.runAllTimersAsync()
  expect(sent).toHaveLength(times)
})

it('brings all rows at once, however many, and reloads them in parts that the server gives', async () => {
  const { load, pager, ids, asked } = openPager(paged(1200))
  await load()
  pager.loadAll()
  await vi.runAllTimersAsync()
  expect([ids().length, new Set(ids()).size, pager.hasmore]).toEqual([1200, 1200, false])
  pager.getData()
  await vi.runAllTimersAsync()
  // The parts of loadAll hold 999 and 201 rows. The reload asks for 992 at a time, the largest
  // multiple of 8 within 999, and gets 992 and 208.
  expect(asked()).toEqual(['1/8', '1/999', '2/999', '1/992', '2/992'])
  expect([ids().length, new Set(ids()).size, pager.hasmore]).toEqual([1200, 1200, false])
})

it('stays as it is when the rest of its rows fails to come', async () => {
  const { load, pager, ids, answerWith, next } = openPager(paged(20))
  await load()
  answerWith(() => new HttpFailure('timeout'))
  pager.loadAll()
  await vi.runAllTimersAsync()
  // The failure has to clear loading and leave hasmore set, or the next call could not go on with
  // page 2.
  expect([ids().length, pager.hasmore, pager.loading]).toEqual([8, true, false])
  answerWith(paged(20))
  await next()
  expect(ids()).toHaveLength(16)
})
