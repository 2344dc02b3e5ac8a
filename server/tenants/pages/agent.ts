/*
 * Decorates a bakery's home page, 301, and a page of material series, 302. The home page mixes
 * fixed banners and entries with blocks derived from the tenant's categories and goods ids.
 */
import { buyersView } from '../centres/agent'
import {
  byCategory,
  chosen,
  entries,
  head,
  heroes,
  messages,
  type Pages,
  search,
  tabsOf,
  tiles,
} from './parts'

/**
 * Shared by the title bar and the background of 301, so that the two keep one colour.
 */
const CREAM = '#fdf6ec'

export const agentPages: Pages = {
  // The strip's tabs and the goods blocks after it both come from the top categories and carry the
  // same ids, which is how a tab finds its goods. Their titles are hidden because the tab already
  // names them. The copy of buyersView.content changes the margins without touching the imported
  // object.
  301: ({ tenant }) => ({
    name: '拾味烘焙',
    configContent: {
      title: { bgColor: CREAM, frontColor: '#4a3a33' },
      bg: { bgColor: CREAM },
      bottomRight: [{ type: 'share' }],
      flow: [
        search([{ type: 'search' }, messages], { isThemeColor: 0 }),
        heroes(
          ['croissant bread bagel', '当日现烤', '清晨出炉 · 口口新鲜', 'teal', '/pages/home/good?id=100'],
          [
            'birthday-cake cupcake candy',
            '生日蛋糕',
            '可写祝福 · 两小时送达',
            'pink',
            '/pages/home/good?id=200',
          ],
        ),
        {
          ...entries(
            4,
            ['商品管理', 'store-2-fill', 'amber', '/pages_sub/goods/manage_list?t=all'],
            ['开单收款', 'bill-fill', 'red', '/pages_third/pos/index'],
            ['店铺数据', 'bar-chart-box-fill', 'teal', '/pages_third/shop/overview'],
            ['我的客户', 'contacts-book-2-fill', 'violet', '/pages/me/relation/index'],
          ),
          identity: ['seller'],
        },
        { type: 'pelto', content: { ...buyersView.content, mt: 20, mb: 0 } },
        tiles(
          ['moon-cake', '节日礼盒', '送礼有心意', '/pages/home/good?id=300'],
          ['admission-tickets', '领券下单', '周末随心购', '/pages_third/me/coupon_receive'],
        ),
        {
          type: 'goods',
          ...head('招牌必点', '回头客的选择'),
          col: 2.5,
          query: chosen(tenant, 1, 4, 6, 0, 5),
        },
        { type: 'multi_category', layout: 'tile', list: tabsOf(tenant), fontColor: 'theme' },
        ...byCategory(tenant, 1).map((block) => ({ ...block, hide_title: 1 as const })),
      ],
    },
  }),
  302: () => ({ name: '素材系列', configContent: { title: {}, flow: [{ type: 'series' }] } }),
}
