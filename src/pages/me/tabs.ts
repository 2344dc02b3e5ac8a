import type { UserProfile } from '@/common/api/account'
import { rememberForUser } from '@/common/store/memory'

export const SELLER = 0
export const PERSONAL = 1

const SELLER_NAMES: Partial<Record<string, string>> = {
  buyer: '买家管理',
  clerk: '导购管理',
  veeker: '微客管理',
}

export const getTabNames = (identity: UserProfile['identity']) => [
  SELLER_NAMES[identity ?? ''] ?? '卖家管理',
  '个人中心',
]

/** The tab that was chosen last, by whether the centre stands as a page. It outlives the page. */
export const lastTabs = rememberForUser(() => new Map<boolean, number>())

/** The tab to open on. Only sellers have theirs. */
export const chooseTab = (last: number | undefined, isSeller: boolean) =>
  isSeller ? (last ?? SELLER) : PERSONAL
