import type { SellingPolicy } from '@/common/api/dealer'
import { buildTenant } from './build'
import { care } from './catalogue'
import { dealerCentre } from './centres/dealer'

const pool = (policyId: number, policyName: string, more: Partial<SellingPolicy>): SellingPolicy => ({
  policyId,
  policyName,
  policyEnable: 1,
  rechargeShow: 1,
  rechargeEnable: 1,
  hasStock: 1,
  amtTotal: 0,
  amtAvailable: 0,
  ...more,
})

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
  catalogue: care,
  mine: {
    warehouse: { showBtn: 1, hasPolicy: 1, showInvite: 1, showCloudLevel: [1, 2, 3], jinhuo: '我要进货' },
    ...dealerCentre,
  },
  // The others have no agent record.
  people: {
    1: { agent, permission: { order: 1, operate: 1, invite: 1 } },
    4: { agent: { ...agent, level: 1, level_name: '总代理', name: '陈掌柜', shop_id: 2002 } },
    8: { agent: { ...agent, activated: 0, level: 3, level_name: '市级代理', name: '吴桐' } },
  },
  policies: [
    pool(501, '日化常规货款', { amtTotal: 5_680_000, amtAvailable: 5_200_000 }),
    pool(502, '新品专项货款', { amtTotal: 880_000, amtAvailable: 880_000 }),
    pool(503, '物料池', { rechargeShow: 0, rechargeEnable: 0 }),
    pool(504, '往年政策', { policyEnable: 0, hasStock: 0, amtTotal: 12_000, amtAvailable: 12_000 }),
  ],
})
