import { placeText } from '@/areas/address/addressParts'
import type { AddressRecord } from '@/common/api/address'
import type { ValidationRule } from '@/common/method'
import { withChanges } from '@/common/method/record'

/** What the user fills in. */
type AddressForm = Pick<AddressRecord, 'name' | 'phone' | 'province' | 'city' | 'county' | 'detail'> & {
  isDefault: boolean
  /** The dealer's own address. */
  isOwn: boolean
}

export const emptyForm = (): AddressForm => ({
  name: '',
  phone: '',
  province: '',
  city: '',
  county: '',
  detail: '',
  isDefault: false,
  isOwn: false,
})

/** A saved address to edit. A region that the server no longer knows, and those below it, are chosen anew. */
export function toForm(saved: AddressRecord): AddressForm {
  const { province_id, city_id, county_id } = saved
  const hasCity = province_id && city_id
  return {
    name: saved.name ?? '',
    phone: saved.phone ?? '',
    province: province_id ? saved.province : '',
    city: hasCity ? saved.city : '',
    county: hasCity && county_id ? saved.county : '',
    detail: saved.detail ?? '',
    isDefault: !!saved.default,
    isOwn: saved.addr_type === 'mine',
  }
}

/** The address as it is now with what was changed here. Where it is goes as one: half of each would be no place. */
export function mergeAddress(now: AddressForm, mine: AddressForm, before: AddressForm): AddressForm {
  const merged = withChanges(now, mine, before)
  if (placeText(mine) === placeText(before)) return merged
  const { province, city, county, detail } = mine
  return { ...merged, province, city, county, detail }
}

export const isMainland = (province: string) => !/港|澳|台湾/.test(province)

type Field = 'name' | 'phone' | 'province' | 'city' | 'county' | 'detail'

/** In the order in which mistakes are told. */
export const addressRules = (province: string): Record<Field, ValidationRule[]> => ({
  name: [{ required: true, msg: '请输入姓名' }],
  phone: [
    { required: true, msg: '请输入手机号码' },
    { regexp: isMainland(province) ? 'testPhone' : 'testGATPhone', msg: '手机号码不正确' },
  ],
  province: [{ required: true, msg: '请选择收货地址' }],
  city: [{ required: true, msg: '请选择市' }],
  county: [{ required: true, msg: '请选择区' }],
  detail: [{ required: true, msg: '请输入详细地址' }],
})
