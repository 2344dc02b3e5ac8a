/*
 * Checks what was typed about a parcel and turns it into the transport that is sent. The
 * conversion refuses nothing itself, so the check has to come before anything is sent.
 */
import type { Transport } from '@/areas/code/waybill'
import type { LogisticsCompany } from '@/common/api/afterSale'
import { testExpressNo } from '@/common/method/tests'
import { plainCode } from '@/common/method/text'

export interface WaybillForm {
  isSelfDelivery: boolean
  number: string
  courier?: LogisticsCompany
}

export function waybillMistake({ isSelfDelivery, number, courier }: WaybillForm): string | undefined {
  if (isSelfDelivery) return
  if (!number) return '请输入物流单号'
  if (!testExpressNo(plainCode(number))) return '请输入正确的物流单号'
  if (!courier) return '请选择物流公司'
}

/**
 * The courier's code is undefined while none is chosen, which waybillMistake rules out for a
 * parcel.
 */
export const transportOf = ({ isSelfDelivery, number, courier }: WaybillForm): Transport =>
  isSelfDelivery
    ? { logistics_type: 'offlineDelivery' }
    : { logistics_type: 'express', number: plainCode(number), code: courier?.code }
