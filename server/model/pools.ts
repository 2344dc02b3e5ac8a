import { memory } from '../world'

/** A selling policy of a dealer company: each dealer has an account and stock in it. */
export interface Pool {
  id: number
  name: string
  isEnabled: boolean
  /** Its account is shown, and can be recharged. */
  hasFunds: boolean
  hasStock: boolean
}

export const pools = memory((tenant): Pool[] => structuredClone(tenant.pools))
