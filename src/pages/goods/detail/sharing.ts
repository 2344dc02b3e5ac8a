import { findCover } from '@/areas/goods/cover'
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { sellingShopId } from '@/areas/goods/sellingShop'
import { getPosterBase } from '@/areas/share/poster/base'
import type { PosterData } from '@/areas/share/poster/types'
import type { Id } from '@/common/api'
import { serverNow } from '@/common/clock'
import { isSameId, withValues } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'
import type { ShareInfo } from '@/platform/pages'
import type { DetailLink } from './link'

const getCover = ({ head }: GoodsDetail) => findCover(head)?.pic_middle

/** Only a link that names the offer brings its price. Once the pieces are gone, such a link sells nothing. */
const sharedOffer = ({ share, _n_available }: GoodsDetail) =>
  share?.state === 1 && share.has_auth && _n_available ? share.gb_id : undefined

function getLead({ crowd, share, spec }: GoodsDetail, gb_id?: Id): string {
  if (crowd) return '众筹好物，超值推荐 '
  const price = gb_id && isSameId(gb_id, share?.gb_id) && spec[0]?._share_price
  return price ? `专属群购价 ￥${price} ` : ''
}

/** A manager's way of looking at a goods is nobody else's. */
const toBuyers = ({ action }: DetailLink) => (action === 'resale' ? action : undefined)

/** Who manages a goods shares it from the own shop, wherever they are. */
const sharedShopId = (goods: GoodsDetail, { action, room }: DetailLink, store: Services['store']) =>
  (action === 'select' && store.shop?.my_shop?.shop_id) || sellingShopId(goods, store, room)

/** The link opens the home tabs with the goods above them, and names the user as the inviter. */
export function getShareInfo({ store }: Services, goods: GoodsDetail, link: DetailLink): ShareInfo {
  const { goods_id, company_id } = goods
  const { group_id, crowd_id, market_id } = link
  // The page's own link may name an offer that is over.
  const gb_id = sharedOffer(goods) || link.gb_id
  const shop_id = sharedShopId(goods, link, store)
  const action = toBuyers(link)
  const more = withValues({ action, group_id, crowd_id, gb_id, market_id })
  return {
    title: `${action === 'resale' ? '[转售]' : ''}${getLead(goods, gb_id)}${goods.goods_name ?? ''}`,
    imageUrl: getCover(goods),
    path: pageAddress('/pages/index', {
      shop_id,
      invite_code: store.userInfo?.info?.invite_code,
      share_time: serverNow(),
      url: pageAddress('/pages/goods/detail', { goods_id, company_id, shop_id, ...more }),
      ...withValues({ header: store.companyCode }),
    }),
  }
}

export async function getPoster(
  services: Services,
  goods: GoodsDetail,
  link: DetailLink,
): Promise<PosterData> {
  const { goods_id } = goods
  const { crowd_id, group_id, market_id } = link
  const shop_id = sharedShopId(goods, link, services.store) ?? ''
  const activity = { crowd_id, group_id, market_id, action: toBuyers(link) }
  return {
    ...(await getPosterBase(services, 'goods', { goods_id, shop_id, ...activity })),
    cover: getCover(goods),
    proDetail: { ...goods },
    price: goods._poster_price,
    origin_price: goods._poster_origin_price,
    title: goods.goods_name,
    biao: goods._poster_label,
  }
}

/** Tells customer service who asks, and about what. */
export function getKefuSession({ store }: Services, goods: GoodsDetail, { room }: DetailLink): string {
  const { goods_id, goods_name, customized_no } = goods
  const shop_id = sellingShopId(goods, store, room)
  const note = `商品名称:${goods_name ?? ''}${customized_no ? `，商品ID:${customized_no}` : ''}`
  return JSON.stringify({ ...store.kefuSession, goods_id, shop_id, note })
}
