import type { UserProfile } from '@/common/api/account'
import type { MeBlock } from '@/common/api/home/me'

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
