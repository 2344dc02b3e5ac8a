import { shallowRef } from 'vue'
import type { BusinessOpportunity } from '@/common/api/customer/opportunities'

/** The server gives opportunities only as a customer's list, so the detail page is handed the tapped row. */
export const openedOpportunity = shallowRef<BusinessOpportunity>()

export const followersOf = ({ fellowUsers }: BusinessOpportunity) =>
  (fellowUsers ?? []).map(({ userName }) => userName)
