/*
 * Lets a shop's owner put goods on or off that shop's shelves, provided the shop's config grants
 * it.
 */
import { type Area, endpoint, id, listOf, oneOf, Refusal } from '../../endpoint'
import { findGoods, isInShop, shelvedOff } from '../../model/goods'
import { findOwnShop } from '../../model/shops'

export const endpoints: Area = {
  'POST /api/shop/goods/update_shelves': endpoint({
    params: { goodsIds: listOf(id()), type: oneOf('on', 'off') },
    answer(call) {
      const { goodsIds, type } = call.params
      const shop = findOwnShop(call)
      if (!shop?.config?.modify_shelves) throw new Refusal(403, '没有权限')
      // All the goods are checked before the first one changes, so one foreign id leaves the
      // shelves as they were.
      if (!goodsIds.every((goodsId) => isInShop(call, shop.shop_id, findGoods(call, goodsId))))
        throw new Refusal(1, '商品不在店铺中')
      const off = shelvedOff(call).get(shop.shop_id)
      // The set holds what is off the shelves, so 'on' deletes from it; repeating either call
      // changes nothing.
      for (const goodsId of goodsIds) off?.[type === 'off' ? 'add' : 'delete'](goodsId)
    },
  }),
}
