/*
 * Turns one team row into what a list shows of it: a picture chosen by rules, whether the row
 * opens, a line of small print, and labelled figures. Nothing is stored; each result depends on
 * the row, the settings and the list type. ROW_FIGURES has no entry for the members and
 * recommended lists, so a caller must expect undefined there.
 */
import type { MemberSettings, MemberTagRule } from '@/common/api/member/settings'
import type { TeamRow } from '@/common/api/team/members'
import { getSum } from '@/common/filters/money'
import { isGiven } from '@/common/method'
import type { Figure } from '@/components/display/figureCells.vue'
import { LIST } from './tabs'

/**
 * Goes one key down, or hands the same value on when the key is not its own. Object() turns null
 * and undefined into an empty object, so hasOwn does not throw on them.
 */
const step = (value: unknown, key: string) =>
  Object.hasOwn(Object(value), key) ? (value as Record<string, unknown>)[key] : value

/** The picture of a row's level. A step of the path that the row lacks is passed over. */
export function getTagImg(row: TeamRow, rules?: MemberTagRule[]): string | undefined {
  for (const { listKey, val } of rules ?? []) {
    // For listKey 'info.level' and the row { level: 2 }, 'info' is missing, so the row itself goes
    // on to 'level' and found is '2'.
    const found = String((listKey ?? '').split('.').reduce<unknown>(step, row))
    // The first rule with a matching entry wins; a rule without one leaves the turn to the next.
    if (val && Object.hasOwn(val, found)) return val[found]
  }
  return undefined
}

/**
 * see_under outweighs hideTeamSeeMore, but neither opens a row outside a 'commission' company.
 */
export const opensTeam = (row: TeamRow, companyType: string | undefined, settings: MemberSettings) =>
  companyType === 'commission' && (!!row.see_under || !settings.hideTeamSeeMore)

/** The small print below a member's name. */
export function rowNote(row: TeamRow, listType: number, settings: MemberSettings): string {
  if (listType === LIST.recommended)
    return `贡献收益(元):  ${getSum(row.amt_award)}　成员数量(人):  ${row.n_members ?? 0}`
  const bought = settings.showTeamGroupNum ? `已拼${row.over_group_num ?? 0}次` : `已购买${row.order_num}单`
  const isCounted = !settings.hidePurchasedOrder && isGiven(row.order_num)
  // A missing date or an uncounted order drops out before the join, so no separator stands alone.
  return [row.invite_day && `${row.invite_day} 加入`, isCounted && bought].filter(Boolean).join(' | ')
}

const count = (label: string, value?: number) => ({ label, value: value ?? 0 })
const yuan = (label: string, fen?: number) => ({ label, value: getSum(fen) })

/** The figures of a row, in the lists that have them. */
export const ROW_FIGURES: Partial<Record<number, (row: TeamRow) => Figure[]>> = {
  [LIST.levels]: (row) => [
    count(`${row.level_name ?? ''}数量(人)`, row.n_members),
    yuan('累计收益(元)', row.amt_award),
    yuan('累计销售额(元)', row.amt_sales),
  ],
  [LIST.levelMembers]: (row) => [
    count('团队数量(人)', row.n_members),
    yuan('个人贡献收益(元)', row.amt_total),
    yuan('个人贡献销售额(元)', row.amt_sales),
  ],
  [LIST.recommendedFigures]: (row) => [
    count('团队数量(人)', row.n_members),
    count('累计订单数(单)', row.order_count),
    yuan('累计销售额(元)', row.amt_total_sales),
  ],
}
