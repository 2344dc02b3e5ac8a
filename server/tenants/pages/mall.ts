/*
 * Builds the mall's home page, 101, and a festival page, 102, which the first banner of 101 opens.
 * The home page has a strip of tabs, and the blocks below it are tied to a tab by their id: the
 * featured blocks share one id, the goods blocks use their category's. Goods and categories come
 * from the tenant, and the daily sale's countdown from the time of the request.
 */
import type { PageBlock } from '@/common/api/home/decoration'
import { hero } from '../../media'
import {
  byCategory,
  chosen,
  counted,
  entries,
  head,
  heroes,
  messages,
  type Pages,
  type Setting,
  search,
  tabsOf,
  tiles,
  toEntry,
} from './parts'

/** The id of the strip's first tab, which is no category of goods. */
const FEATURED = 1

/**
 * The blocks of the first tab, still without the id that ties them to it; page 101 adds that. The
 * daily sale runs from midnight to midnight: at 18:00 untilMidnight is 21600, so the start is
 * -64800, eighteen hours ago, and the end is 21600 seconds ahead.
 */
const featured = ({ tenant, untilMidnight }: Setting): PageBlock[] => [
  heroes(
    ['strawberry mango grapes', '当季鲜果节', '产地直发 · 坏果包赔', 'red', 'page_102'],
    [
      'cooked-rice honey-pot peanuts',
      '新米上市',
      '五常稻花香 · 当季现磨',
      'amber',
      '/pages/home/good?id=200',
    ],
    ['teapot hot-beverage bubble-tea', '一盏好茶', '高山茶园 · 精品咖啡', 'green', '/pages/home/good?id=300'],
  ),
  entries(
    5,
    ['限时秒杀', 'flashlight-fill', 'red', '/pages_third/goods/buy_now'],
    ['超值拼团', 'group-fill', 'amber', '/pages_third/goods/group'],
    ['产地众筹', 'seedling-fill', 'green', '/pages_third/goods/crowd'],
    ['群抢购', 'fire-fill', 'pink', '/pages_sub/goods/sharegroup'],
    ['领券中心', 'coupon-3-fill', 'violet', '/pages_third/me/coupon_receive'],
    ['全部分类', 'apps-2-fill', 'blue', '/pages/goods/index'],
    ['会员礼包', 'vip-crown-2-fill', 'amber', '/pages_four/member/gift_package'],
    ['种草社区', 'heart-3-fill', 'red', '/pages/community/index'],
    ['问答社区', 'question-answer-fill', 'blue', '/pages_sub/explore/index'],
    ['我的积分', 'copper-diamond-fill', 'teal', '/pages_sub/integral/index'],
    ['待付款', 'wallet-3-fill', 'green', '/pages/me/order_list?w=me&t=to_pay', counted('order.to_pay')],
    ['商品收藏', 'star-fill', 'amber', '/pages_sub/fav/index'],
    ['防伪查询', 'shield-check-fill', 'blue', 'scan://'],
    ['联系客服', 'customer-service-2-fill', 'teal', 'kefu://'],
  ),
  tiles(
    ['wrapped-gift', '新人见面礼', '满99元减20元', '/pages_third/me/coupon_receive'],
    ['cookie', '下午茶时光', '零食茶饮随心配', '/pages/home/good?id=400'],
  ),
  { type: 'seckill', ...head('限时秒杀', '手慢就没了'), num: 3 },
  {
    type: 'goods',
    ...head('今日特惠'),
    isTimingOn: 1,
    startCountDown: untilMidnight - 86_400,
    endCountDown: untilMidnight,
    col: 2.5,
    query: chosen(tenant, 8, 10, 12, 13, 3, 6),
  },
  { type: 'group', ...head('超值拼团', '人多更划算'), num: 2 },
  { type: 'crowd', ...head('产地众筹', '好物由你发起'), num: 2 },
  { type: 'sharegroup', ...head('群抢购', '群友专享价'), num: 2 },
  { type: 'moment', ...head('大家都在晒'), col: 2.5 },
  { type: 'recommend', col: 2 },
]

export const mallPages: Pages = {
  // The setting is passed on whole because featured needs the time as well as the tenant. Its
  // blocks are copied with the id FEATURED, while byCategory gives its blocks their category's id.
  // No top category may therefore have the id 1, or its goods would show under the first tab too.
  101: (setting) => ({
    name: '云栖良品',
    configContent: {
      share: { title: '云栖良品，把产地的好味道带回家' },
      bottomRight: [{ type: 'share' }, { type: 'up' }],
      flow: [
        search([{ type: 'search' }, messages], {
          combination: {
            isShow: 1,
            entryName: '更多',
            children: [
              toEntry(['扫一扫', 'qr-scan-2-line', 'blue', 'scan://']),
              toEntry(['我的优惠券', 'coupon-3-fill', 'red', '/pages_third/me/coupon']),
              toEntry(['联系客服', 'customer-service-2-fill', 'teal', 'kefu://']),
            ],
          },
        }),
        {
          type: 'multi_category',
          list: [{ id: FEATURED, name: '推荐', def: 1 }, ...tabsOf(setting.tenant)],
          state: 1,
          bgc: '#ffffff',
          fontColor: 'theme',
          hasCate: 1,
        },
        ...featured(setting).map((block) => ({ ...block, id: FEATURED })),
        ...byCategory(setting.tenant, 2),
      ],
    },
  }),

  // The banner repeats the words and icons of the first slide in featured, so a change belongs in
  // both places. Array(16).keys() yields 0 to 15, even though the array itself is empty: with a
  // companyId of 100 the last list asks for goods 1000 to 1015. The 16 is fixed and does not
  // follow the tenant's goods.
  102: ({ tenant }) => ({
    name: '当季鲜果节',
    configContent: {
      title: { bgColor: '#fff3ec' },
      bg: { bgColor: '#fff3ec' },
      topRight: [{ type: 'share' }],
      bottomRight: [{ type: 'cart' }, { type: 'kefu' }],
      flow: [
        {
          type: 'banner',
          list: [
            {
              img: hero(['strawberry', 'mango', 'grapes'], '当季鲜果节', '产地直发 · 坏果包赔', 'red'),
              link: '/pages/home/good?id=100',
            },
          ],
        },
        {
          type: 'goods',
          title: '本周主推',
          title_pos: 'center',
          title_fontBold: 1,
          title_color: '#c2321c',
          query: chosen(tenant, 2),
        },
        {
          type: 'goods',
          title: '全场好物',
          title_pos: 'center',
          title_fontBold: 1,
          title_color: '#c2321c',
          col: 2,
          show_all: 1,
          query: chosen(tenant, ...Array(16).keys()),
        },
      ],
    },
  }),
}
