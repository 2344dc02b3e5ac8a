import type { Id } from '@/common/api'
import type { UserProfile } from '@/common/api/account'
import type { GoodsFilter } from '@/common/api/goods'
import type { MeBlock, MeGoodsQuery } from '@/common/api/me'

/** Whoever may invite others and has no upgrade before them. */
export const isVipUser = (profile: UserProfile | null) => !!profile?.info?.can_invite && !profile.progress

export function filterBlocks(blocks: MeBlock[], user: { level: number; isVip: boolean }): MeBlock[] {
  return blocks.filter(({ level, vipRole }) => {
    if (level?.length) return level.includes(user.level)
    if (vipRole === 1) return user.isVip
    return vipRole !== 2 || !user.isVip
  })
}

/** Whether a list of identities lets the user in. Without a list, or without an identity, it does. */
export const isIdentity = (list: string[] | undefined, identity: string | undefined) =>
  !list || !identity || list.includes(identity)

/** Either a filter of the goods list, or the goods' ids. `moreLink`: the page with all of these goods. */
type GoodsRequest = { moreLink: string } & ({ filter: GoodsFilter } | { goodsIds: string })

/** How the goods of a block are asked for. */
export function toGoodsRequest(query: MeGoodsQuery = {}): GoodsRequest | undefined {
  const { condition, cat_id, goods_type, goods_tag, ids = [] } = query
  const list = (name: keyof GoodsFilter, value: Id | undefined, linkName: string): GoodsRequest => ({
    filter: { [name]: value },
    moreLink: `/pages/home/good?${linkName}=${encodeURIComponent(String(value ?? ''))}`,
  })
  if (condition === 'cat_id') return list('cat_id', cat_id, 'id')
  if (condition === 'goods_type') return list('goods_type', goods_type, 'type')
  if (condition === 'goods_tag') return list('tag_id', goods_tag, 'tid')
  if (condition !== 'ids') return undefined
  return { goodsIds: ids.join(','), moreLink: '' }
}
