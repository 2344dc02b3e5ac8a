/*
 * Tells the buyer what a request's state means and what to do next: a line, tips and, where a
 * parcel matters, an address or a waybill. `guidanceOf` looks the state up in `GUIDANCE` and runs
 * the builder found there on the record. For `returning` and `exchanging`, `sending` then decides
 * by the buyer's waybill number between the texts before and after the parcel has left. The result
 * is undefined for a request without a state, for `canceled`, and for `handling` when no parcel
 * was sent back, so callers must cope with having no guidance.
 */
import type { AfterSaleRecord, AfterSaleState } from '@/common/api/afterSale'
import { getYuan } from '@/common/filters/money'
import { isSentBack, newestDetails, typeWord } from './standing'

/** What a request's state means for the buyer. */
interface Guidance {
  line?: string
  tips: string[]
  returnAddress?: { title: string; lines: string[] }
  waybill?: { title: string; carrier: string; no: string }
}

const REFUND_TIPS = ['如超时款项未到账，可直接咨询客服', '如对退款金额有疑义，请咨询客服']

/**
 * Whatever isn't 'admin' counts as the buyer, a missing `applyFrom` included.
 */
const actorOf = ({ applyFrom }: AfterSaleRecord) => (applyFrom === 'admin' ? '商家' : '您')

const beforeSending = (record: AfterSaleRecord): Guidance => ({
  line: `商家已同意退货申请，请填写运单号安排${record.state === 'returning' ? '退货' : '换货'}`,
  returnAddress: {
    title: `${record.type === 'returned' ? '退货' : '商家退货'}地址`,
    lines: newestDetails(record).map(({ title, str }) => `${title ?? ''}：${str ?? ''}`),
  },
  tips: [
    '请按照退货地址和要求进行退货，以免商家拒收货物',
    '寄出后请填写真实物流信息，以免商家收不到货',
    `如逾期未填写，${typeWord(record)}申请将自动关闭`,
  ],
})

function afterSending(record: AfterSaleRecord): Guidance {
  const { state, type, sellerLogisticsNo } = record
  const isExchanging = state === 'exchanging'
  /** Until the merchant sends something, the buyer's parcel is the one to follow. */
  const isExchanged = isExchanging && !!sellerLogisticsNo
  const outcome = type === 'exchange' ? '将会换货发出新运单' : '退款金额将原路返回您的账户'
  // Carrier and number are picked as a pair, so that a number never stands beside the other
  // party's carrier. While exchanging, buyer's B1 and merchant's S1 give S1; without S1, or in
  // another state, B1 stays.
  const [carrier, no] = isExchanged
    ? [record.sellerLogisticsName, sellerLogisticsNo]
    : [record.buyerLogisticsName, record.buyerLogisticsNo]
  return {
    line: isExchanged ? '' : `${actorOf(record)}已经成功填写物流，请等待商家确认`,
    tips: sellerLogisticsNo
      ? ['请留意物流单号，如未查询到具体物流信息，可咨询客服', '如对换货商品不满意，可申请售后']
      : [`如果商家确定收货，${outcome}`, '如果商家拒绝收货，有疑义可咨询客服'],
    waybill: { title: isExchanging ? '退换货运单' : '退货运单', carrier: carrier ?? '', no: no ?? '' },
  }
}

/**
 * An empty number counts as none, so the buyer is still asked to send the goods.
 */
const sending = (record: AfterSaleRecord) => (record.buyerLogisticsNo ? afterSending : beforeSending)(record)

const GUIDANCE: Partial<Record<AfterSaleState, (record: AfterSaleRecord) => Guidance | undefined>> = {
  reviewing: (record) => ({
    line: `${actorOf(record)}已经成功发起${typeWord(record)}申请，请等待商家处理`,
    tips: [
      record.type === 'refund'
        ? '商家同意后，退款金额将原路返回您的账户'
        : '商家同意后，您需寄回商品，并填写运单号',
      '如售后申请被拒绝，对结果有疑义，请联系客服',
    ],
  }),
  review_refused: () => ({ tips: ['如对结果有疑义，请咨询客服', '与商家协商一致后，可重新发起售后申请'] }),
  handle_refused: () => ({
    tips: ['如对结果有疑义，请咨询客服或重新发起售后', '如您逾期未处理，本次售后将自动关闭'],
  }),
  handling: (record) => (isSentBack(record) ? afterSending(record) : undefined),
  returning: sending,
  exchanging: sending,
  // Without a known `payment` the line names no time at all rather than a wrong one.
  refunding({ payment }) {
    const time = payment === 'zhongjin' ? '1-3个工作日' : '30分钟内'
    return { line: `正在退款中，${payment ? time : ''}款项将退回原支付账户`, tips: REFUND_TIPS }
  },
  // A missing amount becomes 0 and leads to the general sentence, so no refund of 0 yuan is
  // announced.
  completed({ type, amtRefund = 0 }) {
    if (type === 'exchange') return { tips: ['如对换货商品不满意，可申请售后。'] }
    const outcome = amtRefund > 0 ? `实际退款金额：${getYuan(amtRefund)} 元` : '款项已退回支付账户。'
    return { line: `退款成功，${outcome}`, tips: REFUND_TIPS }
  },
}

export const guidanceOf = (record: AfterSaleRecord) => record.state && GUIDANCE[record.state]?.(record)
