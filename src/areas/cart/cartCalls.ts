import { POST_UNMASKED } from '@/common/ajax/options'
import type { RequestManner } from '@/common/ajax/types'
import type { Id } from '@/common/api'
import type { CartChange, CartChoice, CartLine } from '@/common/api/cart'
import type { Services } from '@/common/services'
import { choosePlace, placeOf, type SoldAt } from '@/common/store/buyingPlace'

/** Begins the tracking record of pieces that were put into the cart. */
export const ADDED_TO_CART = { ct: 'goods', dt: 'shoppingcart', et: 'cart', action: 'add' }

const POOLED = { type: 'post', transferParam: 'camel', transfer: 'lower' } as const

const dataOf = async (request: { promise(): Promise<{ data: CartChange | null }> }) =>
  (await request.promise()).data

/**
 * What changes the cart in use on the server: that of the cart type, or of the chosen pool. The store's lines
 * are the caller's to bring up to date.
 */
export function cartCalls(services: Services) {
  const { $ajax, store, warehouse } = services

  function addTo(id: Id, num: number) {
    const params = { id, num, cart_type: store.cart_type }
    const policyId = warehouse.policy?.policyId
    return dataOf(
      policyId
        ? $ajax('/api/policy/cart/update', { ...params, policyId }, POOLED)
        : $ajax('/api/cart/goods/update', params, POST_UNMASKED),
    )
  }

  return {
    /**
     * Puts a goods into the cart of the pool and stock in which it is sold; from then on, that is the one in use.
     * The pools may not have been asked for yet. The other calls act on a cart that has come.
     */
    async add(choice: CartChoice, goods: SoldAt, manner?: RequestManner) {
      await warehouse.requirePolicy({ tells: !manner?.noAlert })
      const place = placeOf(goods, services)
      const { policyId, cart_type } = place
      const params = { ...choice, cart_type }
      const added = await dataOf(
        policyId
          ? $ajax('/api/policy/cart/add', { ...params, policyId }, { ...manner, ...POOLED })
          : $ajax('/api/cart/goods/add', params, { ...manner, ...POST_UNMASKED }),
      )
      choosePlace(place, services)
      return added
    },
    /** The server is told the difference. If another device has changed the quantity, the rest of it follows. */
    async update({ id, num: before }: Pick<CartLine, 'id' | 'num'>, num: number) {
      const updated = await addTo(id, num - before)
      if (!updated?.num || updated.num === num) return updated
      const lines = await store.getCartList(true)
      const held = lines._failure ? undefined : lines.find((line) => line.id === id)
      return held && held.num !== num ? addTo(id, num - held.num) : updated
    },
    /** Gives a line another spec, unit or quantity. */
    change(id: Id, choice: CartChoice) {
      const params = { ...choice, cart_id: id, cart_type: store.cart_type }
      const policyId = warehouse.policy?.policyId
      return dataOf(
        policyId
          ? $ajax('/api/policy/cart/change', { ...params, id, policyId }, POOLED)
          : $ajax('/api/cart/goods/change', params, { ...POST_UNMASKED, isJson: true }),
      )
    },
    async remove(lineIds: Id[], manner?: RequestManner) {
      const ids = lineIds.join()
      const policyId = warehouse.policy?.policyId
      await (policyId
        ? $ajax('/api/policy/cart/remove', { ids, policyId }, { ...manner, ...POOLED })
        : $ajax('/api/cart/goods/remove', { ids }, { ...manner, ...POST_UNMASKED })
      ).promise()
    },
    async empty(shop_id: Id) {
      const params = { shop_id, cart_type: store.cart_type }
      const policyId = warehouse.policy?.policyId
      await (policyId
        ? $ajax('/api/policy/cart/empty', { ...params, policyId }, POOLED)
        : $ajax('/api/cart/empty', params, POST_UNMASKED)
      ).promise()
    },
  }
}
