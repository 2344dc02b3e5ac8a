import type { Flag } from '..'
import type { ExpressionConfig } from './fields'

/** Shows, hides, frees or locks fields, or refuses to save, by the values of other fields. */
export interface LinkageRule {
  disabled?: Flag
  ruleItems?: RuleItem[] | null
  filters?: LinkageCondition[] | null
  /** The server decides, in place of the `filters`. */
  expressionConfig?: ExpressionConfig | null
}

export interface RuleItem {
  /** 1 show, 2 hide, 3 editable, 4 read-only, 6 error. */
  type: number
  /** The fields that it acts on. */
  controls?: { key: string }[] | null
  /** Of an error. */
  message?: string
}

export interface LinkageCondition {
  /** The field tested. */
  key: string
  /**
   * 2 and 3 text, 6 number, 10 options by value, 11 options by name, 14 count, 15 date, 24 region,
   * 29 related record, 30 ticked list.
   */
  dataType: number
  /** The operator; its meaning depends on `dataType`. */
  filterType?: number
  /** The operator for a date with fixed operands. */
  dateRange?: number
  values?: unknown[] | null
  value?: number | string | null
  min?: number | string | null
  max?: number | string | null
  startDate?: string | number | null
  endDate?: string | number | null
  /** The operands are the values of the fields in `dynamicList`. */
  dynamicSource?: Flag
  dynamicList?: { key: string }[] | null
  /** 2: the last of a group of conditions that must all hold. */
  spliceType?: number
}
