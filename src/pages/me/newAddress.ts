import { POST_UNMASKED } from '@/common/ajax/options'
import type { AddressRecord, SavedAddress } from '@/common/api/address'
import { useApp } from '@/common/services'
import { usePostOnce } from '@/components/action/postOnce'

const WORDS = ['name', 'phone', 'province', 'city', 'county', 'detail'] as const

/** `open` shows the addresses that stand. */
export function useNewAddress(open: () => unknown) {
  const { $ajax } = useApp()
  const postOnce = usePostOnce({
    list: () => $ajax('/api/user/address/list', { page: 1, num: 20 }),
    isIt: (saved: SavedAddress, sent: AddressRecord) => WORDS.every((key) => saved[key] === sent[key]),
    open,
    isKept: true,
  })
  // Where it lies is looked up anew for each try, which may fail.
  return ({ longitude, latitude, ...address }: AddressRecord) =>
    postOnce(address, (sent) =>
      $ajax('/api/user/address/create', { ...sent, longitude, latitude }, POST_UNMASKED),
    )
}
