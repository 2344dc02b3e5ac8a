import type { UserProfile } from '@/common/api/account'
import type { SavedAddress } from '@/common/api/address'
import type { AgentRecord } from '@/common/api/dealer'
import type { HomeConfig } from '@/common/api/home'
import type { ShopRecord } from '@/common/api/shop'
import type { AccountType } from '../model/accounts'
import type { Activity } from '../model/activities'
import type { Category } from '../model/categories'
import type { Goods } from '../model/goods'
import type { Pool } from '../model/pools'
import type { Promotion } from '../model/promotions'
import type { Pages } from './pages/parts'

/** A dealer's place in the channel. */
export interface Tie {
  /** None: the dealer deals with the company itself. */
  superiorId?: number
  /** Who has brought the dealer in. */
  referrerId?: number
  joinedTime: number
}

/** A user with everything that the server knows of them, but for what the model keeps. */
export interface Person extends Omit<UserProfile, 'account' | 'order' | 'stations' | 'progress'> {
  info: UserProfile['info'] & { user_id: number }
  addresses: SavedAddress[]
  /** None: no dealer. */
  agent?: AgentRecord
  tie?: Tie
  /** As a newcomer, joins by a first purchase and not by a review. */
  joinsByPurchase?: boolean
  /** The page that must be completed before the app can be used. */
  forward?: string
}

/** What is timed from the moment at which a world begins. */
export interface Schedule {
  activities: Activity[]
  promotions: Promotion[]
  /** Laid over the goods, by id. */
  goods: Record<number, Partial<Goods>>
}

/** What an account holds when the world begins. */
export interface Funds {
  userId: number
  /** "shop": the common account of the user's shop. */
  type: AccountType | 'shop'
  poolId?: number
  amount: number
}

/** A brand company with the seeds of its worlds. They are frozen: what can change is read from the model. */
export interface Tenant {
  /** The platform code. */
  code: string
  companyId: number
  config: HomeConfig
  pages: Pages
  companyConfig: Record<string, unknown>
  /** The first is the company's head shop. */
  shops: ShopRecord[]
  /** The first is the main user. */
  people: Person[]
  categories: Category[]
  goods: Goods[]
  schedule(start: number): Schedule
  /** What the goods' shop holds when the world begins, by spec id. */
  stock: Record<number, number>
  /** The pools of a dealer company. */
  pools: Pool[]
  funds: Funds[]
}
