import { Refusal } from '../endpoint'
import { contractSigned, signingPage } from '../providers'
import { memory, type Place } from '../world'
import { ago, DAY, now } from './clock'
import { nextId } from './ids'
import type { Pool } from './pools'
import type { Shopper } from './purchases'
import { worldOpened } from './signal'

const NOT_SIGNED = -30

/** What a member signs before a payroll platform pays out. */
export const INCOME_CONTRACT = '灵活用工协议'

/** An e-contract between the company and a user, who has each name once. */
export interface Contract {
  id: number
  userId: number
  name: string
  kind: 'sales' | 'promotion'
  time: number
  signedAt?: number
  /** It wasn't signed in time, and can't be any more. */
  isOverdue?: boolean
}

const contracts = memory((): Contract[] => [])

export const contractsOf = (user: Shopper) => contracts(user).filter(({ userId }) => userId === user.userId)

export const findContract = (user: Shopper, name: string) =>
  contractsOf(user).find((one) => one.name === name)

export const hasSigned = (user: Shopper, name: string) => !!findContract(user, name)?.signedAt

/** Lays a contract before the user, unless it lies there already. */
export function offerContract(user: Shopper, name: string, kind: Contract['kind']): Contract {
  const known = findContract(user, name)
  if (known) return known
  const contract = { id: nextId(user), userId: user.userId, name, kind, time: now(user) }
  contracts(user).push(contract)
  return contract
}

export function signContract(place: Place, contract: Contract) {
  if (!contract.isOverdue) contract.signedAt ??= now(place)
}

/** The platform's page on which it is signed. */
export const contractPage = (place: Place, { userId, name }: Contract) => signingPage(place, userId, name)

/** The app answers this refusal with the way to the signing page. */
export const unsignedRefusal = (user: Shopper, pool?: Pool) =>
  pool?.contract && !hasSigned(user, pool.contract)
    ? new Refusal(NOT_SIGNED, `您还未签署《${pool.contract}》`)
    : undefined

export function checkSigned(user: Shopper, pool?: Pool) {
  const refusal = unsignedRefusal(user, pool)
  if (refusal) throw refusal
}

contractSigned.listen((place, { userId, contract: name }) => {
  const contract = findContract({ ...place, userId }, name)
  if (contract) signContract(place, contract)
})

// All but the owner of a shop have signed everything that they need.
worldOpened.listen((place) => {
  const { people, pools, companyId } = place.tenant
  ago(place, 80 * DAY, () => {
    for (const { info } of people) {
      const user = { ...place, userId: info.user_id }
      const offered = pools.flatMap(({ contract }) =>
        contract ? offerContract(user, contract, 'sales') : [],
      )
      if (user.userId === companyId + 4) continue
      if (offered.length) offerContract(user, '年度销售目标协议', 'sales').isOverdue = true
      for (const contract of [...offered, offerContract(user, INCOME_CONTRACT, 'promotion')])
        signContract(place, contract)
    }
  })
})
