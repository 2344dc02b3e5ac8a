import { Refusal } from '../endpoint'

/** A way into a level. */
export interface Condition {
  id: number
  title: string
  /** So many pieces make the first purchase. */
  pieces?: number
  /** They are sent to an address, and not kept in the cloud warehouse. */
  isDelivered?: boolean
  /** Fen that go from the auditor's account to the new agent's. */
  grant?: number
  needsVoucher?: boolean
  /** So many dealers must be in the applicant's team. */
  teamSize?: number
  isClosed?: boolean
}

export interface Level {
  /** 1 is the highest. */
  level: number
  name: string
  /** What its dealers pay of the retail price, in percent. */
  percent: number
  conditions: Condition[]
}

export const LEVELS: Level[] = [
  {
    level: 1,
    name: '总代理',
    percent: 55,
    conditions: [
      { id: 11, title: '线下打款50万元', needsVoucher: true },
      { id: 12, title: '团队满50人', teamSize: 50 },
      { id: 13, title: '公司特批', isClosed: true },
    ],
  },
  { level: 2, name: '省级代理', percent: 65, conditions: [{ id: 21, title: '首次进货120件', pieces: 120 }] },
  {
    level: 3,
    name: '市级代理',
    percent: 75,
    conditions: [
      { id: 31, title: '首次进货60件', pieces: 60 },
      { id: 32, title: '上级划拨货款200元', grant: 20_000 },
      { id: 33, title: '门店加盟（暂停）', isClosed: true },
    ],
  },
  {
    level: 4,
    name: '特约经销商',
    percent: 85,
    conditions: [{ id: 41, title: '首次进货24件', pieces: 24, isDelivered: true }],
  },
  { level: 5, name: '分销商', percent: 92, conditions: [{ id: 51, title: '资料审核通过' }] },
]

export function findLevel(level: number | undefined): Level {
  const found = LEVELS.find((one) => one.level === level)
  if (!found) throw new Refusal(404, '代理级别不存在')
  return found
}

/** Without an id, the level's first. */
export function findCondition(level: number, conditionId?: number): Condition {
  const found = findLevel(level).conditions.find(({ id }) => !conditionId || id === conditionId)
  if (!found || found.isClosed) throw new Refusal(400, '该加入条件不可选')
  return found
}

export const priceAtLevel = (level: number | undefined, retail: number) =>
  Math.round((retail * findLevel(level).percent) / 100)
