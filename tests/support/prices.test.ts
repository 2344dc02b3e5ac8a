/*
 * Compares the prices that the app shows with what the dev server charges, for each tenant's
 * sample goods. Each item is loaded as from a list, and each spec and unit is turned into terms as
 * the chooser would. Where its buttons allow, the item is then priced by buying at once and by
 * going through the cart. The loop runs in sequence on one server and one cart, so the cart has to
 * be emptied between rounds.
 */
import { expect, test } from 'vitest'
import { linesAmount } from '@/areas/cart/amount'
import { cartCalls } from '@/areas/cart/cartCalls'
import { chooserButtons } from '@/areas/goods/chooser/buttons'
import { toCheckoutLine } from '@/areas/goods/chooser/checkoutLine'
import { openChoice } from '@/areas/goods/chooser/choice'
import { levelRuleFor, type Occasion, objectionTo, type Terms, termsOf } from '@/areas/goods/chooser/terms'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { lacksMarketDetail, loadMarketDetail } from '@/areas/goods/marketDetail'
import type { CheckoutLine } from '@/common/api/cart'
import { getFen } from '@/common/filters/money'
import { cartFilter } from '@/common/market'
import { policyHeader } from '@/common/policyHeader'
import type { Services } from '@/common/services'
import { type BuyingPlace, placeOf } from '@/common/store/buyingPlace'
import { toCheckoutLines } from '@/pages/cart/cart/checkoutLines'
import { getOrderObj } from '@/pages/cart/checkout/body'
import { orderTypeOf } from '@/pages/cart/checkout/kind'
import { rowsAmount } from '@/pages/cart/checkout/lines'
import type { Order } from '@/pages/cart/checkout/order'
import { renewRowPrices } from '@/pages/cart/checkout/rowPrices'
import { tenants } from '../../server/tenants'
import { SAMPLES } from '../../server/tenants/catalogue/samples'
import { createDevServer } from './devServer'
import { freshServices } from './services'

/** The goods that is sold by an activity names it in its link, as the lists do. */
const LINKS = { group_id: SAMPLES.group, crowd_id: SAMPLES.crowd, gb_id: SAMPLES.share }

/**
 * Ids are built from the company's number. For company 300, goods 3105 is sample 105; if that were
 * the group sample, the query would also carry group_id 405. Market details are fetched only when
 * the goods came without them, and are merged into a copy.
 */
async function loadGoods(services: Services, goods_id: number, first: number) {
  const sample = goods_id - first * 10
  const [link] = Object.entries(LINKS).filter(([, one]) => one === sample)
  const query = { goods_id, ...(link && { [link[0]]: first + sample }) }
  const goods = await getGoodsDetail(query, services).promise()
  return lacksMarketDetail(goods)
    ? { ...goods, common_market: await loadMarketDetail(services, goods) }
    : goods
}

/** Two of each spec in each of its units, or as few as may be bought. */
function choicesOf(goods: GoodsDetail, occasion: Occasion) {
  // Goods without units still get one round for each spec, with the unit undefined. Two specs in
  // three units give six choices.
  const units = goods.unit_list?.length ? goods.unit_list : [undefined]
  return goods.spec.flatMap(({ spec_id }) =>
    units.map((unit) => {
      const opening = { spec_id, unit_id: unit?.unit_id }
      const choice = openChoice(goods, opening, undefined, (shown) => levelRuleFor(shown, occasion).num)
      // Raises the number to two, so that an error in multiplying shows, but keeps a higher
      // minimum: 1 becomes 2, and 5 stays 5. If the limit is below that, as with one per buyer,
      // the opening number is used.
      const two = termsOf({ ...choice, num: Math.max(choice.num, 2) }, occasion)
      return two.inputMax < two.num ? termsOf(choice, occasion) : two
    }),
  )
}

/** What the checkout is told: the goods' sum above its bill, and what is paid without freight. */
async function price(
  { $ajax, store }: Services,
  lines: CheckoutLine[],
  source: string,
  { cart_type: cartType, policyId }: BuyingPlace,
) {
  const purchase = { lines, cartType, typeMap: store.mine.order?.typeMap }
  const isVirtual = lines[0]?.feature === 'virtual'
  // Holds just the parts of an order needed for the request. The cast silences the compiler, so a
  // field that getOrderObj newly reads must be added here by hand.
  const order = {
    purchase,
    choice: { source, phone: '13800138001', points: 0 },
    delivery: { logistics_type: isVirtual ? 'none' : 'express', isVirtual },
    type: orderTypeOf(purchase),
    result: {},
  } as unknown as Order
  const { data } = await $ajax(
    cartType === 'reserve' ? '/api/reserve/preview' : '/api/order/preview',
    getOrderObj(order, { queryVal: store.queryVal, shareCode: null }) ?? {
      items: [],
      logistics_type: 'none',
    },
    { type: 'post', isJson: true, noAlert: true, header: policyHeader(policyId) },
  ).promise()
  // Also fails when there is no data at all, since undefined is not an empty list. The missing
  // amounts allowed for below thus can't hide an empty answer.
  expect(data?.unsupported).toEqual([])
  return { goods: data?.amt_goods, paid: (data?.amt_total ?? 0) - (data?.amt_logistics ?? 0) }
}

/** Its tiers, or a deposit that counts for more, take something off the sum. */
const isReducedLater = ({ goods: { common_market: market } }: Terms) =>
  !!market?.reduction || market?.market_config?.pay_tern === 2

// The name of each test shows the tenant's code. The first price that differs ends the test for
// that tenant.
test.each(tenants)(
  'what $code shows in the chooser and the cart is what it takes',
  async ({ code, companyId, goods }) => {
    const { services } = freshServices({
      token: 'dev-login',
      config: { header_platform: code },
      modules: { http: createDevServer() },
    })
    const { store, warehouse } = services
    store.followLink({})
    await Promise.all([store.getProfile(), store.getShop(), store.getHomeConfig()])
    // Only dealers need these two, and they must be there before placeOf and the terms are worked
    // out.
    if (store.companyType === 'dealer') await Promise.all([warehouse.getAgent(), warehouse.getPolicyList()])
    const calls = cartCalls(services)
    const emptyCart = async () => calls.remove((await store.getCartList(true)).map(({ id }) => id))
    // Lines left from the start would be added to the first sums.
    await emptyCart()

    // For company 300 this takes the goods on sale with ids from 3100 on, the same offset that
    // loadGoods works with.
    const samples = goods.filter(({ id, isOnSale }) => isOnSale && id >= companyId * 10 + 100)
    for (const { id, name } of samples) {
      const loaded = await loadGoods(services, id, companyId)
      const place = placeOf(loaded, services)
      const occasion = { companyType: store.companyType, level: store.level, policyId: place.policyId }
      for (const terms of choicesOf(loaded, occasion)) {
        const { currentSpec: spec, num } = terms
        // What isn't on sale yet can wait in the cart, but has no price at the checkout.
        if (!spec || terms.goods.regular_sale?.tips || objectionTo(terms, store)) continue
        // Converted before multiplying, so decimals don't add up to rounding errors. If getFen
        // gives 1990 for one, two show 3980.
        const shown = Number(getFen(spec._price)) * num
        // Stands on both sides of each comparison, so that a failure names the goods, the spec and
        // the number.
        const what = `${num} ${name} ${spec.spec_name}`
        // Buttons that are dimmed are left out, so a way that is closed to the user is not priced.
        const kinds = chooserButtons(terms, {}).flatMap(({ kind, isDim }) => (isDim ? [] : kind))

        // The rows must add up to the server's sum for the goods, and asking for the prices again
        // must report no change. What was shown must equal what is paid, except where something is
        // taken off later.
        if (kinds.includes('buy')) {
          const lines = [toCheckoutLine(terms, spec, store)]
          const asked = await price(services, lines, '', place)
          expect([what, rowsAmount(lines)]).toEqual([what, asked.goods])
          expect([what, await renewRowPrices(services, lines)]).toEqual([what, false])
          if (!isReducedLater(terms)) expect([what, shown]).toEqual([what, asked.paid])
        }
        if (kinds.includes('cart')) {
          const unit_id = spec.buy_unit?.unit_id
          const choice = { shop_id: terms.goods.shop_id, goods_id: id, spec_id: spec.spec_id, num, unit_id }
          await calls.add(choice, terms.goods)
          // The cart of another pool holds lines from the start.
          const lines = cartFilter(await store.getCartList(true)).filter(({ goods_id }) => goods_id === id)
          // The cart is compared with the shown price even for goods that are reduced later, as
          // this sum comes before the checkout's bill.
          expect([what, linesAmount(lines)]).toEqual([what, shown])
          const settled = toCheckoutLines(lines, { states: {}, details: new Map() }, store.cart_type)
          const asked = await price(services, settled, 'cart', placeOf({}, services))
          expect([what, rowsAmount(settled)]).toEqual([what, asked.goods])
          expect([what, await renewRowPrices(services, settled)]).toEqual([what, false])
          // The lines are picked by goods only, so another spec or unit of the same goods would be
          // counted in the next round.
          await emptyCart()
        }
      }
    }
  },
)
