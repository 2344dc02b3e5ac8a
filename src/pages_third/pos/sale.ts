import type { Id } from '@/common/api'
import type { OrderBody, OrderPreview } from '@/common/api/checkout'
import type { PayParams } from '@/common/api/pay'
import type { PosMember } from '@/common/api/pos'
import { getYuan } from '@/common/filters/money'
import { isSameId } from '@/common/method/record'
import { testMoney } from '@/common/method/tests'
import { pageAddress } from '@/common/method/url'
import { rememberForUser } from '@/common/store/memory'
import { platform } from '@/platform'
import { type BillTerms, isCardItem, isService, type PosLine } from './bill'

declare module '@/platform/events' {
  interface AppEvents {
    /** The member who buys at the till; null: a walk-in customer. */
    setHuiyuan: [member: PosMember | null]
  }
}

export interface Sale extends BillTerms {
  lines: PosLine[]
}

export type SaleBody = OrderBody & PayParams

/** What the money page is given. To settle a credit sale, the order's pay sheet gives only way and amount. */
export interface HandOver {
  obj: SaleBody | (PayParams & { items?: undefined; vip_user_id?: undefined; vip_user_name?: undefined })
  result: Pick<OrderPreview, 'amt_total'>
}

const HAND_OVER = 'pos_pay'

export const readHandOver = () => platform.windowStorage.get<HandOver>(HAND_OVER)
export const writeHandOver = (record: HandOver) => platform.windowStorage.set(HAND_OVER, record)
export const clearHandOver = () => platform.windowStorage.remove(HAND_OVER)

/** The payment code that was charged last. Scanners often read it twice, and its digits look like those of goods. */
export const chargedCode = rememberForUser(() => ({ text: '' }))

/** The order as its seller sees it. */
export const orderPage = (id: Id) => pageAddress('/pages/me/order_detail', { id, whose: 'seller' })

/** NaN for a text that is no number. */
export const typedFen = (yuan: string) => Number((Number(yuan) * 100).toPrecision(12))

export function toBody(sale: Sale, lines: PosLine[], attach?: string): OrderBody {
  const { remark, member } = sale
  const waived = typedFen(sale.smallChange)
  return {
    remark,
    logistics_type: 'none',
    type: 'shop_pos',
    items: lines.map(({ shopId, goodsId, specId, num }) => ({
      shop_id: shopId,
      goods_id: goodsId,
      spec_id: specId,
      num,
    })),
    guider_ids: sale.guides.map(({ userId }) => userId),
    ...(sale.waivesChange && { small_change_discount: Number.isNaN(waived) ? null : waived }),
    ...(member && { vip_user_id: member.userId, vip_user_name: member.vipName }),
    ...(lines.every(isService) && { category: 1 }),
    ...(attach && { attach }),
  }
}

export const findUnsupported = (preview: OrderPreview | undefined, line: PosLine) =>
  preview?.unsupported?.find(({ spec_id }) => isSameId(spec_id, line.specId))

/** What an amount has below one yuan, as it is typed; empty for whole yuan. */
export const smallChangeOf = (fen = 0) => (fen % 100 ? getYuan(fen % 100) : '')

export const ONLY_BELOW_A_YUAN = '抹零仅能抹角和分'

/** Why the money can't be collected yet. */
export function objectionTo({ lines, member, waivesChange, smallChange }: Sale, preview?: OrderPreview) {
  if (waivesChange && smallChange) {
    if (!testMoney(smallChange)) return '请输入正确的抹零金额'
    if (Number(smallChange) >= 1) return ONLY_BELOW_A_YUAN
    if (preview?.amt_goods && typedFen(smallChange) > preview.amt_goods) return '抹零金额不能大于商品金额'
  }
  if (!member && lines.some(isCardItem)) return '请选择会员'
}
