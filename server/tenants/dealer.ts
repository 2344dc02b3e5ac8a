/*
 * Defines the dealer tenant by one call of buildTenant, which gets the brand, tabs, pages,
 * settings, people, stock pools and funds. The helpers above the call fill in what the records
 * have in common, so that the call states the differences. Pools and funds are tied by number: a
 * poolId in the funds has to be the id of an entry in pools.
 */
import type { Pool } from '../model/pools'
import { buildTenant } from './build'
import { care } from './catalogue'
import { dealerCentre } from './centres/dealer'
import { dealerTeam, tie } from './dealerTeam'
import { dealerPages } from './pages/dealer'
import type { Funds } from './tenant'

/**
 * A pool is enabled and has both funds and stock unless more says otherwise, as more is spread
 * last. Pool 503 thus keeps its stock but has no funds.
 */
const pool = (id: number, name: string, more?: Partial<Pool>): Pool => ({
  id,
  name,
  isEnabled: true,
  hasFunds: true,
  hasStock: true,
  ...more,
})

/**
 * Runs once for each of 2001 and 2004, which gives eight records. flatMap also passes an index, so
 * a second parameter added here would receive it.
 */
const poolFunds = (userId: number): Funds[] => [
  { userId, type: 'pool', poolId: 501, amount: 5_680_000 },
  { userId, type: 'pool', poolId: 502, amount: 880_000 },
  { userId, type: 'pool', poolId: 504, amount: 12_000 },
  { userId, type: 'freight', amount: 50_000 },
]

/**
 * The base of the agent records. The others spread it first and then override, so a field they
 * leave out keeps this value: 赵敏 stays at level 2 and 吴桐 keeps shop 2001. A change here reaches
 * them too.
 */
const agent = { activated: 1, level: 2, level_name: '省级代理', name: '林晓晴', shop_id: 2001, deposit: null }

/** Dealers of graded levels who order into local and into cloud stock. */
export const dealer = buildTenant({
  code: 'velmora-dealer',
  first: 2000,
  brand: '澄光日化',
  emblem: 'lotion-bottle',
  purpose: 'dealer',
  color: '2f6fed',
  tabs: [
    ['page_201', '首页'],
    ['goods', '进货'],
    ['warehouse', '云仓'],
    ['cart', '购物车'],
    ['me', '我的'],
  ],
  pages: dealerPages,
  catalogue: care,
  mine: {
    detail: { showComment: 0, address: 0, vipimg: '' },
    warehouse: {
      showBtn: 1,
      showChangeSpec: 1,
      showJHBtn: 1,
      hasPolicy: 1,
      showTeamPerformance: 1,
      showInvite: 1,
      showCloudLevel: [1, 2, 3],
      jinhuo: '我要进货',
      showGoodsNavbar: 1,
      showWaterPrint: 1,
    },
    order: {
      showFenScan: 1,
      typeMap: { purchase: 'replenish' },
      showSelectStore: 1,
      assemblyMethods: {
        title: '包装方式',
        ph: '请选择包装方式',
        arr: ['整箱原装', '礼盒分装', '陈列架套装'],
      },
    },
    ...dealerCentre,
  },
  // The others have no agent record.
  people: {
    1: {
      agent,
      tie: { ...tie(540, 2004), referrerId: undefined },
      permission: { order: 1, operate: 1, invite: 1 },
    },
    4: { agent: { ...agent, level: 1, level_name: '总代理', name: '陈掌柜', shop_id: 2002 }, tie: tie(900) },
    6: {
      tie: tie(400, 2004),
      agent: {
        ...agent,
        name: '赵敏',
        deposit: { is_need_pay_deposit: 1, pay_deposit_amt: 500_000, pay_way: 0, account_type: 6 },
      },
    },
    8: {
      agent: { ...agent, activated: 0, level: 3, level_name: '市级代理', name: '吴桐' },
      tie: tie(6, 2001),
    },
  },
  morePeople: dealerTeam,
  pools: [
    pool(501, '日化常规货款'),
    pool(502, '新品专项货款', { deductsCloudStock: true }),
    pool(503, '物料池', { hasFunds: false }),
    pool(504, '往年政策', { isEnabled: false, hasStock: false }),
    pool(505, '直播专供货款', { contract: '直播分销协议' }),
  ],
  funds: [2001, 2004].flatMap(poolFunds),
})
