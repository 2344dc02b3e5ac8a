import { type Area, endpoint, id, oneOf, optional, paged, paging, Refusal } from '../endpoint'
import { splash } from '../media'
import { findGoods } from '../model/goods'
import { findNote, NOTE_CATEGORY, type Note } from '../model/notes'
import { findShop } from '../model/shops'
import { findPerson } from '../people'
import { qrCode } from '../qrCode'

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

export const endpoints: Area = {
  'GET /api/poster/list': endpoint({
    login: 'optional',
    params: {
      ...paging,
      type: oneOf(0, 1, 2, 3, 4),
      shop_id: optional(id()),
      goods_id: optional(id()),
      id: optional(id()),
      company_id: optional(id()),
    },
    answer(call) {
      const { type, shop_id, goods_id } = call.params
      if (!call.params[NEEDED[type]]) throw new Refusal(400, `参数${NEEDED[type]}不能为空`)
      const shop = findShop(call, shop_id)
      const sharer = findPerson(call, call.userId)?.info
      const query = new URLSearchParams({
        shop_id: `${shop.shop_id}`,
        invite_code: sharer?.invite_code ?? '',
      })
      if (goods_id) query.set('url', `/pages/goods/detail?goods_id=${findGoods(call, goods_id).id}`)
      if (type === 3) query.set('url', noteRoute(findNote(call, call.params.id ?? 0)))
      return {
        nickname: sharer?.nickname ?? shop.name,
        avatar: sharer?.avatar ?? shop.cover,
        qrcode: qrCode(call, `/pages/index?${query}`),
        data: paged(BACKGROUNDS[type] ?? [], call.params).data,
      }
    },
  }),
}
