import { splash } from '../media'
import { buildTenant } from './build'
import { bakery } from './catalogue'
import { agentCentre } from './centres/agent'
import { agentPages } from './pages/agent'

/** Agents who each run a shop of their own. */
export const agent = buildTenant({
  code: 'velmora-agent',
  first: 3000,
  brand: '拾味烘焙',
  emblem: 'croissant',
  purpose: 'agent',
  color: 'b35f0c',
  tabs: [
    ['page_301', '店铺'],
    ['goods', '商品'],
    ['shopGoods', '选品', 'store-3-line'],
    ['cart', '购物车'],
    ['me', '我的'],
  ],
  pages: agentPages,
  catalogue: bakery,
  delivery: { logistics_self_take: 1, logistics_store: 1, logistics_dada: 1 },
  people: {
    1: { identity: 'clerk' },
    6: { identity: 'clerk', forward: '/pages_third/account/open?typeId=0' },
  },
  mine: {
    detail: { showbtr: 1, logistics: '同城两小时送达' },
    real: { idRequiredCard: 1 },
    tabs: { seller: ['page_301', 'shopGoods', 'me'], buyer: ['page_301', 'goods', 'cart', 'me'] },
    agent: { canManage: 1, showMineCode: true },
    appSwipe: {
      swipe: [
        { url: splash('bread', '当日现烤', '每一口都是新鲜', 0) },
        { url: splash('birthday-cake', '为你定制', '生日蛋糕两小时送达', 1) },
        { url: splash('wrapped-gift', '开一家小店', '把喜欢的味道分享给朋友', 3) },
      ],
      load: [
        { url: splash('moon-cake', '中秋礼盒', '预售开启', 3), link: '/pages/goods/index' },
        { url: splash('croissant', '早安', '今天也要好好吃早餐', 4) },
      ],
    },
    ...agentCentre,
  },
})
