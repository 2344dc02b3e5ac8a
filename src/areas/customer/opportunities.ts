import { shallowRef } from 'vue'
import type { BusinessOpportunity } from '@/common/api/customer/opportunities'
import { rememberForUser } from '@/common/store/memory'

/** The server gives opportunities only as a customer's list, so the detail page is handed the tapped row. */
export const openedOpportunity = rememberForUser(() => shallowRef<BusinessOpportunity>())

export const followersOf = ({ fellowUsers }: BusinessOpportunity) =>
  (fellowUsers ?? []).map(({ userName }) => userName)
