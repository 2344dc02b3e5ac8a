import { serverNow } from '@/common/clock'
import type { Services } from '@/common/services'
import type { ShareEvent, ShareInfo } from '@/platform/pages'
import { withSharer } from './links'

/** A list of lives as it is shared. */
export const listCard = (store: Services['store'], address: string): ShareInfo => ({
  title: `${store.userInfo?.info.nickname ?? ''}邀请您查看精彩直播~`,
  imageUrl: store.shop?.cover,
  path: withSharer(store, address, { share_time: serverNow() }),
})

/** The id of the button that a mini program's share began with. */
export const buttonIdOf = ({ from, target }: ShareEvent) =>
  from === 'button' ? (target as { id?: string } | undefined)?.id : undefined
