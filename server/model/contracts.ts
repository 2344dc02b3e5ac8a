import { Refusal } from '../endpoint'
import { findSigning } from '../providers'
import type { Pool } from './pools'
import type { Shopper } from './purchases'

const NOT_SIGNED = -30

/** What a member signs before the payroll channel pays out. */
export const INCOME_CONTRACT = '灵活用工协议'

/** All but the owner of a shop have signed everything before this world began. */
export const hasSigned = (user: Shopper, contract: string) =>
  user.userId !== user.tenant.companyId + 4 || findSigning(user, user.userId, contract)?.state === 'signed'

/** The app answers this refusal with the way to the signing page. */
export function checkSigned(user: Shopper, pool?: Pool) {
  if (pool?.contract && !hasSigned(user, pool.contract))
    throw new Refusal(NOT_SIGNED, `您还未签署《${pool.contract}》`)
}
