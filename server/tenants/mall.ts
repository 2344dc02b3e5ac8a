import { banner } from '../media'
import { buildTenant } from './build'
import { food } from './catalogue'
import { mallCentre } from './centres/mall'
import { mallPages } from './pages/mall'

/** A mall with a membership programme. */
export const mall = buildTenant({
  code: 'velmora-mall',
  first: 1000,
  brand: '云栖良品',
  emblem: 'red-apple',
  purpose: 'social_mall',
  color: 'd9361e',
  tabs: [
    ['page_101', '首页'],
    ['goods', '分类'],
    ['member', '会员'],
    ['cart', '购物车'],
    ['me', '我的'],
  ],
  pages: mallPages,
  catalogue: food,
  delivery: { logistics_self_take: 1 },
  mine: {
    category: { addNumberToCart: 1 },
    login: { official: { key: '云栖良品', text: '' } },
    order: {
      multiDelivery: 1,
      award: {
        img: banner(['wrapped-gift'], '下单有礼', '会员专享好礼等你来领'),
        url: '/pages/index?name=member',
      },
    },
    member: {
      team: {
        tab: [
          '会员',
          '粉丝',
          { title: '按等级', url: '/api/vip/team/level_summary', list_type: 2 },
          { title: '我推荐的', url: '/api/vip/team/referr_members', list_type: 4, param: {} },
        ],
      },
      articlePic: banner(['graduation-cap', 'books'], '商学院', '从新手到合伙人的必修课', 2),
    },
    ...mallCentre,
  },
})
