import { decode } from '@/common/method'
import { useHostPage } from '@/platform/pages'

/** The customer that the page's address names. */
export function useAskedCustomer() {
  const { id = '', customer_id = '', tab } = useHostPage().query
  return { id: decode(id), customer_id: decode(customer_id), tab }
}
