import type { RequestOptions } from '@/common/ajax/types'
import type { UserProfile } from '@/common/api/account'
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

interface GoodsRequest {
  path: string
  params: Record<string, unknown>
  options?: RequestOptions
  /** The page with all of these goods. */
  moreLink: string
}

/** How the goods of a block are asked for. */
export function toGoodsRequest(query: MeGoodsQuery = {}): GoodsRequest | undefined {
  const { condition, cat_id, goods_type, goods_tag, ids = [] } = query
  const list = (name: string, value: unknown, linkName: string): GoodsRequest => ({
    path: '/api/goods/list',
    params: { [name]: value },
    moreLink: `/pages/home/good?${linkName}=${encodeURIComponent(String(value ?? ''))}`,
  })
  if (condition === 'cat_id') return list('cat_id', cat_id, 'id')
  if (condition === 'goods_type') return list('goods_type', goods_type, 'type')
  if (condition === 'goods_tag') return list('tag_id', goods_tag, 'tid')
  if (condition !== 'ids') return undefined
  return {
    path: '/api/goods/config/list',
    params: { goodsIds: ids.join(',') },
    options: { transfer: 'lower' },
    moreLink: '',
  }
}
