import { QUIET_MASKED } from '@/common/ajax/options'
import type { AddressRecord } from '@/common/api/address'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { placeText } from './addressParts'

const shownOf = (address: AddressRecord) => [address.name, address.phone, placeText(address)].join()

/**
 * For a parcel that is about to be ordered, of which only the address's id is sent: whether that still stands for what
 * the user has seen. If not, the page gets what it is now. Without an answer, the parcel may go.
 */
export function useAddressCheck() {
  const { store, $ajax } = useApp()

  return async (seen?: AddressRecord | null) => {
    const addr_id = seen?.addr_id
    if (!addr_id) return true
    const asked = $ajax('/api/user/address/detail', { addr_id }, QUIET_MASKED).promise()
    const now = await asked.then(
      ({ data }) => data,
      () => null,
    )
    if (!now || shownOf(now) === shownOf(seen)) return true
    store.address = now
    platform.feedback.toast('收货地址已变化，请确认后再提交')
    return false
  }
}
