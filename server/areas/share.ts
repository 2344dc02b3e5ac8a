/*
 * Answers a request for a share poster with backgrounds, a name and picture, and a code that opens
 * the shop. The code's address leads to `/pages/index` with the shop and the sharer's invite code,
 * and carries the page to open above it as a nested `url`. `sharedPage` picks that page from the
 * ids sent, and `route` writes out its query. Where no person is found for the user, the shop's
 * name and cover stand in and the invite code is empty.
 */
import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal, text } from '../endpoint'
import { splash } from '../media'
import { findGoods } from '../model/goods'
import { findNote, NOTE_CATEGORY, type Note } from '../model/notes'
import { currentShop, findShop } from '../model/shops'
import { findPerson } from '../people'
import { qrCode } from '../qrCode'
import type { Place } from '../world'

/** By the type of poster. Goods, notes and lives are left to the app's own background. */
const BACKGROUNDS = [
  [
    {
      pic: splash('shopping-bags', '好物都在这里', '严选正品 售后无忧'),
      style: 'style1',
      describe: '扫码逛逛我的店',
    },
    { pic: splash('wrapped-gift', '新人有礼', '首单立减二十元', 1), style: 'style2', describe: '' },
  ],
  [
    {
      pic: splash('crown', '邀你成为会员', '自购省钱 分享赚钱', 3),
      style: 'style1',
      describe: '扫码接受我的邀请',
    },
  ],
]

/** By the type of poster, the parameter without which it leads nowhere. */
const NEEDED = ['shop_id', 'shop_id', 'goods_id', 'id', 'company_id'] as const

const noteRoute = ({ id, type }: Note) => `/pages_sub/community/detail?id=${id}&t=${type}&c=${NOTE_CATEGORY}`

function route(path: string, query: Record<string, string | number | undefined>) {
  // Drops whatever is undefined, 0 or empty, so an id that was not sent leaves no trace: goods_id
  // 10001 with no group_id gives just `goods_id=10001`. The order of the keys is the order in the
  // address.
  const given = Object.entries(query).flatMap(([name, value]) => (value ? [[name, `${value}`]] : []))
  return `${path}?${new URLSearchParams(given)}`
}

type Ids = 'shop_id' | 'goods_id' | 'crowd_id' | 'group_id' | 'market_id' | 'id' | 'company_id'
type LiveIds = 'notice_id' | 'room_id' | 'live_id' | 'pb_id'
type Subject = Partial<Record<Ids | LiveIds, number>> & { type: number; action?: string }

/** The page that the code opens above the shop: what has been shared, on the terms that were shared. */
function sharedPage(place: Place, subject: Subject): string | undefined {
  // The default for `id` only satisfies the types: the endpoint refuses a type 3 without an id
  // before it gets here.
  const { type, goods_id, id = 0, company_id: companyId } = subject
  // Goods win over the type, so a poster of type 0 that names goods leads to the goods too.
  if (goods_id) {
    const { shop_id, crowd_id, group_id, market_id, action } = subject
    const goods = findGoods(place, goods_id).id
    return route('/pages/goods/detail', { goods_id: goods, shop_id, crowd_id, group_id, market_id, action })
  }
  // `||` rather than `??`, so that an empty path in the config also falls back to the invite page.
  if (type === 1) return place.tenant.config.mine?.member?.sharePath || '/pages/member/invite'
  if (type === 3) return noteRoute(findNote(place, id))
  // Type 2 cannot come this far, as it needs a goods_id; type 0 ends here, and its code opens the
  // shop alone.
  if (type !== 4) return undefined
  const { notice_id, room_id: roomId, live_id: liveId, pb_id: pbId } = subject
  // A notice wins over a room when both are sent.
  if (notice_id) return route('/pages_sub/live/notice', { id: notice_id, companyId })
  return route('/pages_sub/live/index', { roomId, companyId, liveId, pbId })
}

export const endpoints: Area = {
  'GET /api/poster/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      type: oneOf(0, 1, 2, 3, 4),
      shop_id: optional(id()),
      goods_id: optional(id()),
      crowd_id: optional(id()),
      group_id: optional(id()),
      market_id: optional(id()),
      action: optional(text()),
      id: optional(id()),
      company_id: optional(id()),
      notice_id: optional(id()),
      room_id: optional(id()),
      live_id: optional(id()),
      pb_id: optional(id()),
    },
    answer(call) {
      const { type, shop_id } = call.params
      // The type is the index into NEEDED: type 4 without a company_id is refused by that name.
      if (!call.params[NEEDED[type]]) throw new Refusal(400, `参数${NEEDED[type]}不能为空`)
      const shop = shop_id ? findShop(call, shop_id) : currentShop(call)
      const sharer = findPerson(call, call.userId)?.info
      const query = new URLSearchParams({
        shop_id: `${shop.shop_id}`,
        invite_code: sharer?.invite_code ?? '',
      })
      const url = sharedPage(call, call.params)
      // `set` escapes the page's own `?` and `&`, so the whole page travels as one value.
      if (url) query.set('url', url)
      return {
        nickname: sharer?.nickname ?? shop.name,
        avatar: sharer?.avatar ?? shop.cover,
        qrcode: qrCode(call, `/pages/index?${query}`),
        data: paged(BACKGROUNDS[type] ?? [], call.params).data,
      }
    },
  }),
}
