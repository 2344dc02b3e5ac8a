import type { MineConfig } from '@/common/api/home'
import type { PeltoElement, PeltoLayout } from '@/common/api/layout'
import { banner } from '../../media'
import { glyph } from './glyph'
import { area, card, carousel, centre, emblem, grey, ink, orders, person, service, text } from './parts'

const orange = '#b35f0c'

/** The way to a shop of one's own: owners go back to theirs, the others can open one. */
const shopCard = (title: string, line: string, button: string, rule: PeltoElement, action: PeltoElement) =>
  [
    text(title, { left: 144, top: 330, size: 28, lh: 40, bold: 1 }),
    text(line, { left: 144, top: 372, size: 22, lh: 32, color: grey }),
    text(button, {
      left: 542,
      top: 336,
      width: 160,
      size: 24,
      lh: 56,
      align: 'center',
      radius: 28,
      color: '#ffffff',
      bgc: orange,
    }),
    { ...area(24, 304, 702, 128), ...action },
  ].map((element) => ({ ...element, ...rule }))

/** For buyers; sellers have the built-in head with its tabs. */
const head: PeltoLayout = {
  height: 452,
  bgc: 'linear-gradient(180deg, #ffe0b8 0%, #fbeedd 50%, #f5f5fa 100%)',
  color: ink,
  url: '/pages/me/account',
  position: [
    ...person('#ffe2b6', '#8a4b08'),
    card(304, 128),
    emblem('store', 332, orange, '#fff1de'),
    ...shopCard(
      '我的小店',
      '查看订单与客户，管理在售商品',
      '去管理',
      { show: 'shop.my_shop' },
      { goShop: 'seller' },
    ),
    ...shopCard(
      '开一家自己的小店',
      '零库存，分享好味道就有收益',
      '我要开店',
      { show: 'shop.my_shop', showVal: '' },
      { url: '/pages_third/shop/add' },
    ),
  ],
}

const LIVES = '/pages_sub/live/live_list'

const marketPage = (mt: string) => `/pages_third/active/market_list?mt=${mt}&cur=1`
const sellerPage = (state: string) => `/pages/me/order_list?w=seller&t=${state}`

const { meHead, meBlock } = centre(head, [
  orders(),
  service('常用功能', [
    { name: '优惠券', icon: 'coupon', url: '/pages_third/me/coupon' },
    { name: '我的余额', icon: 'bank-card', url: '/pages/member/balance' },
    { name: '储值卡', icon: 'bank-card', url: '/pages_sub/storeCard/list' },
    { name: '我的卡项', icon: 'receipt', url: '/pages_third/card/list' },
    { name: '我的积分', icon: 'wallet', url: '/pages_third/me/integral' },
    { name: '我的粉丝', icon: 'users', url: '/pages/member/team' },
    { name: '直播广场', icon: 'live', url: LIVES },
    { name: '发票', icon: 'invoice', url: '/pages_sub/invoice/index' },
    { name: '收货地址', icon: 'location', url: '/pages/me/address_list' },
    { name: '开店申请', icon: 'store', url: '/pages_third/shop/open' },
    { name: '联系客服', icon: 'headset', url: '/pages_plugins/kefu/qiyu' },
  ]),
  carousel(
    [
      {
        img: banner(['shortcake', 'cupcake', 'croissant'], '邀请好友', '一起领福利', 1),
        url: '/pages/member/invite',
      },
      {
        img: banner(['moon-cake', 'wrapped-gift', 'candy'], '中秋礼盒', '预售开启', 3),
        url: '/pages/goods/index',
      },
    ],
    orange,
  ),
])

export const agentCentre: MineConfig = {
  meHead: {
    ...meHead,
    topBgColor: '#ffe0b8',
    colorIsBlack: 1,
    pelto: [{ show: 'isSeller', showValue: false, content: head }],
  },
  meSeller: {
    accountIdentity: ['seller'],
    data: [
      { name: '待付款', pn: 'order.to_pay', url: sellerPage('to_pay') },
      { name: '待发货', pn: 'order.to_deliver', url: sellerPage('to_deliver') },
      { name: '待收货', pn: 'order.delivered', url: sellerPage('delivered') },
    ],
    list: [
      {
        title: '店铺经营',
        list: [
          { name: '全部订单', icon: glyph('order'), url: sellerPage('all') },
          { name: '新增商品', icon: glyph('goods'), url: '/pages_sub/goods/add' },
          { name: '资金管理', icon: glyph('wallet'), url: '/pages_third/funds/index' },
          { name: '收款账户', icon: glyph('bank-card'), url: '/pages_third/account/operation' },
          { name: '经营数据', icon: glyph('chart'), url: '/pages_third/shop/overview' },
          { name: '门店储值卡', icon: glyph('bank-card'), url: '/pages_sub/storeCard/list?whose=seller' },
          { name: '客户', icon: glyph('contact'), url: '/pages/me/relation/index' },
          { name: '邀请好友', icon: glyph('user-add'), url: '/pages/member/invite' },
          { name: '发圈素材', icon: glyph('goods'), url: '/pages/dynamics/index' },
          { name: '素材系列', icon: glyph('goods'), url: '/pages/home/page?uri=page_302' },
        ],
      },
      {
        title: '商品与配送',
        list: [
          { name: '商品管理', icon: glyph('goods'), url: '/pages_sub/goods/manage_list' },
          { name: '运费模板', icon: glyph('location'), url: '/pages_third/freight/index' },
          { name: '运费核对', icon: glyph('receipt'), url: '/pages_third/match/list' },
        ],
      },
      {
        title: '门店与员工',
        list: [
          { name: '导购管理', icon: glyph('users'), url: '/pages_third/shop/shoppers_list' },
          { name: '任职门店', icon: glyph('store'), url: '/pages_third/shop/shoppers_change' },
        ],
      },
      {
        title: '营销活动',
        list: [
          { name: '直播带货', icon: glyph('live'), url: LIVES },
          { name: '限时秒杀', icon: glyph('calendar'), url: marketPage('seckill') },
          { name: '拼团活动', icon: glyph('users'), url: marketPage('group') },
          { name: '满减活动', icon: glyph('receipt'), url: marketPage('rebate') },
          { name: '满折活动', icon: glyph('chart'), url: marketPage('discount') },
          { name: '满赠活动', icon: glyph('medal'), url: marketPage('present') },
          { name: '加价购', icon: glyph('goods'), url: marketPage('present_gap') },
          { name: '优惠券活动', icon: glyph('coupon'), url: '/pages_third/active/marketing?cur=1' },
          { name: '店铺积分', icon: glyph('wallet'), url: '/pages_third/me/integral?shop=1' },
        ],
      },
    ],
  },
  meBlock,
}
