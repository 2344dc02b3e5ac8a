import type { Id, Paging } from '.'

declare module '.' {
  interface Calls {
    'POST /api/mot/tasks': { params: Paging & TaskQuery; data: MotTask[]; changes: false }
    'POST /api/mot/tasks_external': Calls['POST /api/mot/tasks']
    'GET /api/mot/task': { params: { id: Id }; data: MotTask }
    'GET /api/mot/task/statistics': { params: { day?: string }; data: TaskProgress }
    'POST /api/mot/task/update': { params: { id: Id; state: -1 | 0 } }
    'POST /api/mot/task/event/incr': { params: { eventType: 'textCopy'; taskId: Id } }
  }
}

export interface TaskSort {
  field: 'createAt' | 'expirationTime'
  sort: 'asc' | 'desc'
}

export interface TaskQuery {
  hideCompleted?: boolean
  /** Holds one entry. */
  sorts?: TaskSort[]
  /** "yyyy-MM-dd". */
  day?: string
  /** The user whom the tasks are about. */
  userId?: Id
}

export interface TaskProgress {
  completed: number
  total: number
}

interface TaskLink {
  url: string
  businessImage?: string
  businessName?: string
}

export interface TaskMaterial {
  /** The recommended text. */
  content?: string
  image?: string[] | ''
  /** Type 2 is a shop card. Only the first link is used. */
  shareLink?: { type: number | string; links: TaskLink[] }
}

export interface MotTask {
  /** The task as it is assigned to this seller. */
  id: Id
  /** The task itself, under which its events are counted. */
  taskId: Id
  title: string
  content?: string
  /** -1 completed, 0 open, 1 expired. */
  state: number | string
  createAt?: string
  /** The seconds that are left. */
  expirationTime?: number
  customerInfo?: { id?: Id; name?: string; avatar?: string } | null
  extendedInfo?: TaskMaterial | null
}
