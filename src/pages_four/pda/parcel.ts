import { reactive } from 'vue'
import { useApp } from '@/common/services'
import type { PageQuery } from '@/platform/pages'

export const TO_SHIP = 2

/** What the handheld's pages hand on: an order's id and its express number. */
export function useParcel() {
  const { METHOD, $ajax } = useApp()
  const parcel = reactive({ id: '', no: '' })

  return {
    parcel,
    /** Keeps what the query tells, and asks for the order. */
    requestOrder({ id = '', no = '' }: PageQuery) {
      Object.assign(parcel, { id: METHOD.decode(id), no: METHOD.decode(no) })
      const options = { loading: true, transfer: 'lower' } as const
      return $ajax('/api/logistics/order/detail', { orderId: parcel.id }, options)
    },
  }
}
