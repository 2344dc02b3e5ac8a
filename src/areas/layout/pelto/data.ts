import type { UserProfile } from '@/common/api/account'
import type { AgentRecord, SellingPolicy } from '@/common/api/dealer'
import type { CompanyType } from '@/common/api/home'
import type { PeltoBinding } from '@/common/api/layout'
import type { ShopRecord } from '@/common/api/shop'
import { readPath } from '@/common/method'
import type { Services } from '@/common/services'

/** What the paths of a layout can reach. */
export interface PeltoData {
  userInfo: UserProfile | null
  shop: ShopRecord | null
  agent: AgentRecord | null
  policy: SellingPolicy | null
  companyType: CompanyType | ''
  onGoshop: 'seller' | 'buyer'
  nickname?: string
  phone?: string
  invite_code?: string
  avatar?: string
  can_invite?: unknown
  level_name?: string
  level: number
  /** The selection among the elements whose `show` is a number. */
  clickIndex: unknown
  /** The answers of the server, by the names of the records that asked for them. */
  pnData: Record<string, unknown>
}

export function collectData(
  { store, warehouse }: Pick<Services, 'store' | 'warehouse'>,
  own: Pick<PeltoData, 'clickIndex' | 'pnData'>,
): PeltoData {
  const { userInfo, shop, companyType, onGoshop, level } = store
  const { nickname, phone, invite_code, avatar, can_invite, level_name } = userInfo?.info ?? {}
  const { agent, policy } = warehouse
  return {
    userInfo,
    shop,
    agent,
    policy,
    companyType,
    onGoshop,
    nickname,
    phone,
    invite_code,
    avatar,
    can_invite,
    level_name: companyType === 'dealer' ? agent?.level_name : level_name,
    level,
    ...own,
  }
}

export type Bound = PeltoBinding & { _random: string }

/** Where a record's paths begin: at its own answer, at what it names, or at all data. */
export function readSource({ api, parent, _random }: Bound, data: PeltoData): unknown {
  if (api) return data.pnData[_random]
  return parent ? readPath(data, parent) : data
}
