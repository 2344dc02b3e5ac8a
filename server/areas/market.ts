/*
 * Turns promotions into the market blocks that goods and cart lines carry and that the two detail
 * endpoints answer with. toMarketBlock builds the base from small converters for reductions,
 * settings and price lists, toLineMarket spreads the shopper's limits over it, and toMarketDetail
 * adds the offered goods on top. A later spread wins over an earlier key of the same name, so the
 * order of these layers matters. Each block is worked out anew from the shopper and the promotion.
 * Only the endpoints pass their answer through inCamel; the exported converters return keys with
 * underscores.
 */
import type {
  MarketActivity,
  MarketConfig,
  MarketReduction,
  MarketSpec,
  OfferedGoods,
} from '@/common/api/market'
import { type Area, endpoint, id, oneOf, optional, text } from '../endpoint'
import { inCamel } from '../keyCase'
import { stateOf } from '../model/activities'
import { findSpec, sellingShopId } from '../model/goods'
import {
  findPromotion,
  type Gift,
  limitsOf,
  type Promotion,
  promotions,
  type Tier,
} from '../model/promotions'
import type { Shopper } from '../model/purchases'
import { levelPrice } from '../model/usualPrice'
import { toHead, toSpecRecord } from './goods/specs'

/**
 * Milliseconds to whole seconds, rounded down, so 1999 becomes 1. An absent time stays undefined,
 * which lets callers pass optional dates straight in.
 */
const seconds = (time?: number) => time && Math.floor(time / 1000)

/**
 * Thresholds become object keys, so of two tiers with the same threshold only the later one would
 * survive.
 */
const byThreshold = <T>({ tiers }: Promotion, value: (tier: Tier) => T) =>
  Object.fromEntries(tiers.map((tier) => [tier.threshold, value(tier)]))

function toReduction(shopper: Shopper, promotion: Promotion): MarketReduction {
  // An entry without a price comes out at 0, so one converter serves both the gifts of a tier and
  // the swaps.
  const toEntry = ({ specId, count, price = 0 }: Gift & { price?: number }) => {
    return { goods_id: findSpec(shopper, specId).goods.id, spec_id: specId, num: count, price }
  }
  // Only for a package does the tier value go through levelPrice and so depend on the shopper.
  // Other types send it as it stands.
  const toValue = ({ value }: Tier) => (promotion.type === 'package' ? levelPrice(shopper, value) : value)
  // Either present_map or off_rate_map is sent, never both. A tier of a present without gifts
  // still gets its key, with an empty list.
  return {
    minus_type: promotion.measure === 'amount' ? 'AMT_DISCOUNT' : 'NUM_DISCOUNT',
    is_loop: promotion.loops ? 1 : 0,
    is_mix: promotion.distinct ? 1 : 0,
    max_limit: promotion.cap ?? 0,
    swap_goods: promotion.swaps?.map(toEntry),
    ...(promotion.type === 'present'
      ? { present_map: byThreshold(promotion, ({ gifts = [] }) => gifts.map(toEntry)) }
      : { off_rate_map: byThreshold(promotion, toValue) }),
  }
}

function toConfig(
  shopper: Shopper,
  { type, begin, end, window, deposit, ships, prices }: Promotion,
): MarketConfig | undefined {
  // The window is tested before the type, so a pre_sell promotion that has a window gets these
  // settings and not the ones below. The lowest price is picked first and then levelled once for
  // the shopper.
  if (window)
    return {
      trepeat_begin: seconds(window.begin),
      trepeat_end: seconds(window.end),
      trepeat_notice: stateOf(shopper, window) === 0,
      period: 1,
      min_price: levelPrice(shopper, Math.min(...Object.values(prices))),
    }
  // The promotion's own begin and end frame the first payment, the deposit's begin and end the
  // balance. Without a deposit pay_tern is 1 and the balance times stay undefined. A fixed
  // shipping date gives deliver_type 1, otherwise 2.
  if (type === 'pre_sell')
    return {
      pay_tern: deposit ? 2 : 1,
      full_pay_begin: seconds(begin),
      full_pay_end: seconds(end),
      balance_begin: seconds(deposit?.begin),
      balance_end: seconds(deposit?.end),
      deliver_type: ships?.on ? 1 : 2,
      deliver_time: seconds(ships?.on),
      deliver_days: ships?.withinDays,
    }
}

const toPriceList = (shopper: Shopper, { prices, deposit }: Promotion): MarketSpec[] =>
  Object.entries(prices).map(([specId, retail]) => {
    // The balance is taken from the levelled price and reduced by what the deposit counts for, not
    // by what it costs. With a price of 10000, an amount of 1000 and countsFor 2000, the balance
    // is 8000 and the buyer pays 9000 in all.
    const price = levelPrice(shopper, retail)
    return {
      spec_id: Number(specId),
      price,
      ...(deposit && {
        pre_deposit: deposit.amount,
        ratio_price: deposit.countsFor,
        balance_price: price - deposit.countsFor,
      }),
    }
  })

/** A promotion as the block of a goods. It doesn't tell what keeps the user out. */
export const toMarketBlock = (shopper: Shopper, promotion: Promotion): MarketActivity => ({
  market_id: promotion.id,
  market_type: promotion.type,
  market_state: stateOf(shopper, promotion),
  t_start: seconds(promotion.begin),
  t_end: seconds(promotion.end),
  threshold: promotion.window && { discount: promotion.percent },
  reduction: promotion.tiers.length ? toReduction(shopper, promotion) : undefined,
  market_config: toConfig(shopper, promotion),
  spec: toPriceList(shopper, promotion),
  role_type: promotion.role ?? 'all',
  level_name: promotion.levels ?? [],
  present_all: promotion.givesAll ? 1 : 0,
  auto_select: promotion.ticksFirstSwap ? 1 : 0,
})

/** As the block of a cart line, which tells what keeps the user out. */
export const toLineMarket = (shopper: Shopper, promotion: Promotion): MarketActivity => ({
  ...toMarketBlock(shopper, promotion),
  ...limitsOf(shopper, promotion),
})

function toOffered(
  shopper: Shopper,
  { specId, price }: Gift & { price?: number },
  shopId?: number,
): OfferedGoods {
  const { goods, spec } = findSpec(shopper, specId)
  // Resolved once and used for both the goods and its spec record, so the two name the same shop.
  const shop_id = sellingShopId(shopper, goods, shopId)
  return {
    goods_id: goods.id,
    shop_id,
    goods_name: goods.name,
    head: toHead(goods),
    goods_state: goods.isOnSale ? 1 : 0,
    id_required: goods.imported ? 1 : 0,
    spec: { ...toSpecRecord(shopper, goods, spec, shop_id), swap_price: price },
  }
}

function toMarketDetail(shopper: Shopper, promotion: Promotion, shopId?: number): MarketActivity {
  // The empty default covers tiers without gifts and promotions without swaps, which then give an
  // empty list.
  const offer = (gifts: Gift[] = []) => gifts.map((gift) => toOffered(shopper, gift, shopId))
  return {
    ...toLineMarket(shopper, promotion),
    present_goods_map:
      promotion.type === 'present' ? byThreshold(promotion, ({ gifts }) => offer(gifts)) : null,
    swap_goods: offer(promotion.swaps),
  }
}

const context = { shop_id: optional(id()), cart_type: optional(oneOf('default', 'purchase', 'reserve')) }

export const endpoints: Area = {
  'GET /api/goods/market/detail': endpoint({
    login: 'optional',
    params: { market_id: id(), ...context },
    answer: (call) =>
      inCamel(toMarketDetail(call, findPromotion(call, call.params.market_id), call.params.shop_id)),
  }),
  'GET /api/goods/market/batch_detail': endpoint({
    params: { market_list: text(/^\d+(,\d+)*$/), ...context },
    answer(call) {
      const ids = call.params.market_list.split(',').map(Number)
      // Filtering the promotions makes the answer follow their order, not that of the request. An
      // id given twice yields one block, and an unknown id is left out without an error.
      const found = promotions(call).filter(({ id }) => ids.includes(id))
      return found.map((promotion) => inCamel(toMarketDetail(call, promotion, call.params.shop_id)))
    },
  }),
}
