/*
 * Lays out the personal centre of the mall tenant: a head with balance, points, friends and a
 * strip for the membership, then orders, offers and services. Positions in the head are fixed
 * numbers, while the blocks get their heights from the number of entries. The result is plain
 * data, put together by centre() on import.
 */
import type { PeltoLayout } from '@/common/api/layout'
import { banner } from '../../media'
import {
  area,
  card,
  carousel,
  centre,
  icon,
  ink,
  orderLists,
  orders,
  ownShop,
  person,
  row,
  service,
  text,
} from './parts'

const red = '#d9361e'
/**
 * A gradient, so it works as a ground but not as a text colour. It is pale, which is why person()
 * gets a brown for the level in place of its default white.
 */
const gold = 'linear-gradient(90deg, #f7dfb0, #e9c07c)'

/**
 * The figures' tap areas end at 398, before the strip that starts at 428. 去看看 has no link of its
 * own: the area placed last covers the whole strip and takes the tap. Its radius of 22 is half the
 * line height of 44, which rounds the ends fully.
 */
const head: PeltoLayout = {
  height: 548,
  bgc: 'linear-gradient(180deg, #ffd9cf 0%, #fbe9e6 45%, #f5f5fa 100%)',
  color: ink,
  url: '/pages/me/account',
  position: [
    ...person(gold, '#6b4410'),
    ...row({
      top: 294,
      figures: [
        {
          name: '余额(元)',
          url: '/pages/member/balance',
          value: { parent: 'userInfo', pn: 'account.amt_balance', isMoney: 1 },
        },
        { name: '积分', url: '/pages_sub/integral/index', value: { api: '/api/integral/get', pn: 'points' } },
        {
          name: '好友',
          url: '/pages/member/team',
          value: { api: '/api/vip/index', pn: 'team.member_total' },
        },
      ],
    }),
    card(428, 96, { bgc: 'linear-gradient(100deg, #3a332c, #241f1b)' }),
    icon('crown', { left: 52, top: 458, size: 36, color: '#f3d59d' }),
    text('会员中心', { left: 104, top: 456, size: 28, lh: 40, bold: 1, color: '#f3d59d' }),
    text('专享价 · 积分翻倍 · 生日礼', { left: 236, top: 461, size: 22, lh: 32, color: '#c8b594' }),
    text('去看看', {
      left: 582,
      top: 454,
      size: 22,
      lh: 44,
      pl: 20,
      radius: 22,
      color: '#5a3c10',
      bgc: gold,
    }),
    area(24, 428, 702, 96, '/pages/member/index'),
  ],
}

/**
 * orderLists() puts its keys into the address as they stand, so 'me&f=pos' gives ?w=me&f=pos, with
 * a second parameter. ownShop() adds the two lists to its own two entries, which fills one row of
 * four.
 */
export const mallCentre = centre(head, [
  orders(),
  carousel(
    [
      {
        img: banner(['wrapped-gift', 'red-apple', 'candy'], '邀请好友', '一起领福利', 1),
        url: '/pages/member/invite',
      },
      {
        img: banner(['grapes', 'mango', 'strawberry'], '当季鲜果', '产地直发 坏果包赔', 3),
        url: '/pages/goods/index',
      },
    ],
    red,
  ),
  service('我的服务', [
    { name: '优惠券', icon: 'coupon', url: '/pages_third/me/coupon' },
    { name: '幸运抽奖', icon: 'gift', url: '/pages_third/active/lottery?id=801' },
    { name: '储值卡', icon: 'bank-card', url: '/pages_sub/storeCard/list' },
    { name: '我的卡项', icon: 'ticket', url: '/pages_third/card/list' },
    { name: '储值余额', icon: 'wallet', url: '/pages_sub/account/recharge_balance' },
    { name: '商品收藏', icon: 'heart', url: '/pages_sub/fav/index' },
    { name: '浏览记录', icon: 'history', url: '/pages_sub/fav/index?type=2' },
    { name: '超值拼团', icon: 'users', url: '/pages_third/goods/group' },
    { name: '收货地址', icon: 'location', url: '/pages/me/address_list' },
    { name: '实名认证', icon: 'real-name', url: '/pages_sub/me/real/list' },
    { name: '发票', icon: 'invoice', url: '/pages_sub/invoice/index' },
    { name: '联系客服', icon: 'headset', url: '/pages_plugins/kefu/qiyu' },
  ]),
  ownShop(...orderLists('seller&tc=0', 'delivery')),
  service('更多订单', orderLists('group', 'overgroup', 'resale', 'crowd', 'other', 'me&f=pos')),
])
