import { keepInCart } from '../../model/carts'
import { allGoods } from '../../model/goods'
import { currentShop } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { SAMPLES, type Sample } from '../../tenants/catalogue/samples'

/** Every promotion, every problem of a line, and one that is no longer sold: a count, and which spec. */
const SHOWCASE: [Sample, count: number, spec?: number][] = [
  ['present', 1],
  ['swap', 2],
  ['rebate', 1],
  ['rebate2', 1],
  ['rebateLoop', 3],
  ['discount', 1],
  ['presentLoop', 2],
  ['package', 2],
  ['packageAny', 3],
  ['period', 1],
  ['forNew', 1],
  ['promotionSoon', 1],
  ['preSale', 1],
  ['combined', 1],
  ['crossBorder', 1],
  ['levelRules', 8],
  ['levelRules', 4, 1],
  ['levelRules', 1, 2],
  ['limited', 3],
  ['soldOut', 1],
  ['opensLater', 1],
  ['soldElsewhere', 1],
  ['offSale', 1],
]

/** The cart of the user x004 shows all that a cart can. */
worldOpened.listen((place) => {
  const { companyId, config, pools } = place.tenant
  const type = config.app?.purpose === 'dealer' ? 'purchase' : 'default'
  const cart = { userId: companyId + 4, type, poolId: pools[0]?.id } as const
  const shopId = currentShop({ ...place, userId: cart.userId }).shop_id
  for (const [sample, count, at = 0] of SHOWCASE) {
    const spec = allGoods(place).find(({ id }) => id === companyId * 10 + SAMPLES[sample])?.specs[at]
    if (spec) keepInCart(place, cart, { shopId, specId: spec.id, count })
  }
})
