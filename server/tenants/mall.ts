import { square } from '../media'
import { buildTenant, usualBlocks } from './build'
import { food } from './catalogue'

/** A mall with a membership programme. */
export const mall = buildTenant({
  code: 'velmora-mall',
  first: 1000,
  brand: '云栖良品',
  emblem: 'red-apple',
  purpose: 'social_mall',
  color: 'e8452c',
  tabs: [
    ['page_101', '首页'],
    ['goods', '分类'],
    ['member', '会员'],
    ['cart', '购物车'],
    ['me', '我的'],
  ],
  catalogue: food,
  mine: {
    category: { addNumberToCart: 1 },
    login: { official: { key: '云栖良品', text: '' } },
    meHead: { showCode: 1, showLevel: 1, memberBtn: 1 },
    meBuyer: {
      data: [
        { name: '优惠券', url: '/pages_third/me/coupon' },
        { name: '积分', url: '/pages_sub/integral/index' },
        { name: '收藏', url: '/pages_sub/fav/index' },
        { name: '足迹', url: '/pages_sub/fav/index?t=1' },
      ],
    },
    meBlock: [
      ...usualBlocks('wrapped-gift'),
      {
        type: 'icons',
        title: '常用功能',
        isV: false,
        col: 4,
        list: [
          { name: '我的地址', url: '/pages/me/address_list', img: square('round-pushpin') },
          { name: '实名认证', url: '/pages_sub/me/real/list', img: square('identification-card', 1) },
          { name: '联系客服', url: 'kefu://', img: square('headphone', 2) },
          { name: '账号管理', url: '/pages/me/account', img: square('gear', 3) },
        ],
      },
    ],
  },
})
