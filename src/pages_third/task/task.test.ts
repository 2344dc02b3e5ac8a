/*
 * Checks the task screens from the plain rules up to the mounted pages. Time left, kind of
 * material, share path and calendar arithmetic are called directly, while the list and the shop
 * card run against services whose answers the tests supply. The page tests tap by visible text and
 * then read the recorded requests or calls, so they fix order and parameters rather than markup.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { remainingText } from '@/areas/task/rules'
import type { MotTask } from '@/common/api/task'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import ShopCard from './component/shopCard.vue'
import Tasks from './index.vue'
import { materialKind, shareCardOf } from './material'
import { dayTitle, gridOf, moveToMonth, stepMonth } from './month'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const task = (given: Partial<MotTask> = {}): MotTask => ({
  id: 1,
  taskId: 8,
  title: '回访',
  state: '0',
  ...given,
})
const shareLink = { type: 2, links: [{ url: '/pages/a?b=1&c=2' }] }

// The time counts in seconds and is cut to whole minutes. Exactly one day still reads as 24 hours;
// 90,000 is 86,400 + 3,600 and so gives one day and one hour. Time below zero shows as zero, and
// state -1 gives no text at all.
test.each([
  [{ expirationTime: 86_400 }, '剩余24时00分'],
  [{ expirationTime: 90_000 }, '剩余01天01时00分'],
  [{ expirationTime: 59 }, '剩余00时00分'],
  [{ expirationTime: -70 }, '剩余00时00分'],
  [{ expirationTime: 600, state: '-1' }, ''],
])('a task with %j has "%s" left', (given, text) => expect(remainingText(task(given))).toBe(text))

// Content counts as text and a link of type 2 as shop only when nothing else comes with it; a
// mixture falls to other. An empty list or an empty string of images counts as no image.
test.each<[MotTask['extendedInfo'], string]>([
  [null, 'none'],
  [{}, 'other'],
  [{ content: '好', image: [] }, 'text'],
  [{ content: '好', image: ['a.png'] }, 'other'],
  [{ content: '好', shareLink }, 'other'],
  [{ image: '', shareLink }, 'shop'],
  [{ shareLink: { ...shareLink, type: 1 } }, 'other'],
])('the material %j is %s', (extendedInfo, kind) => expect(materialKind(task({ extendedInfo }))).toBe(kind))

test('a shared link travels encoded', () => {
  // share_time is read from the clock, so the clock must stand still. The link's own ?, = and &
  // have to be escaped, or its c=2 would pass for a parameter of the outer path.
  vi.setSystemTime(5)
  const { store } = freshServices().services
  expect(shareCardOf(store, task({ extendedInfo: { shareLink } }))?.path).toBe(
    '/pages/index?shop_id=&invite_code=&share_time=5&url=%2Fpages%2Fa%3Fb%3D1%26c%3D2&header=test',
  )
})

// Weeks run from Monday to Sunday and are filled up from the neighbouring months. March 2026
// begins on a Sunday, so 6 days before it, its own 31 and 5 after it make 42; February 2021 fills
// four weeks exactly.
test.each([
  ['2021-02-10', 28, '2021-02-01', '2021-02-28'],
  ['2026-03-05', 42, '2026-02-23', '2026-04-05'],
  ['2025-01-31', 35, '2024-12-30', '2025-02-02'],
])('the grid of %s has %i days from %s to %s', (day, ...expected) => {
  const grid = gridOf(day)
  expect([grid.length, grid[0]?.date, grid.at(-1)?.date]).toEqual(expected)
  // Comparing two booleans with !== asks that exactly one holds: a day is either grey or within
  // the month.
  expect(grid.every(({ date, isGrey }) => isGrey !== date.startsWith(day.slice(0, 7)))).toBe(true)
})

// A day that the target month lacks becomes its last one, as 31 January becomes 29 February in a
// leap year.
test('another month keeps the day as far as it has it', () => {
  expect(stepMonth('2024-01-31', 1)).toBe('2024-02-29')
  expect(stepMonth('2024-01-31', -1)).toBe('2023-12-31')
  expect(moveToMonth('2024-12-31', '2025-04')).toBe('2025-04-30')
  expect(dayTitle('2024-03-05')).toBe('3月05日的任务')
})

async function open(options: FreshOptions) {
  const fresh = freshServices(options)
  mountComponent(Tasks, fresh.services, { url: '/pages_third/task/index' })
  await pass()
  // Filters anew at each call, so it also sees requests made after opening. Matching the end of
  // the path keeps statistics out of '/tasks'.
  return { ...fresh, sentTo: (end: string) => fresh.sent.filter(({ path }) => path.endsWith(end)) }
}

test('each chip flips its own direction, and hiding keeps the order', async () => {
  const { sentTo } = await open({
    token: 'token',
    answers: {
      '/api/mot/tasks': { data: [task()] },
      '/api/mot/task/statistics': { data: { completed: 0, total: 1 } },
    },
  })
  for (const text of ['剩余时间', '发布时间', '剩余时间', '隐藏已完成']) await tapText(text)
  // The first request comes from opening the page, the other four from the taps. The second tap on
  // 剩余时间 turns its asc into desc although 发布时间 was tapped in between, so each field remembers its
  // own direction.
  expect(sentTo('/tasks').map(({ params }) => params)).toEqual(
    [
      ['createAt', 'desc', false],
      ['expirationTime', 'asc', false],
      ['createAt', 'asc', false],
      ['expirationTime', 'desc', false],
      ['expirationTime', 'desc', true],
    ].map(([field, sort, hideCompleted]) => ({ page: 1, num: 5, hideCompleted, sorts: [{ field, sort }] })),
  )
})

test('in the enterprise chat the list has its own path, and a lapsed login is dropped, not retried', async () => {
  const { sentTo, services } = await open({
    token: 'token',
    config: { isWxwork: true },
    answers: {
      '/api/mot/tasks_external': { code: -33 },
      '/api/mot/task/statistics': { data: { completed: 0, total: 0 } },
    },
  })
  expect(sentTo('/tasks_external')).toHaveLength(1)
  expect(services.token.token).toBeFalsy()
  expect(document.body.textContent).not.toContain('隐藏已完成')
})

test.each([
  ['names its inviter, whom the app asks for first', { data: { info: { invite_code: 'KX7' } } }, 'KX7'],
  ['is sent all the same if that is refused', { code: 1 }, ''],
])('a shared task %s', async (_, profile, code) => {
  const { services } = freshServices({ token: 'token', answers: { '/api/user/profile': profile } })
  const shareCard = vi.spyOn(services.wechat, 'shareCard').mockResolvedValue()
  const shared = task({ extendedInfo: { shareLink } })
  mountComponent(ShopCard, services, { props: { task: shared, shares: true } })
  await tapText('分享')
  // The & on both sides makes the empty code exact, since a bare invite_code= would match KX7 too.
  // The outer array has one entry, so the card is shared once.
  expect(shareCard.mock.calls).toMatchObject([[{ path: expect.stringContaining(`&invite_code=${code}&`) }]])
})
