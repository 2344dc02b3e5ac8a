import type { ActivityGrade, PolicyActivity } from '@/common/api/policy/activity'
import { sum } from '@/common/method/number'

/** The shares being chosen, by grade. */
export type Counts = Record<number, number>

/** Fen as ten-thousands of yuan. */
export const wanText = (fen?: number) => `${Number(((fen ?? 0) / 1_000_000).toPrecision(12))}W`

/** What the chosen shares leave of the amount, and how many of each grade it would bear. */
export function weighChoice({ activeType, availableAmount, gradeList }: PolicyActivity, counts: Counts) {
  const unitOf = (grade: ActivityGrade) => (activeType === 'common' ? grade.gradeAmt : grade.downPayment) ?? 0
  const grades = (gradeList ?? []).map((grade) => ({ ...grade, _num: counts[grade.gradeId] ?? 0 }))
  const left = (availableAmount ?? 0) - sum(grades, (grade) => grade._num * unitOf(grade))
  // A grade without a price has no share to give.
  const rows = grades.map((grade) => ({
    ...grade,
    limit: unitOf(grade) > 0 ? Math.floor(left / unitOf(grade)) + grade._num : 0,
  }))
  const chosen = rows.filter(({ _num }) => _num > 0)
  return { rows, chosen, balance: Math.max(left, 0), isOver: chosen.some(({ _num, limit }) => _num > limit) }
}
