import { admin } from './admin'
import { agent } from './agent'
import { commission } from './commission'
import { dealer } from './dealer'
import { live } from './live'
import { mall } from './mall'
import type { Tenant } from './tenant'

export type * from './tenant'

/** One company of each type. */
export const tenants: Tenant[] = [mall, dealer, agent, commission, admin, live]
