/*
 * Words the facts of a goods for display: cross-border origin and tax, freight, sales and stock,
 * pre-sale terms, and the contents of a card. Parts that are missing are dropped before joining or
 * listing, so no empty piece or stray separator shows.
 */
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import type { DetailSettings, GoodsRecord } from '@/common/api/goods'
import type { MarketConfig } from '@/common/api/market'
import { isOff } from '@/common/method/record'

const DELIVERIES = { bonded_area: '保税仓发货', hongkong: '香港直邮', oversea: '海外直邮' }

function getTaxText({ price_type, rate = 0 }: GoodsRecord): string {
  if (price_type === 'whole_price') return '包邮包税'
  // Rounding to 12 digits removes floating-point noise: 0.07 * 100 is 7.000000000000001 and
  // becomes 7.
  return price_type === 'list_price' ? `税率${Number((rate * 100).toPrecision(12))}%` : ''
}

export function getCrossBorderText(goods: GoodsRecord): string {
  const delivery = goods.trade_type && DELIVERIES[goods.trade_type]
  if (!delivery) return ''
  const origin = goods.country && `品牌来自${goods.country}`
  return ['跨境商品', origin, delivery, getTaxText(goods)].filter(Boolean).join('·')
}

/** Freight, sales and stock, as far as they are told. */
export function getSaleFacts(goods: GoodsDetail, { logistics, hideAvailable }: DetailSettings): string[] {
  const { share, total_sales } = goods
  // A goods with a share takes its stock from `_n_available`, and its sales are left out below.
  const stock = (share ? goods._n_available : goods.n_available) ?? 0
  return [
    goods.feature !== 'virtual' && (logistics || goods._logistics_fee),
    !share && !!total_sales && `销量：${total_sales}`,
    stock > 0 && !hideAvailable && !isOff(goods.show_stock) && `仅剩${stock}件`,
  ].flatMap((fact) => fact || [])
}

function getDeliveryText(config: MarketConfig): string {
  const { deliver_type, deliver_time, deliver_days, pay_tern } = config
  if (deliver_type === 1 && deliver_time) return `预计发货时间${config._deliver_time}`
  if (!deliver_type || !deliver_days) return ''
  // Type 2 promises "within", other types "after": type 2 with 3 days and `pay_tern` 2 gives
  // "付尾款后3天内发货". Type 1 gets here only without a `deliver_time`.
  return `付${pay_tern === 2 ? '尾' : ''}款后${deliver_days}天${deliver_type === 2 ? '内' : '后'}发货`
}

/** When the balance of a pre-sale is due, and when it ships. */
export function getPreSellLines(config: MarketConfig): string[] {
  const hasBalance = config.pay_tern === 2 && config.balance_begin && config.balance_end
  const balance = hasBalance ? `支付尾款时间: ${config._balance_begin}~${config._balance_end}` : ''
  return [balance, getDeliveryText(config)].filter(Boolean)
}

/** The services on a card goods, one a spec. */
export function getCardItems({ combined_goods_items }: GoodsRecord) {
  return (combined_goods_items ?? []).flatMap(({ image, name, spec_list }) =>
    (spec_list ?? [])
      .filter(({ num }) => num !== 0)
      .map(({ price, num, name: specName }) => ({ image, name, price, num, specName })),
  )
}
