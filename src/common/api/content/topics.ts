/*
 * Types the requests that list, search, rank and create note topics; each answers with
 * `NoteTopic`.
 */
import type { Paging } from '..'
import type { NoteTopic } from './notes'

/**
 * Merges into the parent's `Calls`, which works only because the imports make this file a module.
 */
declare module '..' {
  interface Calls {
    'GET /api/moment/topic/list': { params: Paging & { range: 'all'; title?: string }; data: NoteTopic[] }
    'GET /api/moment/topic/list/rank': { params: Paging; data: NoteTopic[] }
    /** Code 1003: creating topics is closed. */
    'POST /api/moment/topic/create': { params: { title: string }; data: NoteTopic }
  }
}
