/*
 * Once a world opens, posts opening stock to the second shop for the company's goods on its
 * shelves, leaving out virtual ones.
 */
import { ago, DAY } from '../../model/clock'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { postStock, shopStock } from '../../model/stock'
import { goodsOfShop, isOwnGoods } from './records'

/** The second shop keeps some of the company's goods in its own room. */
worldOpened.listen((place) => {
  const shopId = shops(place)[1]?.shop_id
  if (!shopId || !['agent', 'admin'].includes(place.tenant.config.app?.purpose ?? '')) return
  const stocked = goodsOfShop(place, shopId).filter((goods) => !goods.isVirtual && !isOwnGoods(place, goods))
  const specs = stocked.flatMap((goods) => goods.specs)
  // Posted as of 90 days ago. The counts go by position and stay between 6 and 65: 6 for the first
  // spec, 23 for the second, 14 for the fifth.
  ago(place, 90 * DAY, () =>
    postStock(
      place,
      ...specs.map(({ id }, at) => ({
        to: shopStock(shopId),
        specId: id,
        count: 6 + ((at * 17) % 60),
        reason: '期初入库',
      })),
    ),
  )
})
