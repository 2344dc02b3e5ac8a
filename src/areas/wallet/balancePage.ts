import type { RootStore } from '@/common/store/types'

/** Where users see their balance. That of a dealer lies in the wallet. */
export const balancePage = ({ companyType }: Pick<RootStore, 'companyType'>) =>
  companyType === 'dealer' ? '/pages_sub/account/index' : '/pages/member/balance'
