/*
 * Builds the goods records that the goods and cart endpoints send. toRecord joins the goods' own
 * fields, its specs as priced for the selling shop, its sale terms and the offers that a View
 * allows; toGoodsRow trims that for lists, and toGoodsDetail adds what a goods page needs. Cart
 * lines take another path through toLineFields, which starts from a spec and lays the price and
 * stock of a standing activity over it. State 2 of an activity or promotion means that it has
 * ended.
 */
import type { CartLine } from '@/common/api/cart'
import type { GoodsRecord, SaleTerms } from '@/common/api/goods'
import { inSizes } from '../../media'
import { type Activity, activityOf, activityStock, activityUsage, stateOf } from '../../model/activities'
import { sum } from '../../model/amounts'
import { pathOf } from '../../model/categories'
import { now, timeText } from '../../model/clock'
import { favouritesOf } from '../../model/favourites'
import { findSpec, findUnit, type Goods, isSoldBy, openingOf, sellingShopId } from '../../model/goods'
import { standingActivity } from '../../model/prices'
import { promotionOf } from '../../model/promotions'
import { goodsUsage, isNewUser, type Shopper, salesOf } from '../../model/purchases'
import { toLineMarket, toMarketBlock } from '../market'
import { toActivityBlocks, toLimitFields } from './activityBlocks'
import { toChoices, toHead, toSpecRecord } from './specs'

/** How the user came to a goods. */
export interface View {
  /** The shop that sells it; none: the one that the user is in. */
  shopId?: number
  /** The listing that it is offered through, in place of its own activity and promotion. */
  resale?: Activity
  /** By a link of its share-group. */
  throughLink?: boolean
  /** It is to be taken into a shop, for which no offer to buyers counts. */
  isPicked?: boolean
}

/**
 * These terms are shared by goods records and cart lines. When an opening time is set, its title
 * keeps month to minute: "2024-05-01 10:00:00" becomes "05-01 10:00". Clock values are in
 * milliseconds and the tips in seconds; the countdown is rounded up, so 1500 ms left gives 2 and
 * it doesn't reach zero before the sale opens.
 */
function toSaleTerms(shopper: Shopper, goods: Goods): SaleTerms {
  const opening = openingOf(shopper, goods)
  return {
    goods_state: goods.isOnSale ? 1 : 0,
    feature: goods.isVirtual ? 'virtual' : 'practical',
    is_combined: goods.isCombined ? 1 : 0,
    limited_buy: Boolean(goods.soldElsewhere),
    limited_buy_msg: goods.soldElsewhere,
    id_required: goods.imported ? 1 : 0,
    payments: goods.imported ? ['globalStock'] : [],
    supplier_name: goods.imported?.supplier_name,
    ...toLimitFields(goodsUsage(shopper, goods)),
    regular_sale: opening
      ? {
          tips: {
            title: `${timeText(opening).slice(5, 16)} 开售`,
            next_begin_time: Math.floor(opening / 1000),
            next_count_down_sec: Math.ceil((opening - now(shopper)) / 1000),
          },
        }
      : null,
  }
}

function toOffers(
  shopper: Shopper,
  goods: Goods,
  shopId: number,
  { resale, throughLink, isPicked }: View,
): Partial<GoodsRecord> {
  // The order of these two exits matters. A resale listing replaces the goods' own activity and
  // promotion, so neither is looked up; a picked goods gets no offers at all.
  if (resale) return { market_id: resale.id }
  if (isPicked) return {}
  const activity = activityOf(shopper, goods.id, shopId)
  const blocks = activity && toActivityBlocks(shopper, activity, shopId, throughLink)
  const promotion = promotionOf(shopper, goods.id, shopId)
  // The crowd's id is repeated at the top level, beside the block that it comes from.
  return {
    ...blocks,
    crowd_id: blocks?.crowd?.crowd_id,
    common_market: promotion && toMarketBlock(shopper, promotion),
  }
}

function toRecord(shopper: Shopper, goods: Goods, view: View): GoodsRecord {
  // The shop is resolved once, and specs, the on-shelf check and offers all use the result.
  // Passing view.shopId on instead would break when it is absent.
  const shop_id = sellingShopId(shopper, goods, view.shopId)
  const { resale } = view
  const spec = goods.specs.map((one) => {
    const record = toSpecRecord(shopper, goods, one, shop_id)
    // A listing's price replaces both the price and the poster price, while profit and stock stay
    // the spec's own. The test is against undefined, so a listed price of 0 counts, and a spec
    // that the listing doesn't price keeps its usual one.
    const price = resale?.prices[one.id]
    return price === undefined ? record : { ...record, price, poster_price: price }
  })
  // The goods' own notice goes before the shop's "not on the shelf" message. Being sold elsewhere
  // also bars buying below, but its text travels in limited_buy_msg, not in buy_limit_msg.
  const notForSale = goods.onlyShown ?? (isSoldBy(shopper, shop_id, goods) ? undefined : '本店暂未上架')
  const isSold = !goods.soldElsewhere && !notForSale
  return {
    goods_id: goods.id,
    goods_name: goods.name,
    describe: goods.summary,
    head: toHead(goods),
    shop_id,
    company_id: shopper.tenant.companyId,
    customized_no: `YX${goods.id}`,
    cat_id: goods.categoryId,
    cat_name: pathOf(shopper, goods.categoryId).at(-1)?.name,
    tag_state: goods.tag ? 1 : 0,
    tag_code: goods.tag?.code,
    tag_name: goods.tag?.name,
    goods_type: goods.type ?? 'common',
    virtual_type: goods.services ? 3 : Number(!!goods.isVirtual),
    spec,
    price: spec[0]?.price,
    profit: spec[0]?.profit,
    n_available: sum(spec, ({ n_available = 0 }) => n_available),
    total_sales: salesOf(shopper, goods),
    allow_buy: isSold,
    allow_cart: isSold && !resale && !goods.isVirtual && goods.type !== 'free' && goods.type !== 'vip',
    buy_limit_msg: notForSale,
    policy_id: goods.poolId,
    stock_type: goods.stockType ?? 'all',
    ...toSaleTerms(shopper, goods),
    ...toOffers(shopper, goods, shop_id, view),
  }
}

/** A goods as a row of any list. Of what has ended, rows keep only a flash sale and a crowd funding. */
export function toGoodsRow(shopper: Shopper, goods: Goods, view: View = {}): GoodsRecord {
  const row = toRecord(shopper, goods, view)
  // Crowd is not among these keys, so an ended one stays in the row with state 2.
  for (const key of ['group', 'over_group', 'share', 'new_user_act'] as const)
    if (row[key]?.state === 2) delete row[key]
  // Rows give an ended flash sale state 3, whereas toGoodsDetail leaves it as it was built. Code
  // that reads both must expect either number.
  if (row.seckill?.state === 2) row.seckill.state = 3
  return row
}

export function toGoodsDetail(shopper: Shopper, goods: Goods, view: View = {}): GoodsRecord {
  // The order of the spreads decides who wins: imported fields override those of the record and
  // the choices, and the keys written out below override imported ones. A lesson without an
  // opening time is sent with un_lock_time -1.
  return {
    ...toRecord(shopper, goods, view),
    ...toChoices(shopper, goods, sellingShopId(shopper, goods, view.shopId)),
    ...goods.imported,
    mutex_goods_act: goods.limit?.sharedWith && toLimitFields(goodsUsage(shopper, goods)),
    display_type: goods.richText ? 'text' : 'image',
    content: goods.richText,
    detail: goods.detailPictures.map(inSizes),
    video: goods.video ? [goods.video] : [],
    contents: goods.lessons?.map(({ opensAt = -1, ...lesson }) => ({ ...lesson, un_lock_time: opensAt })),
    combined_goods_items: goods.services,
    logistics_fee: goods.freight,
    show_stock: !goods.isVirtual,
    is_own_goods: goods.shopId === shopper.tenant.shops[0]?.shop_id ? 0 : 1,
    is_collection: favouritesOf(shopper, shopper.userId).includes(goods.id) ? 1 : 0,
    new_user_flag: isNewUser(shopper),
  }
}

/** A cart line, but for its id and quantity. It has a flash sale's price; a promotion's is for the app to lay over. */
export function toLineFields(
  shopper: Shopper,
  specId: number,
  shopId: number,
  unitId?: number,
): Omit<CartLine, 'id' | 'num'> {
  const { goods, spec } = findSpec(shopper, specId)
  const unit = findUnit(goods, unitId)
  // Without a unit a line counts single pieces. With one, prices are multiplied by its pieces and
  // stock is divided by them.
  const pieces = unit?.pieces ?? 1
  const record = toSpecRecord(shopper, goods, spec, shopId, unit)
  const activity = standingActivity(shopper, goods.id, shopId)
  const usage = activity && activityUsage(shopper, activity)
  const promotion = promotionOf(shopper, goods.id, shopId)
  // Later spreads win, so an activity's limits replace those of the goods, and its price and stock
  // replace the record's. With an activity price of 30, a unit of 6 pieces and 20 pieces in stock,
  // the line costs 180 and 3 units are available, as a part of a unit can't be sold. A spec that
  // the activity doesn't price falls back to its own price. A promotion that has ended gives null.
  return {
    goods_id: goods.id,
    goods_name: goods.name,
    shop_id: shopId,
    head: toHead(goods),
    spec_id: specId,
    ...toSaleTerms(shopper, goods),
    ...(usage && toLimitFields(usage)),
    spec: {
      ...record,
      ...(unit && { spec_name: `${spec.name};${unit.name}` }),
      ...(activity && {
        price: (activity.prices[specId] ?? spec.price) * pieces,
        n_available: Math.floor(activityStock(shopper, activity, specId, shopId) / pieces),
      }),
    },
    buy_unit: unit && { unit_id: unit.id, unit_num: unit.pieces },
    common_market: promotion && stateOf(shopper, promotion) < 2 ? toLineMarket(shopper, promotion) : null,
  }
}
