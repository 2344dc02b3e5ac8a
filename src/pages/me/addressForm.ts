import type { AddressRecord } from '@/common/api/address'
import type { ValidationRule } from '@/common/method'

/** What the user fills in. */
type AddressForm = Required<
  Pick<AddressRecord, 'name' | 'phone' | 'province' | 'city' | 'county' | 'detail' | 'default' | 'addr_type'>
>

export const emptyForm = (): AddressForm => ({
  name: '',
  phone: '',
  province: '',
  city: '',
  county: '',
  detail: '',
  default: false,
  addr_type: 'customer',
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
    default: saved.default ?? false,
    addr_type: saved.addr_type ?? 'customer',
  }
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
