/*
 * Follows a goods that a shop makes itself through editing, refusals, commission and sale, by
 * calling the endpoints as a user would. `withOwnGoods` opens a place, adds a goods with two specs
 * as user 1004 and returns the means to read and update it. The results are checked both in the
 * answers and in the model.
 */
import { expect, it } from 'vitest'
import type { OwnGoodsForm, SpecRow } from '@/common/api/shelf/own'
import { categories } from '../../../model/categories'
import { allGoods, findSpec, findSpecOnSale } from '../../../model/goods'
import { findOrder } from '../../../model/orders'
import { openPlace, refusalOf } from '../../../model/testing'
import { digest } from '../../../passwords'
import { callAs } from '../../../testing'
import { earlierReviews } from '../../review/earlier'

/**
 * Without a specId `num` is the opening stock of a new spec; with one it is a change to the stock
 * there is.
 */
const row = (specName: string, num: number, specId?: number): SpecRow => ({
  specId,
  specName,
  price: 1990,
  imageList: [],
  propertyTagList: [],
  stockList: [{ stockType: 'local', num }],
})

function withOwnGoods() {
  const user = { ...openPlace(), userId: 1004 }
  const form: OwnGoodsForm = {
    goodsId: '',
    goodsName: '桂花糕',
    feature: 'practical',
    catId: categories(user)[0]?.id ?? 0,
    detailImage: [{ img: 'a', type: 'HEAD' }],
    specList: [row('大', 10), row('小', 5)],
    specProperty: [],
    logisticsExpress: 0,
    logisticsStore: 0,
    logisticsSelfTake: 1,
    expressTplId: '',
    shopTplId: '',
  }
  callAs(user, 'POST /api/shop/goods/add', form)
  // `save` pushes a new goods to the end of the list, so the last one is the one just added.
  const goodsId = allGoods(user).at(-1)?.id ?? 0
  const detail = () => callAs(user, 'GET /api/shop/goods/getDetailToUpdate', { goodsId })
  const [large = 0, small = 0] = detail().specList?.map(({ specId }) => specId) ?? []
  // The change is laid over the form as first sent. Its rows carry no specId, so an update that
  // goes through without its own `specList` would replace both specs with new ones. Gives
  // undefined when nothing was refused.
  const update = (change: Partial<OwnGoodsForm>) =>
    refusalOf(() => callAs(user, 'POST /api/shop/goods/updateShopGoods', { ...form, goodsId, ...change }))
  return { user, goodsId, detail, update, large, small }
}

it('changes stock by what is sent, and sells a deleted spec no more', () => {
  const { user, detail, update, large, small } = withOwnGoods()
  // Takes 3 from the 10 of the first spec, adds a new one with 2, and drops the second by leaving
  // it out.
  expect(update({ specList: [row('大', -3, large), row('中', 2)] })).toBeUndefined()
  expect(detail().specList?.map(({ stockList }) => stockList[0]?.num)).toEqual([7, 2])
  expect(refusalOf(() => findSpecOnSale(user, small))).toBe('桂花糕已下架')
  // `setSpecs` moves a dropped spec to `formerSpecs`, and it can still be looked up after its sale
  // has ended.
  expect(findSpec(user, small).spec.name).toBe('小')
})

it('has no reviews from before it was made', () => {
  const { user } = withOwnGoods()
  const made = allGoods(user).slice(-1)
  // How many a goods has follows from its id.
  const reviews = made.flatMap((goods) => [0, 1].flatMap((id) => earlierReviews(user, { ...goods, id })))
  expect(reviews).toEqual([])
})

it('changes nothing when it refuses', () => {
  const { user, detail, update, large } = withOwnGoods()
  const before = detail()
  // 10 - 11 is below zero. The new name is sent along to show that it is not kept either.
  expect(update({ goodsName: '新', specList: [row('大', -11, large)] })).toBe('大库存不足')
  // This form passes `readForm` and is refused only by `setDelivery`, so it shows that nothing is
  // written between the two.
  expect(update({ goodsName: '新', expressTplId: 1 })).toBe('运费模板不存在')
  expect(update({ goodsId: allGoods(user)[0]?.id })).toBe('只能修改自建商品')
  expect(detail()).toEqual(before)
})

it('pays a ratio of the price as commission', () => {
  const { user, goodsId, large } = withOwnGoods()
  const specSet = [{ specId: large, price: 1990, profitType: 0 as const, profitValue: 1250 }]
  callAs(user, 'POST /api/shop/goods/updateGoodsSet', { goodsId, specSet })
  // 1990 × 1250 / 10000 is 248.75, and the fraction is dropped.
  expect(findSpec(user, large).spec.profit).toBe(248)
})

it("sells at its price with its template's freight, and only in its ways", () => {
  const { user, goodsId, update, large } = withOwnGoods()
  const buyer = { ...user, userId: 1001 }
  const items = [{ goods_id: goodsId, spec_id: large, num: 1, shop_id: 1002 }]
  const order = { items, logistics_type: 'express', addr_id: 301 } as const
  const byBalance = { payment: 'balance', payment_detail: 'balance', pay_password: digest('123456') }
  const buy = () => callAs(buyer, 'POST /api/order/create', { ...order, ...byBalance })
  // The goods was added with self-taking alone, so an order by express is refused.
  expect(refusalOf(buy)).toBe('桂花糕不支持此配送方式')
  // A `num` of 0 leaves the stock at 10, while the weight and the template give the freight
  // something to work on.
  update({ specList: [{ ...row('大', 0, large), weight: 1500 }], logisticsExpress: 1, expressTplId: 100202 })
  // One piece at 1990, and 600 + 200 of freight for a weight of 1500, make 2790.
  expect(findOrder(user, Number(buy().order_id)).total).toBe(1990 + 600 + 200)
})
