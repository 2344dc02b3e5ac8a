/*
 * Lists goods picked out by something beyond the plain catalogue filter: a resale listing, an
 * over_group activity, or a store card that can pay for them. Each list begins with filterGoods,
 * drops what doesn't qualify and only then pages, so totals match what can be shown.
 */
import {
  type Area,
  type Call,
  endpoint,
  id,
  optional,
  Paged,
  paged,
  paging,
  text,
  type Values,
} from '../../endpoint'
import { type ActivityKind, activitiesOfKind, stateOf } from '../../model/activities'
import { cards, findCard, paysFor } from '../storeCard/cards'
import { filterGoods, goodsFilter } from './catalogue'
import { toGoodsRow } from './records'

const params = { ...paging, ...goodsFilter }

/** The goods that a filter leaves and that have an activity of one kind in one of these states. */
function offeredIn(call: Call<Values<typeof params>>, kind: ActivityKind, states: number[]) {
  // Activities are narrowed by state first, so a goods whose only activity is in another state
  // finds none below and yields no row.
  const open = activitiesOfKind(call, kind).filter((one) => states.includes(stateOf(call, one)))
  const rows = filterGoods(call, call.params).flatMap((goods) => {
    const activity = open.find(({ goodsId }) => goodsId === goods.id)
    // Only a resale activity goes into the view, where its prices replace the goods' own. For
    // another kind, toGoodsRow looks up the activity itself.
    const view = { shopId: call.params.shop_id, resale: kind === 'resale' ? activity : undefined }
    return activity ? [toGoodsRow(call, goods, view)] : []
  })
  return paged(rows, call.params)
}

/**
 * The card list takes the goods' name as goodsName and accepts no shop or shown state, so those
 * three are dropped and the rest of the filter is kept.
 */
const { shop_id: _shop, goods_name: _name, is_shows: _shown, ...cardFilter } = params

export const endpoints: Area = {
  'GET /api/goods/resale/list': endpoint({
    login: 'optional',
    params,
    answer: (call) => offeredIn(call, 'resale', [1]),
  }),
  'GET /api/over/goods/list': endpoint({
    login: 'optional',
    params,
    answer: (call) => offeredIn(call, 'over_group', [0, 1]),
  }),
  'GET /api/store/card/card/goods/list': endpoint({
    login: 'optional',
    params: { ...cardFilter, cardId: id(), goodsName: optional(text()) },
    answer(call) {
      const { cardId, goodsName } = call.params
      const card = findCard(cards(call), cardId)
      // The name is handed over under the key that filterGoods knows. Free goods are left out even
      // if the card would cover them.
      const payable = filterGoods(call, { ...call.params, goods_name: goodsName }).filter(
        ({ id, type }) => type !== 'free' && paysFor(card, id),
      )
      const { data, total } = paged(payable, call.params)
      return new Paged(
        data.map((goods) => toGoodsRow(call, goods)),
        total,
      )
    },
  }),
}
