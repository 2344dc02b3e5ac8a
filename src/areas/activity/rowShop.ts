import type { ActivityRow } from '@/common/api/activity/lists'
import type { Services } from '@/common/services'
import { visitorShopId } from '@/common/workplace'

/**
 * The shop that sells a row, for an address or the spec chooser. Lists that are asked for without a shop name the head
 * shop to a visitor, who buys in the one that they see.
 */
export const rowShop = (services: Pick<Services, 'store' | 'token'>, { shop_id }: ActivityRow) =>
  visitorShopId(services) ? {} : { shop_id }
