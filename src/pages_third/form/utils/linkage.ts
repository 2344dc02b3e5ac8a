import type { LinkageCondition, LinkageRule } from '@/common/api/form'
import { evaluate } from './conditions'
import { hasField, type LinkageEntry, type Widget, type WidgetMap } from './widgets'

const [SHOW, HIDE, EDITABLE, READ_ONLY, ERROR] = [1, 2, 3, 4, 6] as const

/** A flag of a widget, with the types of the rule items that set and clear it. */
const DECISIONS = {
  hidden: { sets: HIDE, clears: SHOW },
  editable: { sets: EDITABLE, clears: READ_ONLY },
}
type LinkedFlag = keyof typeof DECISIONS

/** Both by field key. */
export interface RuleMaps {
  /** The rule items that act on the field. */
  customRulesMap: Map<string, LinkageEntry[]>
  /** The rules with an error that test the field. */
  errorRulesMap: Map<string, LinkageRule[]>
}

export function getRuleMaps(rules?: LinkageRule[] | null): RuleMaps {
  const maps: RuleMaps = { customRulesMap: new Map(), errorRulesMap: new Map() }
  const add = <T>(map: Map<string, T[]>, key: string, one: T) => map.set(key, [...(map.get(key) ?? []), one])

  for (const rule of (rules ?? []).filter(({ disabled }) => !disabled)) {
    const { expressionConfig } = rule
    const [items, filters] = [rule.ruleItems ?? [], rule.filters ?? []]
    for (const { type, controls } of items)
      for (const { key } of controls ?? []) add(maps.customRulesMap, key, { type, filters, expressionConfig })
    if (items.some(({ type }) => type === ERROR))
      for (const key of new Set(filters.map((tested) => tested.key))) add(maps.errorRulesMap, key, rule)
  }
  return maps
}

/** The conditions of a group are joined by "and", the groups by "or". */
function groupsOf(conditions: LinkageCondition[]): LinkageCondition[][] {
  const groups: LinkageCondition[][] = [[]]
  for (const condition of conditions) {
    groups.at(-1)?.push(condition)
    if (condition.spliceType === 2) groups.push([])
  }
  return groups
}

/** Whether any of the rules holds; undefined when that can't be told. */
function holds(rules: Pick<LinkageRule, 'filters'>[], allItem: WidgetMap): boolean | undefined {
  try {
    return rules
      .flatMap(({ filters }) => groupsOf(filters ?? []))
      .map((group) => group.map((condition) => evaluate(condition, allItem)))
      .some((results) => results.includes(true) && !results.includes(false))
  } catch {
    return undefined
  }
}

function entriesFor({ rules = [] }: Widget, flag: LinkedFlag): LinkageEntry[] {
  const { sets, clears } = DECISIONS[flag]
  return rules.filter(({ type }) => type === sets || type === clears)
}

/** The flag as the rules have it now. The last entry decides, whichever rule it is that holds. */
function decide(widget: Widget, allItem: WidgetMap, flag: LinkedFlag): boolean | undefined {
  const entries = entriesFor(widget, flag)
  if (entries.some(({ expressionConfig }) => expressionConfig)) return widget[flag]
  const isHeld = holds(entries, allItem)
  if (isHeld === undefined) return undefined
  return isHeld ? entries.at(-1)?.type === DECISIONS[flag].sets : widget[flag]
}

/** Whether a widget is shown. A rule that can't be evaluated hides nothing. */
export function hideHandle(widget: Widget, allItem: WidgetMap): boolean {
  if (widget.hiddenOnAdding && !widget.isEdit) return false
  return !decide(widget, allItem, 'hidden')
}

export const isDrawn = (widget: Widget, allItem: WidgetMap): boolean =>
  hasField(widget) && widget.type !== 'blank' && hideHandle(widget, allItem)

/** Whether a widget may be edited. A rule that can't be evaluated changes nothing. */
export const editableHandle = (widget: Widget, allItem: WidgetMap): boolean =>
  decide(widget, allItem, 'editable') ?? !!widget.editable

/** The messages that keep the form from being saved; `errorArr` is a field's entry of `errorRulesMap`. */
export const errorRuleHandle = (allItem: WidgetMap, errorArr: LinkageRule[] = []): string[] =>
  errorArr
    .filter((rule) => holds([rule], allItem))
    .flatMap(({ ruleItems }) => ruleItems ?? [])
    .filter(({ type }) => type === ERROR)
    .map(({ message }) => message ?? '')

/** The rules of a widget that the server decides, each with what its answer does. */
export function serverDecisions(widget: Widget) {
  return (['hidden', 'editable'] as const).flatMap((flag) =>
    entriesFor(widget, flag).flatMap(({ type, expressionConfig }) => {
      const take = (result: unknown) => {
        widget[flag] = type === DECISIONS[flag].sets ? !!result : !result
      }
      return expressionConfig ? [{ expressionConfig, take }] : []
    }),
  )
}
