import type { ScriptForm, ScriptGroup, ScriptItem } from '@/common/api/script'
import { isGiven, isSameId } from '@/common/method/record'

export const PERSONAL = 1

export type Move = 'up' | 'down' | 'top' | 'cacle_top'

const isPinned = (script: ScriptItem) => Number(script.to_top_timestamp) !== -1

/** The script to change places with. A move never crosses the line between pinned and other scripts. */
export function neighbourOf(list: ScriptItem[], script: ScriptItem, direction: 'up' | 'down') {
  const neighbour = list[list.indexOf(script) + (direction === 'up' ? -1 : 1)]
  return neighbour && isPinned(neighbour) === isPinned(script) ? neighbour : undefined
}

/** Beside a script that a search has found, the group may have others that aren't shown. */
export function menuOf(list: ScriptItem[], script: ScriptItem, isFound = false) {
  const isBarred = (direction: 'up' | 'down') => isFound || !neighbourOf(list, script, direction)
  return [
    { title: '编辑', does: 'edit' },
    { title: '删除', does: 'del', warn: true },
    { title: '上移', does: 'up', disabled: isBarred('up') },
    { title: '下移', does: 'down', disabled: isBarred('down') },
    { title: isPinned(script) ? '取消置顶' : '置顶', does: isPinned(script) ? 'cacle_top' : 'top' },
  ] as const
}

export const filledFields = (form: ScriptForm): ScriptForm =>
  Object.fromEntries(Object.entries(form).filter(([, value]) => isGiven(value)))

export const holdsScript = ({ tag_id, list }: ScriptGroup, { title, text_body, ...sent }: ScriptForm) =>
  isSameId(tag_id, sent.tag_id) &&
  !!list?.some((script) => script.title === title && script.text_body === text_body)
