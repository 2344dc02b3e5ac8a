import { banner, hero } from '../media'
import { buildTenant } from './build'
import { food } from './catalogue'
import { commissionCentre } from './centres/commission'
import { commissionPages } from './pages/commission'

/** Members who share goods and earn commissions. */
export const commission = buildTenant({
  code: 'velmora-commission',
  first: 4000,
  brand: '青禾优选',
  emblem: 'seedling',
  purpose: 'commission',
  color: '0f7f4c',
  tabs: [
    ['page_401', '首页'],
    ['community', '种草'],
    ['member_team', '团队'],
    ['balance', '收益'],
    ['me', '我的'],
  ],
  pages: commissionPages,
  catalogue: { ...food, warehouses: { 新鲜水果: '产地仓' } },
  mine: {
    ...commissionCentre,
    community: { header_config: 'topic_rank', topic_limited: 4 },
    detail: {
      showGoVip: 1,
      headFull: 0,
      showbtr: 1,
      recommend_postop: 1,
      recommend_cell: 3,
      share: { bg: '#ffe3a3', color: '#6b3d00' },
    },
    group: { topimg: hero(['red-apple', 'wrapped-gift'], '好物一起拼', '人满即发货，不成团全额退', 'amber') },
    member: {
      inviteTitle: '邀请好友赚佣金',
      objective: { textStl: { color: '#ad5400', fontWeight: 500 } },
      showMemberWeekMonthData: 1,
      salesSchedule: 1,
      showSettlementIncome: 1,
      upImg: banner(['crown', 'seedling'], '升级合伙人', '查看我的业绩进度', 3),
      upImgUrl: '/pages_third/level/index',
    },
  },
})
