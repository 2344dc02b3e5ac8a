/*
 * Ties the three merchant types to their numbers, names and pages. A `typeId` travels in page
 * addresses and is read back with `readTypeId`, while accounts name their type by
 * `openAccountType`, which `typeIdOf` translates.
 */
import type { MerchantAccount } from '@/common/api/merchant'
import { pageAddress } from '@/common/method'

/** Pages pass a type as its place in this list, the `typeId`. */
export const MERCHANT_TYPES = [
  {
    openAccountType: 'person',
    name: '个人',
    lines: ['绑定个人银行卡，提现T+1到账', '收银台显示品牌名称，收款时将实时分账到个人账户'],
  },
  { openAccountType: 'retailer', name: '个体工商户', lines: ['个体工商执照、法人证件、企业或个人银行卡'] },
  { openAccountType: 'company', name: '企业', lines: ['营业执照、法人证件、对公账户'] },
] as const

/**
 * Must cover the places in `MERCHANT_TYPES`, as must `TYPE_IDS`; `PERSON` and `COMPANY` are two of
 * them.
 */
export type TypeId = 0 | 1 | 2
export const TYPE_IDS = [0, 1, 2] as const
export const PERSON = 0
export const COMPANY = 2

export const OPEN_STATE = { IN_REVIEW: 0, REJECTED: 2 } as const

/**
 * An unknown type gives `undefined`. Compare with that, as 0 is a valid result.
 */
export const typeIdOf = (type?: string) => TYPE_IDS.find((id) => MERCHANT_TYPES[id].openAccountType === type)

export const typeNameOf = (type?: string) => MERCHANT_TYPES.find((one) => one.openAccountType === type)?.name

/**
 * '2' gives 2; a missing text, '7' or 'x' falls back to the person.
 */
export const readTypeId = (text?: string) => TYPE_IDS.find((id) => id === Number(text)) ?? PERSON

export const openingPage = (typeId: TypeId) => pageAddress('/pages_third/account/open', { typeId })

export const resultPage = (query: { status: number; typeId: TypeId; remark?: string }) =>
  pageAddress('/pages_third/account/result', query)

/** An account that isn't open has only its review to show. */
export function accountPage({ id, openState: status, openAccountType, remark }: MerchantAccount) {
  // Any other state, even a missing one, leads to the detail page.
  if (status !== OPEN_STATE.IN_REVIEW && status !== OPEN_STATE.REJECTED)
    return pageAddress('/pages_third/account/detail', { id })
  const typeId = typeIdOf(openAccountType)
  // Without a known type there is no page to go to, and the caller gets `undefined`.
  return typeId === undefined ? undefined : resultPage({ status, typeId, remark })
}
