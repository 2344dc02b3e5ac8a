import type { Id } from '@/common/api'
import { withValues } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'

/** WeChat's live-player plugin, under the app id that WeChat publishes it with. */
const PLAYER = 'plugin-private://wx2b03c6e691cd7370/pages/live-player-plugin'

export const ON_AIR = 101

export const STATES: Record<number, string> = {
  [ON_AIR]: '直播中',
  102: '预告',
  103: '回放',
  104: '禁播',
  105: '暂停',
  106: '异常',
  107: '已过期',
}

export const ONLY_IN_MINI = '请在小程序打开'

export const miniAddress = (id: Id) => pageAddress('/pages_plugins/live/mini', { id })

/** `path` is what the player shares, under the viewer's own code. */
export function playerAddress(id: Id, viewer: { invite_code?: string; header?: string }) {
  const path = pageAddress('pages_plugins/live/mini', { id, ...withValues(viewer) })
  return pageAddress(PLAYER, { room_id: id, custom_params: JSON.stringify({ path, pid: 1 }) })
}
