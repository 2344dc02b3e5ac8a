/*
 * Builds the home page, 401, of a company whose users earn by sharing. Banners and a card of three
 * earnings lead into entries, group sales, picked goods and a closing block with two tabs. The
 * tenant is needed only to turn short numbers into goods ids.
 */
import { card, row } from '../centres/parts'
import { chosen, entries, head, heroes, messages, type Pages, search } from './parts'

/**
 * One endpoint serves the three periods, and pn is a path into its answer: 'today' becomes
 * 'today.profit'. The const assertion keeps isMoney at the literal type 1, which would otherwise
 * widen to number in the inferred return type.
 */
const earned = (name: string, period: string) => ({
  name,
  url: '/pages/member/balance',
  value: { api: '/api/vip/sale/statistics', pn: `${period}.profit`, isMoney: 1 as const },
})

export const commissionPages: Pages = {
  // The 144 is both the block's height and the card's, so they must change together. Numbers above
  // 9 carry into the tens: with a companyId of 400, chosen turns 13 into 4013.
  401: ({ tenant }) => ({
    name: '青禾优选',
    configContent: {
      bottomRight: [{ type: 'message' }, { type: 'share' }],
      flow: [
        search([{ type: 'search' }, messages]),
        heroes(
          [
            'seedling red-apple honey-pot',
            '自购省 分享赚',
            '把好物分享给朋友 · 单单有佣金',
            'green',
            '/pages/member/invite',
          ],
          [
            'mango tangerine grapes',
            '热带鲜果季',
            '树上自然熟 · 现摘现发',
            'amber',
            '/pages/home/good?id=100',
          ],
        ),
        {
          type: 'pelto',
          content: {
            height: 144,
            mt: 16,
            position: [
              card(0, 144, { radius: 16 }),
              ...row({
                top: 20,
                color: '#0f7f4c',
                figures: [
                  earned('今日收益(元)', 'today'),
                  earned('本月收益(元)', 'curr_month'),
                  earned('累计收益(元)', 'all'),
                ],
              }),
            ],
          },
        },
        entries(
          4,
          ['邀请好友', 'user-add-fill', 'green', '/pages/member/invite'],
          ['发圈素材', 'gallery-fill', 'amber', '/pages/dynamics/index'],
          ['成长学院', 'graduation-cap-fill', 'blue', '/pages/dynamics/article'],
          ['全部商品', 'apps-2-fill', 'teal', '/pages/goods/index'],
        ),
        { type: 'sharegroup', ...head('群抢购', '发到群里更好卖'), num: 2 },
        { type: 'goods', ...head('高佣好物'), col: 2, query: chosen(tenant, 6, 9, 13, 5) },
        { type: 'moment', ...head('达人种草'), col: 2, num: 4 },
        {
          type: 'unity',
          tabs: [
            { type: 'dynamics', name: '素材' },
            { type: 'article', name: '学院' },
          ],
        },
      ],
    },
  }),
}
