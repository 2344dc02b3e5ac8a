// @vitest-environment node
import { expect, test } from 'vitest'
import { dayText, now } from '../../model/clock'
import { customers, customersOf } from '../../model/customers'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

/**
 * Seller 5001's first and ninth seeds: one due today, the other two days overdue and not done.
 */
const [OPEN, EXPIRED] = [500101, 500109]

function staff() {
  // Both users share one place, so only the user id separates their tasks.
  const place = openPlace('admin')
  return { seller: { ...place, userId: 5001 }, colleague: { ...place, userId: 5004 } }
}

test("a completed task counts in its day's progress and can be hidden; an expired one stays as it is", () => {
  const { seller } = staff()
  const day = dayText(now(seller))
  const complete = (id: number) => callAs(seller, 'POST /api/mot/task/update', { id, state: -1 })
  complete(OPEN)
  // Four seeds fall on today. One is done from the start, and the one just completed makes two.
  expect(callAs(seller, 'GET /api/mot/task/statistics', { day })).toEqual({ completed: 2, total: 4 })
  const left = callAs(seller, 'POST /api/mot/tasks', { day, hideCompleted: true })
  expect(left?.map(({ title }) => title)).toEqual(['新品推广', '分享店铺'])
  expect(refusalOf(() => complete(EXPIRED))).toBe('任务已过期')
})

test('a task names the same customer, whoever else has come before it is first asked for', () => {
  const { seller } = staff()
  const [first] = customersOf(seller)
  // The newcomer goes in front before any task is built, so matching customers by array position
  // would name the wrong one here.
  if (first) customers(seller).unshift({ ...first, id: 1, userId: undefined })
  const [task] = callAs(seller, 'POST /api/mot/tasks', { userId: first?.userId }) ?? []
  expect(task?.customerInfo?.id).toBe(first?.id)
})

test("a colleague's task can be neither read nor changed, and a guest gets no list", () => {
  const { seller, colleague } = staff()
  // The owner's read must succeed first; otherwise the refusals below could just mean that the id
  // doesn't exist.
  callAs(seller, 'GET /api/mot/task', { id: OPEN })
  expect([
    refusalOf(() => callAs(colleague, 'GET /api/mot/task', { id: OPEN })),
    refusalOf(() => callAs(colleague, 'POST /api/mot/task/update', { id: OPEN, state: -1 })),
    refusalOf(() => callAs({ ...seller, userId: 0 }, 'POST /api/mot/tasks_external', {})),
  ]).toEqual(['任务不存在', '任务不存在', '企业微信登录已失效'])
})
