/*
 * Lays out the personal centre of the live tenant, with starting a broadcast as the main action of
 * the head. The head stacks the user, three figures and a violet card by fixed offsets, and
 * centre() joins it to the blocks below.
 */
import type { PeltoLayout } from '@/common/api/layout'
import { area, card, centre, emblem, ink, orders, ownShop, person, pill, row, service, text } from './parts'

const violet = '#7a3cf0'

/**
 * The card runs from 424 to 560, so its middle is 492; the emblem (456 + 36) and the button (462 +
 * 30) are centred on it, and all three must move together. The tap area stops at x 524, before the
 * button at 546, so that the list and the start of a broadcast stay separate targets.
 */
const head: PeltoLayout = {
  height: 580,
  bgc: 'linear-gradient(180deg, #e0d0ff 0%, #efe7fe 45%, #f5f5fa 100%)',
  color: ink,
  url: '/pages/me/account',
  position: [
    ...person(violet),
    ...row({
      top: 292,
      figures: [
        {
          name: '余额(元)',
          url: '/pages/member/balance',
          value: { parent: 'userInfo', pn: 'account.amt_balance', isMoney: 1 },
        },
        {
          name: '粉丝',
          url: '/pages/member/team',
          value: { api: '/api/vip/index', pn: 'team.member_total' },
        },
        { name: '积分', url: '/pages_sub/integral/index', value: { api: '/api/integral/get', pn: 'points' } },
      ],
    }),
    card(424, 136, { bgc: 'linear-gradient(110deg, #7a3cf0, #b35cff)' }),
    emblem('live', 456, '#ffffff', 'rgba(255, 255, 255, 0.2)'),
    text('开始一场直播', { left: 144, top: 452, size: 30, lh: 44, bold: 1, color: '#ffffff' }),
    text('先发预告，观众会准时来', { left: 144, top: 498, size: 22, lh: 32, color: '#eadcff' }),
    area(24, 424, 500, 136, '/pages_sub/live/live_list'),
    pill('去开播', 462, violet, '/pages_sub/live/start_play'),
  ],
}

/**
 * With columns at 5 the last card's five entries fit one row, 84 + 148 + 12 = 244 high; the
 * default of 4 would add a second row and make it 392.
 */
export const liveCentre = centre(head, [
  service(
    '直播管理',
    [
      { name: '直播预告', icon: 'calendar', url: '/pages_sub/live/pre_list' },
      { name: '回放管理', icon: 'play-circle', url: '/pages_sub/live/playback' },
      { name: '素材', icon: 'images', url: '/pages/dynamics/index' },
      { name: '切换品牌', icon: 'swap', url: '/pages_sub/live/me_brand?t=1' },
    ],
    { color: violet },
  ),
  orders(),
  ownShop(),
  service(
    '更多服务',
    [
      { name: '优惠券', icon: 'coupon', url: '/pages_third/me/coupon' },
      { name: '收货地址', icon: 'location', url: '/pages/me/address_list' },
      { name: '实名认证', icon: 'real-name', url: '/pages_sub/me/real/list' },
      { name: '我的主页', icon: 'home', url: '/pages_sub/community/homepage' },
      { name: '联系客服', icon: 'headset', url: '/pages_plugins/kefu/qiyu' },
    ],
    { columns: 5 },
  ),
])
