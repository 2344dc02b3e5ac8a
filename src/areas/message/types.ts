/*
 * Holds the built-in titles and pictures of the message types and lays the company's settings over
 * them. Type ids are strings as keys of the table, so the numeric `msgTypeId` of a group is turned
 * into text before the lookup.
 */
import type { MessageGroup, MessageSettings, StationMessage } from '@/common/api/message'

const INTERACTIVE = '7'

/** By `msgTypeId`. */
const TYPES = new Map<string, { title?: string; picture: string }>([
  ['1', { title: '系统公告', picture: 'notice' }],
  ['2', { title: '交易物流', picture: 'trade' }],
  ['3', { title: '账户信息', picture: 'account' }],
  ['4', { title: '团队信息', picture: 'team' }],
  ['5', { title: '服务信息', picture: 'service' }],
  ['6', { picture: 'talk' }],
  [INTERACTIVE, { title: '互动信息', picture: 'talk' }],
])

/**
 * Type 6 has no title and an unknown id no entry: both give a single space.
 */
export const messageTitle = (typeId: string) => TYPES.get(typeId)?.title ?? ' '

function iconOf(typeId: number): string {
  const picture = TYPES.get(`${typeId}`)?.picture
  return picture ? `/static/image/message/${picture}.svg` : ''
}

/** Those that the company doesn't hide, with its own icons and names. */
export function shownGroups(groups: MessageGroup[] | null | undefined, settings?: MessageSettings) {
  // An empty icon or name in the settings counts as none, as `||` then takes the fallback.
  const { icons, names, hide } = settings ?? {}
  return (groups ?? [])
    .filter(({ msgTypeId }) => !hide?.[msgTypeId])
    .map((group) => ({
      ...group,
      _icon: icons?.[group.msgTypeId] || iconOf(group.msgTypeId),
      _name: names?.[group.msgTypeId] || group.name,
    }))
}

export const messageText = ({ content }: StationMessage, typeId: string) =>
  typeId === INTERACTIVE ? content?.replace(/<[^>]+>/g, '') : content
