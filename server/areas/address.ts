/*
 * Keeps the address book of the user who calls. Addresses live in the list on the person that me
 * returns, and changes put a new list in its place instead of editing the old one. Handlers that
 * name an address go through findAddress, which looks in the caller's own list alone, so another
 * user's address is answered with 404 like one that doesn't exist. At most one address is the
 * default, which setDefault sees to; creating and modifying leave the default alone.
 */
import type { AddressRecord, SavedAddress } from '@/common/api/address'
import type { RegionNode } from '@/common/api/common'
import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../endpoint'
import { nextId } from '../model/ids'
import { me } from '../people'
import { regionTree } from '../regions'

const MOST_ADDRESSES = 50

/**
 * Shared by create and modify. The phone rule is wide because it has to fit numbers from outside
 * the mainland; checkPhone narrows it by province. The s flag lets detail span several lines,
 * while name has to stay on one.
 */
const fields = {
  name: text(/^.{1,50}$/),
  phone: text(/^\d{6,20}$/),
  province: text(),
  city: text(),
  county: text(),
  detail: text(/^.{1,200}$/s),
  addr_type: optional(oneOf('customer', 'mine')),
  longitude: optional(text(/^-?\d+(\.\d+)?$/)),
  latitude: optional(text(/^-?\d+(\.\d+)?$/)),
}

function checkPhone({ province, phone }: { province: string; phone: string }) {
  // A province named 香港 or 澳门 or 台湾 leaves the wide rule in force, so 8 digits pass there.
  // Elsewhere the number needs 11 digits starting with 1.
  const isMainland = !/港|澳|台湾/.test(province)
  if (isMainland && !/^1\d{10}$/.test(phone)) throw new Refusal(400, '手机号码不正确')
}

function findAddress(call: Call<{ addr_id: number }>): SavedAddress {
  const found = me(call).addresses.find(({ addr_id }) => addr_id === call.params.addr_id)
  if (!found) throw new Refusal(404, '地址不存在')
  return found
}

/** Puts a changed address in place of the one before. */
function replace(call: Call<unknown>, changed: SavedAddress) {
  const person = me(call)
  person.addresses = person.addresses.map((known) => (known.addr_id === changed.addr_id ? changed : known))
}

/**
 * One pass sets the chosen address and clears the others, so two defaults can't arise. Without
 * chosen, no id matches and the user is left with none.
 */
function setDefault(call: Call<unknown>, chosen?: number) {
  const person = me(call)
  person.addresses = person.addresses.map((known) => ({
    ...known,
    default: known.addr_id === chosen ? 1 : 0,
  }))
}

/**
 * The default comes first, then the highest id. The list is copied because sort would reorder the
 * caller's array.
 */
const newestFirst = (list: SavedAddress[]) =>
  [...list].sort((a, b) => Number(b.default) - Number(a.default) || Number(b.addr_id) - Number(a.addr_id))

/** The ids of an address's regions, down to the first that is unknown. */
export function regionIds({ province, city, county }: AddressRecord) {
  // Passing on undefined makes one unknown name blank out the levels below it: with an unknown
  // city, county_id is undefined as well.
  const find = (list: RegionNode[] | undefined, name: string) => list?.find(({ l }) => l === name)
  const first = find(regionTree, province)
  const second = find(first?.c, city)
  return { province_id: first?.d, city_id: second?.d, county_id: find(second?.c, county)?.d }
}

export const endpoints: Area = {
  'GET /api/user/address/default/info': endpoint({
    answer: (call) => me(call).addresses.find((known) => known.default) ?? null,
  }),
  'GET /api/user/address/list': endpoint({
    params: { ...paging, queryString: optional(text()) },
    answer(call) {
      const { queryString = '' } = call.params
      // An empty query matches every address. As name and phone are joined, a query may also run
      // from the end of one into the start of the other.
      const isFound = ({ name, phone }: SavedAddress) => (name + phone).includes(queryString)
      return paged(newestFirst(me(call).addresses.filter(isFound)), call.params)
    },
  }),
  'GET /api/user/address/detail': endpoint({
    params: { addr_id: id() },
    answer(call) {
      const found = findAddress(call)
      // The region ids are worked out from the names on reading; create and modify ignore the ids
      // that the form sends.
      return { ...found, ...regionIds(found) }
    },
  }),
  'POST /api/user/address/create': endpoint({
    params: fields,
    ignored: ['addr_id', 'city_id', 'county_id', 'default', 'province_id'],
    answer(call) {
      checkPhone(call.params)
      const person = me(call)
      // The fiftieth address is still accepted, the next one refused.
      if (person.addresses.length >= MOST_ADDRESSES) throw new Refusal(400, `最多保存${MOST_ADDRESSES}个地址`)
      const addr_id = nextId(call)
      // A new address is never the default, even if it is the first.
      person.addresses = [...person.addresses, { ...call.params, addr_id, default: 0 }]
      return { addr_id }
    },
  }),
  'POST /api/user/address/modify': endpoint({
    params: { ...fields, addr_id: id() },
    ignored: ['city_id', 'county_id', 'default', 'province_id'],
    answer(call) {
      checkPhone(call.params)
      // The order of the spreads matters: the new fields win, while the default flag, which params
      // doesn't carry, stays as it was.
      replace(call, { ...findAddress(call), ...call.params })
    },
  }),
  'POST /api/user/address/set_default': endpoint({
    params: { addr_id: id() },
    // findAddress runs first, so an unknown id is refused before the present default is cleared.
    answer: (call) => setDefault(call, Number(findAddress(call).addr_id)),
  }),
  'POST /api/user/address/default/cancel': endpoint({
    params: { addrId: id() },
    answer(call) {
      // This endpoint calls its parameter addrId, so it is renamed for findAddress.
      const found = findAddress({ ...call, params: { addr_id: call.params.addrId } })
      // Without this check, cancelling an address that isn't the default would clear the default
      // of another.
      if (found.default) setDefault(call)
    },
  }),
  'POST /api/user/address/remove': endpoint({
    params: { addr_id: id() },
    answer(call) {
      const removed = findAddress(call)
      const person = me(call)
      // Compares objects, not ids, which works because findAddress returns the very entry of this
      // list. Removing the default leaves the user without one.
      person.addresses = person.addresses.filter((known) => known !== removed)
    },
  }),
}
