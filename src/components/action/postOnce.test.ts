/*
 * Runs `usePostOnce` against a small server whose `rows` the tests can change behind its back.
 * `visit` mounts a form and returns a function that posts a text with a chosen fate, and tells the
 * outcome as a word. Visits from one `setUp` share the rows and the services, so a second one
 * shows what outlasts the page. Time is faked throughout, and requests and waits move on only as
 * `pass` advances it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { serverPath } from '@/common/ajax'
import { useApp } from '@/common/services'
import { HttpFailure } from '@/platform/http'
import { pass } from '../../../tests/support/hands'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { type Shelf, usePostOnce } from './postOnce'

const [LIST, SAVE] = ['/api/test/list', '/api/test/save'] as const

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * `done` and `lost` both store the row, but `lost` times out afterwards. `dropped` times out
 * without storing, which looks the same to the sender. `refused` stores nothing and says so.
 */
type Fate = 'done' | 'lost' | 'dropped' | 'refused'

/** A list that shows its newest rows, two of `total`. */
function setUp(rows: string[], more: Partial<Shelf<string, string>> = {}) {
  const server = { fate: 'done' as Fate, list: {} as { code?: number; msg?: string }, isHanging: false }
  const { services, feedback, kept, sentTo } = freshServices({
    token: 't',
    answers: {
      // Only two rows are shown while `total` counts them all, so older ones slip off the page as
      // in a long list. What is in `server.list` overrides the good answer.
      [LIST]: () =>
        server.isHanging
          ? new Promise(() => {})
          : { data: rows.slice(0, 2), page: { total: rows.length }, ...server.list },
      [SAVE]({ params }) {
        if (server.fate === 'refused') return { code: 1, msg: '请稍后' }
        if (server.fate !== 'dropped') rows.unshift(String(params.text))
        return server.fate === 'done' ? {} : new HttpFailure('timeout')
      },
    },
  })
  const open = vi.fn()
  const visit = () =>
    mountSetup(services, () => {
      const { $ajax } = useApp()
      const ask = () =>
        $ajax(serverPath(LIST), {}, { noAlert: true }).promise() as Promise<{ data: string[] }>
      const postOnce = usePostOnce({
        list: () => ({ promise: ask }),
        isIt: (row: string, text: string) => row === text,
        open,
        ...more,
      })
      return async (text: string, fate: Fate = 'done') => {
        server.fate = fate
        const outcome = postOnce(text, (sent) => $ajax(serverPath(SAVE), { text: sent }, { type: 'post' }))
        // A rejection without a failure becomes `stands`: that is how `find` ends when the earlier
        // post got through with other content.
        const told = outcome.then(
          () => 'success',
          (failure) => failure?.msg ?? 'stands',
        )
        await pass(100)
        return told
      }
    }).made
  return { rows, server, services, open, feedback, kept, sentTo, visit }
}

it.each([
  ['none was there', []],
  ['the same was said before', ['好的']],
  ['it has been said over and over', ['好的', '好的', '好的']],
])('takes only what it has sent for its own: %s', async (_, before) => {
  const { rows, visit } = setUp([...before])
  const post = visit()
  expect([await post('好的', 'dropped'), rows.length]).toEqual(['网络超时', before.length])
  // With three equal rows before, the page shows two matches both before and after. The total
  // rises from 3 to 4, so only one of the old matches can still be on the page, and two against
  // one proves the new row.
  expect([await post('好的', 'lost'), rows.length]).toEqual(['success', before.length + 1])
  // Said once more on purpose.
  expect([await post('好的'), rows.length]).toEqual(['success', before.length + 2])
})

it('posts what was changed only once the user knows that the first one stands', async () => {
  const { rows, open, feedback, visit } = setUp([])
  const post = visit()
  feedback.modal.mockResolvedValue(true)
  expect(await post('¥5', 'dropped')).toBe('网络超时')
  // It arrives after all.
  rows.unshift('¥5')
  // The list was empty before and now shows `¥5`, so that one got through. `¥8` isn't sent, and
  // the rows stay as they are.
  expect([await post('¥8'), rows]).toEqual(['stands', ['¥5']])
  expect(feedback.modal.mock.lastCall?.[0].content).toBe('上一次提交已成功，之后的修改没有保存')
  expect(open).toHaveBeenCalledWith('¥5')
  // Finding `¥5` has cleared the memory, so the same tap now posts.
  expect([await post('¥8'), rows]).toEqual(['success', ['¥8', '¥5']])
})

it('forgets what was refused', async () => {
  const { rows, visit } = setUp([])
  const post = visit()
  expect(await post('领取', 'refused')).toBe('请稍后')
  // An equal row from elsewhere. As the refusal has cleared the memory, it isn't taken for the
  // user's own, and a second row is added.
  rows.unshift('领取')
  expect([await post('领取'), rows.length]).toEqual(['success', 2])
})

it.each([
  ['refuses', { code: 403, msg: '没有权限' }],
  ['is out of order', { code: undefined }],
])('is not held up by a list that %s', async (_, list) => {
  const { rows, server, visit } = setUp([])
  // When the list refuses, `look` gives nothing, and the post goes out without a record of how
  // things stood before.
  server.list = list
  expect([await visit()('好的'), rows.length]).toEqual(['success', 1])
})

it('waits for a list that hangs only after an answer was lost', async () => {
  const { rows, server, visit } = setUp([])
  const post = visit()
  server.isHanging = true
  const first = post('好的')
  // Longer than the 5000 ms that `post` waits for a slow list while nothing is in doubt.
  await pass(6000)
  expect([await first, rows]).toEqual(['success', ['好的']])
  // The list has to answer here: without `before`, the dropped post couldn't be looked for later.
  server.isHanging = false
  expect(await post('又来', 'dropped')).toBe('网络超时')
  server.isHanging = true
  // Not awaited, as it never settles: with a post in doubt, `find` waits for the list without a
  // limit. Its fate is `done`, so sending it would add a row.
  post('又来')
  await pass(6000)
  expect(rows).toEqual(['好的'])
})

it('remembers what was sent while the login has lapsed', async () => {
  const { rows, server, services, visit } = setUp([])
  const post = visit()
  expect(await post('发货', 'dropped')).toBe('网络超时')
  rows.unshift('发货')
  server.list = { code: -23 }
  // `find` passes the missing login on as a failure instead of finding nothing, and so the memory
  // survives until the next login.
  expect(await post('发货')).not.toBe('success')
  server.list = {}
  services.token.set('t')
  expect([await post('发货'), rows]).toEqual(['success', ['发货']])
})

it.each([
  ['a draft that outlasts the page', 'sent', 0, 1],
  ['one that is found a week later', 'sent', 7 * 24 * 60 * 60 * 1000, 2],
  ['a form that begins afresh', undefined, 0, 2],
])('remembers on the next visit what was sent only for %s', async (_, keptAs, later, count) => {
  const { rows, visit } = setUp([], { keptAs })
  await visit()('怎么选？', 'dropped')
  rows.unshift('怎么选？')
  // After seven days the stored record is older than `DAY`, and `recall` ignores it: the text is
  // posted again, which makes two rows.
  await pass(later)
  expect([await visit()('怎么选？'), rows.length]).toEqual(['success', count])
})

it('knows after a reload what was sent of an identity, but keeps no word of it in the clear', async () => {
  const identity = '110101199003070011'
  const { rows, kept, visit } = setUp([], { isKept: true })
  await visit()(identity, 'dropped')
  // The remembered content is the whole text as JSON, so it would appear here if it were stored
  // plainly.
  expect(JSON.stringify([...kept])).not.toContain(identity)
  rows.unshift(identity)
  expect([await visit()(identity), rows.length]).toEqual(['success', 1])
})
