import { QUIET } from '@/common/ajax/options'
import { platform } from '@/platform'
import type { AddressRecord } from '../api/address'
import type { Services } from '../services'
import { watchLogin } from './login'
import type { State } from './state'
import type { DeliveryAddress } from './types'

const GONE = 404
/** What the user has chosen, for when the phone drops the app before the order. */
export const CHOSEN_ADDRESS = 'chosenAddress'

/**
 * Where parcels go: to the address that the user has chosen, until something is ordered, and else to the
 * default one. The server's answers keep to their order, and none replaces what was chosen meanwhile.
 */
export function createDeliveryAddress(services: Services, { emmit }: Pick<State, 'emmit'>): DeliveryAddress {
  /** What the held address is. */
  let held: 'default' | 'chosen' | 'spent' = 'default'
  /** Counts the questions to the server and the user's choices; `heldSince` is the one that counts now. */
  let turns = 0
  let heldSince = 0

  const someOf = <T extends object>(data?: T | null) => (data && Object.keys(data).length ? data : null)

  async function askDefault(): Promise<AddressRecord | null> {
    const { $ajax } = services
    try {
      const { data } = await $ajax('/api/user/address/default/info', {}, QUIET).promise()
      return someOf(data)
    } catch {
      const { data } = await $ajax('/api/user/address/list', {}, QUIET).promise()
      return data?.find((address) => address.default) ?? data?.[0] ?? null
    }
  }

  /** It may have been corrected or deleted. While nobody knows, it stays as it is. */
  async function askChosen(chosen: AddressRecord): Promise<AddressRecord | null> {
    const { addr_id = '' } = chosen
    const asked = services.$ajax('/api/user/address/detail', { addr_id }, QUIET).promise()
    return asked.then(
      ({ data }) => someOf(data),
      (failure) => (Number(failure?.code) === GONE ? null : chosen),
    )
  }

  function releaseAddress() {
    if (held !== 'chosen') return
    held = 'spent'
    heldSince = ++turns
    platform.windowStorage.remove(CHOSEN_ADDRESS)
  }
  emmit.on('order', releaseAddress)

  return {
    setAddress(address) {
      held = 'chosen'
      heldSince = ++turns
      services.store.address = address
      platform.windowStorage.set(CHOSEN_ADDRESS, address)
    },
    releaseAddress,
    async getAddress(force) {
      const { store } = services
      const kept = turns ? undefined : platform.windowStorage.get<AddressRecord>(CHOSEN_ADDRESS)
      if (kept) [held, store.address] = ['chosen', kept]
      if (held === 'spent') [held, store.address] = ['default', null]
      if (!force && store.address) return store.address
      const turn = ++turns
      const isOvertaken = () => turn < heldSince
      const isSameLogin = watchLogin(services)
      const chosen = held === 'chosen' && store.address ? await askChosen(store.address) : null
      const address =
        chosen ??
        (await askDefault().catch((failure) => (isOvertaken() ? store.address : Promise.reject(failure))))
      if (!isSameLogin()) return store.getAddress(true)
      if (!isOvertaken()) {
        held = chosen ? 'chosen' : 'default'
        if (!chosen) platform.windowStorage.remove(CHOSEN_ADDRESS)
        heldSince = turn
        store.address = address
      }
      return store.address
    },
  }
}
