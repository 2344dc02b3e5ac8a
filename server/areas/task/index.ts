/*
 * Serves a seller's tasks: listing, reading, completing and counting. The handlers start from the
 * caller's own list in the store, so another seller's id ends in the same 404 as an unknown one.
 * Filters, sorting and changes work on the stored tasks; toRecord turns them into the client's
 * shape only at the end, because state and time left depend on the moment of the call.
 */
import type { MotTask, TaskSort } from '@/common/api/task'
import {
  type Area,
  type Call,
  endpoint,
  flag,
  id,
  json,
  listOf,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { dayText, now, timeText } from '../../model/clock'
import { customerByUser, customersOf, nameOf } from '../../model/customers'
import { external } from '../customer/external'
import { type Task, tasksOf } from './store'

const day = optional(text(/^\d{4}-\d\d-\d\d$/))
/**
 * Maps the sort fields a client may name to the numeric fields of a stored task. Its own keys are
 * also the list of what is allowed.
 */
const SORTED_BY = { createAt: 'createTime', expirationTime: 'deadline' } as const

function stateOf(call: Call<unknown>, { isCompleted, deadline }: Task) {
  // Completion is tested first, so a task done in time stays -1 after its deadline and never turns
  // into 1.
  if (isCompleted) return -1
  return deadline < now(call) ? 1 : 0
}

function toRecord(call: Call<unknown>, task: Task): MotTask {
  const { id, taskId, title, content } = task
  // The customer is looked up anew for each record; if the id is no longer among the caller's
  // customers, customerInfo is left undefined.
  const customer = customersOf(call).find((known) => known.id === task.customerId)
  return {
    id,
    taskId,
    title,
    content,
    state: stateOf(call, task),
    createAt: timeText(task.createTime),
    expirationTime: Math.max(0, Math.floor((task.deadline - now(call)) / 1000)),
    customerInfo: customer && { id: customer.id, name: nameOf(customer), avatar: customer.avatar },
    extendedInfo: task.material,
  }
}

const tasksOfDay = (call: Call<{ day?: string }>) =>
  tasksOf(call).filter(({ deadline }) => !call.params.day || dayText(deadline) === call.params.day)

function findTask(call: Call<unknown>, key: 'id' | 'taskId', value: number) {
  const found = tasksOf(call).find((task) => task[key] === value)
  if (!found) throw new Refusal(404, '任务不存在')
  return found
}

const listed: Area = {
  'POST /api/mot/tasks': endpoint({
    params: {
      ...paging,
      day,
      userId: optional(id()),
      hideCompleted: optional(flag()),
      sorts: optional(listOf(json<TaskSort>())),
    },
    ignored: ['last_id'],
    answer(call) {
      const { userId, hideCompleted, sorts } = call.params
      const { field, sort } = sorts?.[0] ?? { field: 'createAt', sort: 'desc' }
      // hasOwn keeps out inherited names such as "constructor", which a plain lookup would find.
      if (!Object.hasOwn(SORTED_BY, field)) throw new Refusal(400, '排序字段不正确')
      const [key, customer] = [SORTED_BY[field], customerByUser(call, userId)]
      // The filter in tasksOfDay yields a new array, so the sort below leaves the stored order
      // alone. A userId without a matching customer gives an empty list, not an unfiltered one.
      const rows = tasksOfDay(call)
        .filter((task) => !(hideCompleted && task.isCompleted))
        .filter((task) => !userId || (customer && task.customerId === customer.id))
        .sort((a, b) => (a[key] - b[key]) * (sort === 'asc' ? 1 : -1))
        .map((task) => toRecord(call, task))
      return paged(rows, call.params)
    },
  }),
}

export const endpoints: Area = {
  ...listed,
  'POST /api/mot/tasks_external': external(listed['POST /api/mot/tasks']),
  'GET /api/mot/task': endpoint({
    params: { id: id() },
    answer: (call) => toRecord(call, findTask(call, 'id', call.params.id)),
  }),
  'GET /api/mot/task/statistics': endpoint({
    params: { day },
    answer(call) {
      const tasks = tasksOfDay(call)
      return { completed: tasks.filter(({ isCompleted }) => isCompleted).length, total: tasks.length }
    },
  }),
  'POST /api/mot/task/update': endpoint({
    params: { id: id(), state: oneOf(-1, 0) },
    answer(call) {
      const task = findTask(call, 'id', call.params.id)
      // An open task past its deadline can't be completed any more. The check must precede the
      // assignment, which changes the stored task itself.
      if (stateOf(call, task) === 1) throw new Refusal(400, '任务已过期')
      task.isCompleted = call.params.state === -1
    },
  }),
  'POST /api/mot/task/event/incr': endpoint({
    params: { eventType: oneOf('textCopy'), taskId: id() },
    answer(call) {
      findTask(call, 'taskId', call.params.taskId).textCopies++
    },
  }),
}
