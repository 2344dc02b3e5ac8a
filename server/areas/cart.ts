import type { CartLine } from '@/common/api/cart'
import { type Area, endpoint, id, oneOf } from '../endpoint'
import type { Tenant } from '../tenants'
import { memory } from '../world'

export interface StoredLine extends CartLine {
  user_id: number
  cart_type: string
  /** 0: the ordinary cart. */
  policy_id: number
}

const cartTypes = oneOf('default', 'purchase', 'reserve')

/** At first the main user has a few goods in each of the company's carts. */
function firstLines({ people, goods, policies, config }: Tenant): StoredLine[] {
  const types = config.app?.purpose === 'dealer' ? ['purchase', 'reserve'] : ['default']
  const pools = [0, ...policies.map(({ policyId }) => policyId)]
  const carts = types.flatMap((cart_type) => pools.map((policy_id) => ({ cart_type, policy_id })))
  return carts.flatMap((cart, place) =>
    goods.slice(place, place + 3).map((record, index) => ({
      ...cart,
      id: (place + 1) * 100 + index,
      user_id: people[0]?.info.user_id ?? 0,
      goods_id: record.goods_id,
      shop_id: record.shop_id ?? 0,
      goods_name: record.goods_name,
      num: index + 1,
      head: record.head ?? [],
      spec: record.spec?.[0],
    })),
  )
}

export const carts = memory(firstLines)

const toLine = ({ user_id, cart_type, policy_id, ...line }: StoredLine): CartLine => line

export const endpoints: Area = {
  'GET /api/cart/goods/list': endpoint({
    params: { shop_id: id(), cart_type: cartTypes },
    answer: (call) =>
      carts(call)
        .filter(
          ({ user_id, cart_type, policy_id }) =>
            user_id === call.userId && cart_type === call.params.cart_type && !policy_id,
        )
        .map(toLine),
  }),
  'GET /api/policy/cart/list': endpoint({
    params: { shopId: id(), cartType: cartTypes, policyId: id() },
    answer: (call) =>
      carts(call)
        .filter(
          ({ user_id, cart_type, policy_id }) =>
            user_id === call.userId &&
            cart_type === call.params.cartType &&
            policy_id === call.params.policyId,
        )
        .map(toLine),
  }),
}
