/*
 * Turns one request into the texts and steps at its head: a title, the notices below it and the
 * step bar. Nothing is stored; each function computes its result from the record, and `noticesOf`
 * also from the seconds left. `isSentBack` is the shared turning point: once it holds, the title
 * and the step bar treat the request as waiting for the merchant, though `state` may still say
 * `returning`.
 */
import { afterSaleKind } from '@/areas/afterSale/kinds'
import type { AfterSaleRecord, AfterSaleState } from '@/common/api/afterSale'
import { getTimeByNum } from '@/common/method/time'

// The head of a request: where it stands.

export const typeWord = ({ type = '' }: { type?: string }) => afterSaleKind(type)?.word ?? type

export const isRefused = ({ state }: AfterSaleRecord) =>
  state === 'review_refused' || state === 'handle_refused'

/** The buyer's goods are on their way back, or the merchant inspects them: it is the merchant's turn. */
export const isSentBack = ({ state, buyerLogisticsNo }: AfterSaleRecord) =>
  !!buyerLogisticsNo && (state === 'returning' || state === 'handling')

/**
 * Relies on the list having its newest entry first; nothing is sorted here.
 */
export const newestDetails = ({ communications }: AfterSaleRecord) => communications?.[0]?.details ?? []

export function titleOf(record: AfterSaleRecord) {
  const titles: Record<AfterSaleState, string> = {
    reviewing: '请等待商家处理',
    review_refused: '商家拒绝申请',
    handling: isSentBack(record) ? '等待商家确认' : '',
    handle_refused: `商家拒绝${typeWord(record)}`,
    returning: isSentBack(record) ? '等待商家确认' : '商家已同意申请',
    exchanging: '商家同意换货',
    refunding: '商家同意退货退款',
    completed: `${typeWord(record)}完成`,
    canceled: '本次售后已关闭',
  }
  return record.state && titles[record.state]
}

/** "01天02时03分"; the seconds stand in place of minutes that are none. */
export function deadlineText(seconds: number) {
  // The parts are padded texts, and '00' would be truthy, hence `Number` before the test. The last
  // part is always a text, so even 0 seconds don't give an empty result.
  const { d, h, m, s } = getTimeByNum(seconds)
  return [Number(d) && `${d}天`, Number(h) && `${h}时`, Number(m) ? `${m}分` : `${s}秒`]
    .filter(Boolean)
    .join('')
}

/** The lines below the title. `secondsLeft`: none unless a deadline runs. */
export function noticesOf(
  record: AfterSaleRecord,
  secondsLeft?: number,
): { text: string; isUrgent?: true }[] {
  const { state, buyerLogisticsNo, sellerLogisticsNo } = record
  const newest = record.communications?.[0]
  const time = secondsLeft === undefined ? '' : deadlineText(secondsLeft)
  // Used only in the branches where the buyer has to act; without a running deadline it is empty.
  const urge = time ? [{ text: `您需在${time}内响应，否则本次申请将自动关闭`, isUrgent: true as const }] : []
  if (isRefused(record)) {
    const reason = newestDetails(record)[0]?.str
    return reason ? [...urge, { text: `拒绝理由：${reason}，若有疑义，请联系商家确认` }] : urge
  }
  if (state === 'canceled') return newest ? [{ text: `处理时间：${newest.createTime ?? ''}` }] : []
  if (state === 'completed' && newest) return [{ text: `完成时间：${newest.createTime ?? ''}` }]
  // Has to come before the last line, which would otherwise promise that the merchant acts while
  // the buyer's parcel is still awaited.
  if (state === 'returning' && !buyerLogisticsNo) return urge
  if (state === 'exchanging' && buyerLogisticsNo && sellerLogisticsNo)
    return [{ text: '商家已经发货，请留意新的物流单号' }]
  return time ? [{ text: `商家将在${time}内处理` }] : []
}

/**
 * The order in which states follow each other. `stepsOf` counts by it, so each road must list its
 * keys in this order too.
 */
const RANKS: AfterSaleState[] = ['reviewing', 'returning', 'exchanging', 'refunding', 'completed']

type Road = Partial<Record<AfterSaleState, string>>

const REFUND_ROAD: Road = { reviewing: '商家处理', completed: '退款成功' }
const ROADS: Record<string, Road> = {
  returned: { reviewing: '商家处理', returning: '寄回商品', refunding: '商家退款', completed: '退款成功' },
  exchange: { reviewing: '商家处理', returning: '寄回商品', exchanging: '商家换货', completed: '换货成功' },
}

/**
 * A parcel on its way completes the step of sending back: a sent return counts as `refunding`,
 * other types as `exchanging`.
 */
function effectiveState(record: AfterSaleRecord) {
  if (!isSentBack(record)) return record.state
  return record.type === 'returned' ? 'refunding' : 'exchanging'
}

/** The step bar; none for a request that has left its road. A state without a step lies between two. */
export function stepsOf(record: AfterSaleRecord) {
  if (isRefused(record) || record.state === 'canceled') return undefined
  const road = ROADS[record.type ?? ''] ?? REFUND_ROAD
  const state = effectiveState(record)
  // A completed return has passed `reviewing`, `returning` and `refunding`; `exchanging` is
  // filtered out, as its road lacks it. That makes 3, plus 1 for its own step: index 4, the last
  // of five. A state without a rank, such as `handling`, has index -1, is raised to 0 and so has
  // nothing done.
  const done = RANKS.slice(0, state ? Math.max(RANKS.indexOf(state), 0) : 0).filter((one) => road[one])
  return {
    steps: ['提交申请', ...Object.values(road)],
    current: done.length + (state && road[state] ? 1 : 0.5),
  }
}
