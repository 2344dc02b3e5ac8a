/*
 * Holds the rules for an after-sale application: which reasons fit, how the server's preview
 * changes the claimed lines, and what keeps the form from being sent. Lines go from `mergePreview`
 * through `toChoices` to `findFault`, which sees only the lines still claimed. The fit functions
 * change the object they are given.
 */
import type { Id } from '@/common/api'
import type { AfterSaleAddress, AfterSaleChoice, AfterSalePreviewLine } from '@/common/api/afterSale'
import { firstFault } from '@/common/method/checks'
import { sum } from '@/common/method/number'

const NOT_RECEIVED = 1
export const RECEIVED = 2

export const GOODS_STATES = [
  { name: '未收到货', value: NOT_RECEIVED },
  { name: '已收到货', value: RECEIVED },
]

const REASONS_BEFORE_RECEIPT = [
  '7天无理由退换货',
  '拍错/拍多/不喜欢/不想要',
  '快递/物流一直未送到',
  '货物破损已拒签',
  '未按照约定时间发货',
  '协商一致退款',
  '其他原因',
]

const REASONS = [
  '7天无理由退换货',
  '未按照约定时间发货',
  '拍错/拍多/不喜欢/不想要',
  '商品与描述不符合',
  '商家发错货物',
  '商品质量问题',
  '少件/漏发/破损',
  '退运费',
  '其他原因',
]

export interface ApplicationForm {
  orderId: Id
  afterSaleId?: Id
  type?: string
  goodsState?: number
  reason: string
  describe: string
  phone: string
  images: string[]
  addressId?: AfterSaleAddress['addressId']
}

export interface ClaimLine extends AfterSalePreviewLine {
  count: number
  /** What it is to be exchanged for. */
  newSpec?: { spec_id: number; spec_name?: string; num: number }
}

/** None while a refund doesn't say whether the goods have come. */
export function reasonsFor({ type, goodsState }: ApplicationForm) {
  if (type !== 'refund' || goodsState === RECEIVED) return REASONS
  return goodsState ? REASONS_BEFORE_RECEIPT : undefined
}

/** A reason that isn't offered has to be chosen again. */
export function fitReason(form: ApplicationForm) {
  const reasons = reasonsFor(form)
  // While no reasons are offered yet, the chosen one is left alone.
  if (reasons && !reasons.includes(form.reason)) form.reason = ''
}

/** No more comes back than is given back. */
export function fitExchange({ newSpec, count }: ClaimLine) {
  if (newSpec) newSpec.num = Math.min(newSpec.num, count)
}

/** The server may answer only for the lines that are claimed. */
export function mergePreview(held: ClaimLine[], rows: AfterSalePreviewLine[]): ClaimLine[] {
  const fresh = rows.map((row) => ({ ...row, count: row.previewNum ?? 0 }))
  // With nothing held, the preview is itself the proposal, and its counts become the first choice.
  if (!held.length) return fresh
  // The fresh row is spread last and so overrides count and price. A line with count 0 that the
  // answer leaves out gets price 0, or `amountOf` would go on adding its old one. `newSpec` is
  // still the held line's object, so fitting it changes that one too.
  const lines = held.map((line) => ({
    ...line,
    totalPrice: line.count ? line.totalPrice : 0,
    ...fresh.find((row) => row.orderItemId === line.orderItemId),
  }))
  lines.forEach(fitExchange)
  return lines
}

export const amountOf = (lines: ClaimLine[]) => sum(lines, ({ totalPrice }) => totalPrice)

export const toChoices = (lines: ClaimLine[]): AfterSaleChoice[] =>
  lines
    .filter(({ count }) => count > 0)
    .map(({ orderItemId, count, maxNum = 0, newSpec }) => ({
      orderItemId,
      submitNum: count,
      maxNum,
      ...(newSpec && { exchangeSpecId: newSpec.spec_id, exchangeNum: newSpec.num }),
    }))

/** The first thing that keeps the application from being sent. */
export function findFault(form: ApplicationForm, choices: AfterSaleChoice[]) {
  const isExchange = form.type === 'exchange'
  // The order decides which fault is told. `every` is true for an empty list, so only the first
  // check catches an application without goods.
  return firstFault([
    [choices.length, '请至少添加一个商品'],
    [!isExchange || choices.every((one) => one.exchangeSpecId && one.exchangeNum), '请选择换货商品'],
    [choices.every(({ submitNum, maxNum }) => submitNum <= maxNum), '超出可售后数量'],
    [form.reason, isExchange ? '请选择换货原因' : '请选择退款/退货原因'],
    [form.phone, '请输入联系方式'],
    [!isExchange || form.addressId, '请选择地址'],
    [form.type !== 'refund' || form.goodsState, '请选择货物状态'],
  ])
}
