import { POST_UNMASKED, QUIET } from '@/common/ajax/options'
import type { AddressRecord, SavedAddress } from '@/common/api/address'
import { useApp } from '@/common/services'
import { usePostOnce } from '@/components/action/postOnce'

const WORDS = ['name', 'phone', 'province', 'city', 'county', 'detail'] as const

export function useNewAddress() {
  const { $ajax } = useApp()
  const postOnce = usePostOnce()
  return (address: AddressRecord) =>
    postOnce(
      {
        list: () => $ajax('/api/user/address/list', { page: 1, num: 20 }, QUIET),
        isIt: (saved: SavedAddress) => WORDS.every((key) => saved[key] === address[key]),
      },
      () => $ajax('/api/user/address/create', address, POST_UNMASKED),
    )
}
