import type { permissions as held, PermissionKind } from '../permissions'
import { choose } from './dialogs'

const KINDS: { kind: PermissionKind; text: string }[] = [
  { kind: 'album', text: '相册' },
  { kind: 'notifications', text: '通知' },
]

/** Stands in for the app's page in the phone's settings: a tap turns a permission on or off. */
export async function showSettings(permissions: Pick<typeof held, 'isAllowed' | 'set'>) {
  const allowed = await Promise.all(KINDS.map(({ kind }) => permissions.isAllowed(kind)))
  const rows = KINDS.map(({ text }, position) => ({ text, note: allowed[position] ? '已允许' : '已关闭' }))
  const position = await choose(rows, '应用权限', '点按以切换')
  const chosen = KINDS[position]
  if (chosen) permissions.set(chosen.kind, !allowed[position])
}
