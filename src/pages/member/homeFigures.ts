/*
 * Turns the member settings and the team's answer into what the home shows: a tag picture, rows of
 * profit cells, rows of team counts and the pace of a notice. The functions keep no state and work
 * only on their arguments. Missing data leads to a fallback in each of them.
 */
import type { MemberCentre } from '@/common/api/member'
import type { LevelCount, VipTeamOverview } from '@/common/api/member/home'
import type { MemberSettings } from '@/common/api/member/settings'
import { hasOwn } from '@/common/method'
import { sum } from '@/common/method/number'

export const INCOME_PAGE = '/pages_sub/member/income'

/**
 * Looks at own properties only. A missing key gives undefined, and the steps after it pass that
 * on, so a broken path ends quietly.
 */
const step = (at: unknown, key: string) =>
  hasOwn(at, key) ? (at as Record<string, unknown>)[key] : undefined

/** The picture of the first rule that knows the value at its path. */
export function getTagImg(record: MemberCentre, { tag }: MemberSettings): string | undefined {
  for (const { key, val } of Array.isArray(tag) ? tag : []) {
    const value = String(key).split('.').reduce(step, record)
    // Tests for undefined and not for falsiness, since level 0 is a value that a rule may know. It
    // is looked up as the string '0'.
    if (value !== undefined && hasOwn(val, String(value))) return val[String(value)]
  }
  return undefined
}

interface ProfitCell {
  label: string
  key: keyof NonNullable<MemberCentre['statistic']>
  url?: string
}

const TODAY: ProfitCell = { label: '今日收益 (元)', key: 'amt_daily_profit' }
const MONTH: ProfitCell = { label: '本月收益 (元)', key: 'amt_curmonth_profit', url: INCOME_PAGE }
const SALES: ProfitCell = { label: '本月销售 (元)', key: 'amt_curmonth_sales' }
const BALANCE: ProfitCell = { label: '账户余额 (元)', key: 'amt_account' }
const USABLE: ProfitCell = { label: '可使用 (元)', key: 'amt_withdraw', url: '/pages/member/balance' }

/**
 * The setting may be 2 or '2'. Any other value, or none, gives today's profit a row of its own.
 */
export const profitRows = ({ profitCell }: MemberSettings) =>
  Number(profitCell) === 2
    ? [
        [TODAY, MONTH],
        [BALANCE, USABLE],
      ]
    : [[TODAY], [MONTH, SALES, USABLE]]

/**
 * A list that is null or absent counts as empty, and a num that isn't a number adds 0.
 */
function teamRow(title: string, given?: LevelCount[] | null) {
  const list = given ?? []
  return { title, list, total: sum(list, ({ num }) => Number(num) || 0) }
}

export function teamRows(overview: VipTeamOverview['overview'], settings: MemberSettings) {
  const rows = [
    teamRow('今日新增', overview?.add_member_statistics),
    ...(settings.showMemberWeekMonthData
      ? [
          teamRow('本周新增', overview?.week_add_member_statistics),
          teamRow('本月新增', overview?.month_add_member_statistics),
        ]
      : []),
    {
      ...teamRow(settings.teamCountTitle || '团队总数', overview?.member_statistics),
      total: overview?.n_members ?? 0,
    },
  ]
  // Without an overview the zeros worked out above would look like real figures, so dashes replace
  // them.
  return overview ? rows : rows.map((row) => ({ ...row, total: '--' }))
}

/** The seconds that one pass of a notice takes; 0: it fits, and stands still. */
export const scrollSeconds = (textWidth: number, boxWidth: number) =>
  boxWidth && textWidth > boxWidth ? (textWidth / boxWidth) * 8 : 0
