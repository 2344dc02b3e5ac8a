/*
 * Builds the dealers' home page, 201: team and performance blocks around a grid of shortcuts, then
 * goods by tag and by category. The categories are read from the tenant when the page is asked
 * for.
 */
import { counted, entries, head, heroes, type Pages, search, topCategories } from './parts'

export const dealerPages: Pages = {
  // The order entry's fifth item is merged into it by toEntry and adds the badge. The upgrade
  // banner is a block from heroes with level laid over it. At most three top categories get a
  // goods block, and a tenant with fewer gets fewer. Those blocks carry no id, as there is no
  // strip here to choose between them.
  201: ({ tenant }) => ({
    name: '澄光日化',
    configContent: {
      bottomRight: [{ type: 'kefu' }],
      flow: [
        search([{ type: 'search' }]),
        { type: 'team_data' },
        entries(
          4,
          ['我要进货', 'shopping-cart-2-fill', 'blue', '/pages/goods/index'],
          [
            '我的订单',
            'file-list-3-fill',
            'amber',
            '/pages/me/order_list?w=me&t=all',
            counted('order.to_pay'),
          ],
          ['我的云仓', 'archive-2-fill', 'teal', '/pages/warehouse/index'],
          ['我的团队', 'team-fill', 'violet', '/pages/warehouse/team'],
          ['价格表', 'price-tag-3-fill', 'pink', '/pages_sub/goods/price'],
          ['邀请代理', 'user-add-fill', 'green', '/pages_sub/agent/invite'],
          ['政策活动', 'gift-2-fill', 'red', '/pages_third/active/index?id=601'],
          ['授权证书', 'award-fill', 'navy', '/pages_sub/agent/book'],
        ),
        { type: 'performance' },
        {
          ...heroes([
            'trophy gem-stone rocket',
            '升级总代理',
            '更低进货价 · 更高返点',
            'blue',
            '/pages_sub/agent/upgrade_apply',
          ]),
          level: [2, 3],
        },
        { type: 'goods', ...head('本月主推'), col: 2.5, query: { condition: 'goods_tag', goods_tag: 1 } },
        ...topCategories(tenant)
          .slice(0, 3)
          .map(({ id, name }) => ({
            type: 'goods' as const,
            ...head(name),
            num: 2,
            query: { condition: 'cat_id', cat_id: id },
          })),
      ],
    },
  }),
}
