/*
 * Puts a task's state and remaining time into words and builds the address of its detail page.
 * States are compared as strings, so -1 and "-1" count alike.
 */
import type { MotTask } from '@/common/api/task'
import { getTimeByNum } from '@/common/method/time'
import { pageAddress } from '@/common/method/url'

const STATE_TEXTS: Record<string, string> = { '-1': '已完成', 0: '未完成', 1: '已过期' }

export const stateText = ({ state }: MotTask) => STATE_TEXTS[state] ?? ''
export const isCompleted = ({ state }: MotTask) => String(state) === '-1'
export const isOpen = ({ state }: MotTask) => String(state) === '0'
export const isExpired = ({ state }: MotTask) => String(state) === '1'

/** "剩余01天01时00分"; empty unless the task is open. */
export function remainingText(task: MotTask) {
  if (!isOpen(task)) return ''
  // A missing, unreadable or negative time counts as 0, so an open task still gets a text, without
  // the day part.
  const { d, h, m } = getTimeByNum(Math.max(0, Number(task.expirationTime) || 0))
  return `剩余${Number(d) ? `${d}天` : ''}${h}时${m}分`
}

export const taskAddress = ({ id }: MotTask) => pageAddress('/pages_third/task/detail', { id })
