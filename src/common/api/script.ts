/*
 * Types the calls for a library of scripts, grouped by tag: a company list that can be searched,
 * and a user's list whose tags and scripts can also be edited, pinned and swapped. The user's list
 * and the unpinning call borrow their types from their counterparts by indexed access, so a change
 * to one changes both.
 */
import type { Id } from '.'

declare module '.' {
  interface Calls {
    'GET /api/content/library/company/list': { params: { match?: string }; data: ScriptGroup[] }
    'GET /api/content/library/user/list': Calls['GET /api/content/library/company/list']

    'GET /api/content/library/user/tag/list': { data: ScriptTag[] }
    'POST /api/content/library/user/tag/save': { params: { tag_name: string } }
    'POST /api/content/library/user/tag/update': { params: ScriptTag }
    'POST /api/content/library/user/tag/delete': { params: { tag_id: Id } }

    'GET /api/content/library/user/content/detail': { params: { content_id: Id }; data: ScriptForm }
    'POST /api/content/library/user/content/create': { params: ScriptForm }
    'POST /api/content/library/user/content/update': { params: ScriptForm }
    'POST /api/content/library/user/content/delete': { params: { content_id: Id } }
    'POST /api/content/library/user/content/up': { params: { content_id: Id; tag_id: Id } }
    'POST /api/content/library/user/content/cancel_up': Calls['POST /api/content/library/user/content/up']
    'POST /api/content/library/user/content/swap': { params: { content_id: Id; target_content_id: Id } }
  }
}

/**
 * This is the whole body of a tag's update, so a rename sends the id and the name together. Groups
 * extend it, and `ScriptForm` takes both fields as optional.
 */
export interface ScriptTag {
  tag_id: Id
  tag_name: string
}

/** The `active_` fields are markup: the same texts with the hits of a search marked. */
export interface ScriptGroup extends ScriptTag {
  active_tag_name?: string
  /** Pinned scripts come first. */
  list?: ScriptItem[] | null
}

/**
 * `ScriptForm` picks its id and texts from here, so renaming one of those fields also changes what
 * the create and update calls send.
 */
export interface ScriptItem {
  content_id: Id
  title: string
  text_body: string
  /** -1: not pinned. */
  to_top_timestamp: number | string
  active_title?: string
  active_text_body?: string
}

/** What is missing is reported by the server. */
export type ScriptForm = Partial<ScriptTag & Pick<ScriptItem, 'content_id' | 'title' | 'text_body'>>
