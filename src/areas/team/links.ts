import type { Id } from '@/common/api'
import { pageAddress } from '@/common/method'

/** "next": the members below a dealer. "wo": those whom the dealer has recommended. */
export type TeamListMode = 'next' | 'wo'

/** Without an id, the user's own list. */
export const teamListPage = (t: TeamListMode, user_id?: Id) =>
  pageAddress('/pages_sub/warehouse/team_list', { t, ...(user_id && { user_id }) })

/** An order of somebody in a member's team. */
export const memberOrderPage = (id: Id | undefined, m_id?: Id) =>
  pageAddress('/pages/me/order_detail', { id, whose: 'other', m_id })
