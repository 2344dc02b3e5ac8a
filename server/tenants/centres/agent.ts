/*
 * Lays out a personal centre with two sides as configuration: `meBuyer` and `meBlock` for the
 * buyer, `meSeller` for whoever runs a shop. `shopCard` draws the two cards that lead between
 * them, one to see the shop as buyers do and one to open a shop; its action is spread into an area
 * over the whole card, while its rule sits on the block and governs when the card is shown.
 * Figures are named by paths such as `order.to_pay` instead of being held here. Icons are bare
 * names in `service` groups, but go through `glyph` in the menu and the seller's lists.
 */
import type { MineConfig } from '@/common/api/home'
import type { PeltoElement, PeltoRule } from '@/common/api/layout'
import { banner } from '../../media'
import { glyph } from './glyph'
import { area, block, card, emblem, grey, ink, menu, service, text } from './parts'

/**
 * Accent shared by the emblem and button of `shopCard` and by the store work group, so one change
 * recolours them together. The button sets white text on it, so a much lighter shade would make
 * its words hard to read.
 */
const orange = '#b35f0c'

/** A card that leads to a shop of one's own, or out of it. */
const shopCard = (
  sign: string,
  title: string,
  line: string,
  button: string,
  action: PeltoElement,
  rule?: PeltoRule,
) =>
  block({
    ...rule,
    height: 128,
    color: ink,
    position: [
      card(0, 128),
      emblem(sign, 28, orange, '#fff1de'),
      text(title, { left: 144, top: 26, size: 28, lh: 40, bold: 1 }),
      text(line, { left: 144, top: 68, size: 22, lh: 32, color: grey }),
      text(button, {
        left: 542,
        top: 36,
        width: 160,
        size: 24,
        lh: 56,
        align: 'center',
        radius: 28,
        color: '#ffffff',
        bgc: orange,
      }),
      { ...area(24, 0, 702, 128), ...action },
    ],
  })

/** Only the owner of a shop sees it, while managing the shop. The way back is in the centre's head. */
export const buyersView = shopCard(
  'eye',
  '买家眼中的小店',
  '像顾客一样逛一逛，随时可以切换回来',
  '去看看',
  { goShop: 'buyer' },
  { goShop: 'buyer' },
)

/**
 * Linked twice, from the buyer's menu as 直播广场 and from the seller's activities as 直播带货; both open
 * the same list without a parameter to tell them apart.
 */
const LIVES = '/pages_sub/live/live_list'

/**
 * `mt` takes the kind of an activity or the type of a promotion as the schedule spells it, so 加价购
 * needs `present_gap`, not the sample name `swap`. For instance, `marketPage('rebate')` gives
 * `/pages_third/active/market_list?mt=rebate&cur=1`. The value goes into the address unescaped,
 * which suits plain words like these; one with `&` or a blank would need encoding. Coupons have a
 * page of their own and don't go through here.
 */
const marketPage = (mt: string) => `/pages_third/active/market_list?mt=${mt}&cur=1`
/**
 * `w=seller` is fixed, so these links ask for the seller's orders, not those the person placed as
 * a buyer. The state matches the last part of the counter's path: the figure from
 * `order.to_deliver` links to `t=to_deliver`. Keep the two in step, or a counter would open a list
 * of other orders than it counts. `all` has no counter and serves the 全部订单 entry.
 */
const sellerPage = (state: string) => `/pages/me/order_list?w=seller&t=${state}`

/** The one company whose personal centre is made of what the app brings along. */
export const agentCentre: MineConfig = {
  meHead: { topBgColor: '#ffe0b8', colorIsBlack: 1, showLevel: 1, showCode: 1 },
  meBuyer: {
    card: { parent: 'shop', pn: 'company.company_name', unit: ' · 会员权益', url: '/pages/member/index' },
    data: [
      { name: '积分', api: '/api/integral/get', pn: 'points', url: '/pages_third/me/integral' },
      { name: '粉丝', api: '/api/vip/index', pn: 'team.member_total', url: '/pages/member/team' },
      { name: '未读消息', pn: 'stations.un_read_total', url: '/pages/message/index' },
    ],
  },
  meBlock: [
    buyersView,
    { type: 'order' },
    shopCard(
      'store',
      '开一家自己的小店',
      '零库存，分享好味道就有收益',
      '我要开店',
      { url: '/pages_third/shop/add' },
      { show: 'shop.my_shop', showVal: '' },
    ),
    service(
      '我的门店工作',
      [
        { name: '开单收款', icon: 'receipt', url: '/pages_third/pos/index' },
        { name: '收款记录', icon: 'order', url: '/pages_third/funds/collection_record' },
        { name: '门店数据', icon: 'chart', url: '/pages_third/shop/overview' },
        { name: '任职门店', icon: 'briefcase', url: '/pages_third/shop/shoppers_change' },
      ],
      { color: orange, audience: { show: 'userInfo.identity', showVal: ['clerk', 'seller'] } },
    ),
    { type: 'recharge' },
    menu(
      '常用功能',
      [
        { name: '优惠券', icon: glyph('coupon'), url: '/pages_third/me/coupon' },
        { name: '我的卡项', icon: glyph('ticket'), url: '/pages_third/card/list' },
        { name: '我的主页', icon: glyph('home'), url: '/pages_sub/community/homepage' },
        { name: '直播广场', icon: glyph('live'), url: LIVES },
        { name: '发票', icon: glyph('invoice'), url: '/pages_sub/invoice/index' },
        { name: '收货地址', icon: glyph('location'), url: '/pages/me/address_list' },
        { name: '开店申请', icon: glyph('building'), url: '/pages_third/shop/open' },
        { name: '联系客服', icon: glyph('headset'), url: '/pages_plugins/kefu/qiyu' },
      ],
      { isV: 0, col: 4 },
    ),
    {
      type: 'banner',
      imgs: [
        {
          src: banner(['shortcake', 'cupcake', 'croissant'], '邀请好友', '一起领福利', 1),
          url: '/pages/member/invite',
        },
      ],
    },
    { type: 'good', query: { title: '挑一份伴手礼', condition: 'cat_id', cat_id: 300, col: 2 } },
  ],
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
          { name: '资金管理', icon: glyph('wallet'), url: '/pages_third/funds/index' },
          { name: '收款账户', icon: glyph('bank'), url: '/pages_third/account/operation' },
          { name: '经营数据', icon: glyph('chart'), url: '/pages_third/shop/overview' },
          { name: '客户', icon: glyph('contact'), url: '/pages/me/relation/index' },
          { name: '门店储值卡', icon: glyph('bank-card'), url: '/pages_sub/storeCard/list?whose=seller' },
          { name: '邀请好友', icon: glyph('user-add'), url: '/pages/member/invite' },
          { name: '发圈素材', icon: glyph('images'), url: '/pages/dynamics/index' },
          { name: '素材系列', icon: glyph('folder'), url: '/pages/home/page?uri=page_302' },
        ],
      },
      {
        title: '商品与配送',
        list: [
          { name: '商品管理', icon: glyph('goods'), url: '/pages_sub/goods/manage_list' },
          { name: '新增商品', icon: glyph('plus'), url: '/pages_sub/goods/add' },
          { name: '运费模板', icon: glyph('truck'), url: '/pages_third/freight/index' },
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
          { name: '限时秒杀', icon: glyph('timer'), url: marketPage('seckill') },
          { name: '拼团活动', icon: glyph('team'), url: marketPage('group') },
          { name: '满减活动', icon: glyph('red-packet'), url: marketPage('rebate') },
          { name: '满折活动', icon: glyph('discount'), url: marketPage('discount') },
          { name: '满赠活动', icon: glyph('gift'), url: marketPage('present') },
          { name: '加价购', icon: glyph('cart'), url: marketPage('present_gap') },
          { name: '优惠券活动', icon: glyph('coupon'), url: '/pages_third/active/marketing?cur=1' },
          { name: '店铺积分', icon: glyph('coins'), url: '/pages_third/me/integral?shop=1' },
        ],
      },
    ],
  },
}
