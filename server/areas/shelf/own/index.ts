/*
 * Lets a shop make goods of its own and edit their form, delivery and commission. Adding and
 * updating both go through `save`, which gets every check of the form done before it writes.
 * `getDetailToUpdate` fills the same form from a saved goods, except that its stock numbers are
 * totals while those sent back are changes. Delivery is held per shop, so it can also be set for
 * goods that belong to the company.
 */
import {
  type Area,
  endpoint,
  id,
  listOf,
  number,
  oneOf,
  optional,
  Refusal,
  record,
  text,
  type Values,
} from '../../../endpoint'
import { categories, pathOf } from '../../../model/categories'
import { allGoods, type Goods } from '../../../model/goods'
import { nextId } from '../../../model/ids'
import type { Shopper } from '../../../model/purchases'
import type { Place } from '../../../world'
import { findInShop } from '../goods'
import { workingShop } from '../records'
import { deliveryFields, setDelivery, toDelivery } from './delivery'
import { findSpecOf, picture, readSpecs, setSpecs, specRow, toSpecRows, withCommission } from './specs'

const MOST_PICTURES = 9

/**
 * What adding and updating have in common; `goodsId` is optional in one and required in the other.
 * The `s` flag lets a name contain line breaks.
 */
const fields = {
  goodsName: text(/^.{1,60}$/s),
  feature: oneOf('practical', 'virtual'),
  catId: id(),
  detailImage: listOf(picture),
  specList: listOf(specRow),
  specProperty: listOf(
    record({ name: text(), tag: text(), options: listOf(record({ option: text(), tag: text() })) }),
  ),
  ...deliveryFields,
}

function findOwn(call: Shopper, goodsId: number): Goods {
  const { shop_id } = workingShop(call)
  const goods = findInShop(call, shop_id, goodsId)
  // The company's goods are on these shelves too and pass `findInShop`, so the owner has to be
  // compared as well.
  if (goods.shopId !== shop_id) throw new Refusal(403, '只能修改自建商品')
  return goods
}

/** Checks the form against the goods as it stands, and changes nothing. */
function readForm(place: Place, goods: Goods, form: Values<typeof fields>) {
  // Keeps the order sent, which matters because the first HEAD picture becomes the cover.
  const ofType = (type: string) => form.detailImage.flatMap((one) => (one.type === type ? one.img : []))
  const [pictures, detailPictures] = [ofType('HEAD'), ofType('DETAIL')]
  if (!pictures[0]) throw new Refusal(400, '请上传商品图片')
  // The limit holds for each kind by itself: nine of both pass, ten of either do not.
  if (Math.max(pictures.length, detailPictures.length) > MOST_PICTURES) throw new Refusal(400, '图片过多')
  if (!categories(place).some((category) => category.id === form.catId))
    throw new Refusal(404, '商品分类不存在')
  // `isVirtual` may be undefined, hence the `!!`. A new goods takes it from the same form, so this
  // can only refuse an update.
  if (!!goods.isVirtual !== (form.feature === 'virtual')) throw new Refusal(1, '商品形态不能修改')
  if (!(goods.isVirtual || form.logisticsExpress || form.logisticsStore || form.logisticsSelfTake))
    throw new Refusal(400, '请设置配送方式')
  // `readSpecs` may still refuse here, which is fine as nothing is written yet. It gets the cover
  // for specs without a picture. Only the name of the first property is kept.
  return {
    specs: readSpecs(place, goods, form.specList, pictures[0]),
    traits: {
      name: form.goodsName,
      categoryId: form.catId,
      pictures,
      detailPictures,
      properties: [form.specProperty[0]?.name ?? '规格'],
    } satisfies Partial<Goods>,
  }
}

/** Whatever refuses does so before anything has changed. */
function save(place: Place, goods: Goods, form: Values<typeof fields>) {
  const { specs, traits } = readForm(place, goods, form)
  // The last step meant to refuse: it checks the templates before it stores the carriage, and the
  // writes below rely on that.
  setDelivery(place, goods.shopId, goods, form)
  Object.assign(goods, traits)
  // A new goods joins the list only now, so a refused form leaves no half-made goods behind.
  if (!allGoods(place).includes(goods)) allGoods(place).push(goods)
  // The specs are kept out of `traits` because `setSpecs` must still see the old ones to find
  // those left out.
  setSpecs(place, goods, specs)
}

export const endpoints: Area = {
  'GET /api/shop/goods/getDetailToUpdate': endpoint({
    params: { goodsId: id() },
    answer(call) {
      const { shop_id } = workingShop(call)
      const goods = findInShop(call, shop_id, call.params.goodsId)
      // The tag goes by position, as in the `propertyTagList` of `toSpecRows`, and so ties a row
      // to its option: the third spec is `1.3` in both.
      const options = goods.specs.map(({ name }, index) => ({ option: name, tag: `1.${index + 1}` }))
      return {
        goodsId: goods.id,
        goodsName: goods.name,
        feature: goods.isVirtual ? 'virtual' : 'practical',
        catId: goods.categoryId,
        catName: pathOf(call, goods.categoryId).at(-1)?.name,
        headImage: goods.pictures.map((img) => ({ img, type: 'HEAD' as const })),
        detailImage: goods.detailPictures.map((img) => ({ img, type: 'DETAIL' as const })),
        specList: toSpecRows(call, goods),
        specProperty: [{ name: goods.properties?.[0] ?? '规格', tag: '1', options }],
        ...toDelivery(call, shop_id, goods),
      }
    },
  }),
  'POST /api/shop/goods/add': endpoint({
    params: { ...fields, goodsId: optional(id()) },
    answer(call) {
      // The empty name, category, pictures and specs are only there for the type; `save` fills
      // them from the form or refuses.
      const blank: Goods = {
        id: nextId(call),
        shopId: workingShop(call).shop_id,
        categoryId: 0,
        name: '',
        summary: '',
        pictures: [],
        detailPictures: [],
        specs: [],
        freight: 0,
        soldBefore: 0,
        isOnSale: true,
        isVirtual: call.params.feature === 'virtual',
        isFresh: true,
      }
      save(call, blank, call.params)
    },
  }),
  'POST /api/shop/goods/updateShopGoods': endpoint({
    params: { ...fields, goodsId: id() },
    answer: (call) => save(call, findOwn(call, call.params.goodsId), call.params),
  }),
  'POST /api/shop/goods/updateLogistics': endpoint({
    params: { ...deliveryFields, goodsId: id() },
    answer(call) {
      const { shop_id } = workingShop(call)
      // `findInShop` rather than `findOwn`, so the company's goods on these shelves are accepted.
      setDelivery(call, shop_id, findInShop(call, shop_id, call.params.goodsId), call.params)
    },
  }),
  'POST /api/shop/goods/updateGoodsSet': endpoint({
    params: {
      goodsId: id(),
      specSet: listOf(
        record({ specId: id(), price: number(0), profitType: oneOf(0, 1), profitValue: number(0) }),
      ),
    },
    answer(call) {
      const goods = findOwn(call, call.params.goodsId)
      // Every spec is found and checked before the assignment below, so one bad entry leaves them
      // all as they were. The commission is worked out from the price the spec already has.
      const changed = call.params.specSet.map(({ specId, profitType, profitValue }) =>
        withCommission(findSpecOf(goods, specId), profitType, profitValue),
      )
      // `withCommission` may return a copy, so the results are put in place by id. Specs not named
      // stay as they are, and if an id is sent twice the first entry counts.
      goods.specs = goods.specs.map((spec) => changed.find((one) => one.id === spec.id) ?? spec)
    },
  }),
}
