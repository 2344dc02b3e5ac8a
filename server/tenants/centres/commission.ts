/*
 * Describes the personal centre of the commission tenant as plain data, built once when the module
 * loads. It opens with a panel of earnings, whose four periods lie over one another and are
 * switched by a number that tabs and figures share. Cards of entries, orders, a carousel and the
 * shop block follow. Unlike the dealer, live and mall centres it doesn't go through centre(), so
 * it brings no head layout.
 */
import type { MineConfig } from '@/common/api/home'
import type { PeltoElement } from '@/common/api/layout'
import { banner, splash } from '../../media'
import { block, card, carousel, ink, orders, ownShop, row, service, text } from './parts'

const green = '#0f7f4c'
const sales = '/api/vip/sale/statistics'
const poster = splash('seedling', '青禾优选', '自购省，分享赚', 2)
/**
 * URLSearchParams encodes the values, so a "?" or "&" within src or url can't end its parameter
 * early; '/pages/goods/index' becomes %2Fpages%2Fgoods%2Findex.
 */
const story = new URLSearchParams({
  title: '品牌故事',
  src: splash('sheaf-of-rice', '从田间到餐桌', '只选当季好收成', 1),
  url: '/pages/goods/index',
})

/**
 * The position sets a tab's place and number, and key starts the path into the statistics, as in
 * curr_week.profit. Four tabs of 175.5 fill the card's 702; a fifth would start at 726, the card's
 * right edge.
 */
const periods = [
  { name: '今日', key: 'today' },
  { name: '本周', key: 'curr_week' },
  { name: '本月', key: 'curr_month' },
  { name: '累计', key: 'all' },
]

/** A period's name, which chooses it, and its figures, which show while it is chosen. */
const period = ({ name, key }: (typeof periods)[number], index: number): PeltoElement[] => {
  // For 本月, at index 2, left is 24 + 351 = 375 and the number is 3. Numbers start at 1 to agree
  // with the block's clickIndex of 1, which belongs to 今日.
  const tab = { left: 24 + index * 175.5, top: 12, width: 175.5, size: 26, lh: 72, align: 'center' } as const
  // The bold copy covers the plain name with its white ground. The bar has to come after it, since
  // the two overlap from 80 to 84.
  return [
    text(name, { ...tab, color: '#6e6e7a', clickIndex: index + 1 }),
    text(name, { ...tab, bold: 1, color: green, show: index + 1, bgc: '#ffffff' }),
    card(80, 6, { left: 94 + index * 175.5, width: 36, radius: 3, bgc: green, show: index + 1 }),
    ...row({
      top: 100,
      size: 34,
      figures: [
        { name: '佣金(元)', value: { api: sales, pn: `${key}.profit`, isMoney: 1 } },
        { name: '推广订单', value: { api: sales, pn: `${key}.count` } },
        { name: '成交额(元)', value: { api: sales, pn: `${key}.amt_total`, isMoney: 1 } },
      ],
    }).map((element) => ({ ...element, show: index + 1 })),
  ]
}

/** The one company whose members see the heads that the app brings along. */
export const commissionCentre: MineConfig = {
  meHead: { vipCard: 1, topBgColor: '#ffffff' },
  meBlock: [
    block({ height: 224, color: ink, clickIndex: 1, position: [card(0, 224), ...periods.flatMap(period)] }),
    service(
      '推广赚钱',
      [
        { name: '邀请好友', icon: 'user-add', url: '/pages/member/invite' },
        { name: '我的团队', icon: 'users', url: '/pages/member/team' },
        { name: '推广素材', icon: 'images', url: '/pages/dynamics/index' },
        { name: '收益明细', icon: 'coins', url: '/pages_sub/member/income' },
      ],
      { color: green },
    ),
    orders(),
    carousel(
      [
        {
          img: banner(['money-bag', 'seedling', 'coin'], '邀请好友赚佣金', '好友下单 你得奖励', 1),
          url: '/pages/member/invite',
        },
      ],
      green,
    ),
    ownShop(),
    service('更多服务', [
      { name: '会员权益', icon: 'medal', url: '/pages/member/index' },
      { name: '业绩进度', icon: 'target', url: '/pages_third/level/index' },
      { name: '合伙人奖励', icon: 'crown', url: '/pages_sub/me/partner_award' },
      { name: '会员邀请', icon: 'gift', url: '/pages_sub/agent/invite?type=1' },
      { name: '直播赚佣金', icon: 'live', url: '/pages_third/kuai/list' },
      { name: '小程序直播', icon: 'play-circle', url: '/pages_plugins/live/mini_list' },
      { name: '会员课堂', icon: 'college', url: '/pages/dynamics/article' },
      { name: '品牌海报', icon: 'image', url: `/pages/saveimg?img=${poster}` },
      { name: '品牌故事', icon: 'book', url: `/pages_sub/image?${story}` },
      { name: '收货地址', icon: 'location', url: '/pages/me/address_list' },
      { name: '实名认证', icon: 'real-name', url: '/pages_sub/me/real/list' },
      { name: '联系客服', icon: 'headset', url: '/pages_plugins/kefu/qiyu' },
    ]),
  ],
}
