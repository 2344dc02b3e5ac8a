/*
 * Decides which buttons an after-sale record gets. `afterSaleButtons` first rules out records that
 * may have none, then asks each button's own condition and keeps the order of the list.
 */
import { isOffered } from '@/areas/afterSale/kinds'
import type { AfterSaleRecord } from '@/common/api/afterSale'
import type { MineConfig } from '@/common/api/home'
import { isRefused, isSentBack } from './standing'

export const offeredTypes = ({ supportTypes }: AfterSaleRecord, mine: MineConfig) =>
  (supportTypes ?? []).filter((type) => isOffered(type, mine))

/**
 * A record without a state can't be cancelled, nor can one that was sent back or is in one of
 * these states.
 */
const canCancel = (record: AfterSaleRecord) =>
  !!record.state &&
  !isSentBack(record) &&
  !['canceled', 'completed', 'exchanging', 'refunding'].includes(record.state)

/**
 * A refund has no goods to send, and once the buyer's tracking number is there the button goes.
 */
const canSendBack = ({ type, state, buyerLogisticsNo }: AfterSaleRecord) =>
  type !== 'refund' && (state === 'returning' || state === 'exchanging') && !buyerLogisticsNo

/** The main ones last. */
const BUTTONS = [
  { name: 'cancel', text: '撤销申请', isMain: false, shows: canCancel },
  {
    name: 'further',
    text: '申请售后',
    isMain: false,
    shows: (record: AfterSaleRecord, mine: MineConfig) => offeredTypes(record, mine).length > 0,
  },
  { name: 'again', text: '重新发起', isMain: true, shows: isRefused },
  { name: 'sendBack', text: '填写单号', isMain: true, shows: canSendBack },
  {
    name: 'confirm',
    text: '确认完成',
    isMain: true,
    shows: ({ state }: AfterSaleRecord) => state === 'exchanging',
  },
] as const

export function afterSaleButtons(record: AfterSaleRecord, mine: MineConfig, isDealer: boolean) {
  // Without a delivery state nobody gets a button; `banOperate` takes them from dealers only.
  if (!record.goodsDeliverState || (isDealer && record.banOperate)) return []
  return BUTTONS.filter(({ shows }) => shows(record, mine))
}
