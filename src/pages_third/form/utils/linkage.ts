import type { LinkageCondition, LinkageRule, RuleItem } from '@/common/api/form'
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
  customRulesMap: Map<string, LinkageEntry[]>
  /** The items of the last rule that tests the field. */
  errorRulesMap: Map<string, RuleItem[]>
}

export function getRuleMaps(rules?: LinkageRule[] | null): RuleMaps {
  const maps: RuleMaps = { customRulesMap: new Map(), errorRulesMap: new Map() }
  const add = (entry: LinkageEntry) =>
    maps.customRulesMap.set(entry.key, [...(maps.customRulesMap.get(entry.key) ?? []), entry])

  for (const rule of (rules ?? []).filter(({ disabled }) => !disabled)) {
    const items = rule.ruleItems ?? []
    const shared = { filters: rule.filters ?? [], ruleItemsMapData: items.map(({ type }) => type) }
    for (const { type, controls } of items)
      for (const { key } of controls ?? [])
        add({ ...shared, key, type, expressionConfig: rule.expressionConfig })
    for (const { key } of shared.filters) {
      maps.errorRulesMap.set(key, items)
      add({ ...shared, key, type: null })
    }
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

/** Whether any of the widget's rules with an item of these types holds; undefined when that can't be told. */
function holds({ rules = [] }: Widget, allItem: WidgetMap, types: number[]): boolean | undefined {
  try {
    return rules
      .filter(({ ruleItemsMapData }) => ruleItemsMapData.some((type) => types.includes(type)))
      .flatMap(({ filters }) => groupsOf(filters))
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
  const { sets, clears } = DECISIONS[flag]
  const entries = entriesFor(widget, flag)
  // Rules that only test a widget leave it as it is, but for a failing one: that shows what is hidden.
  if (!entries.length && !widget.hidden) return widget[flag]
  if (entries.some(({ expressionConfig }) => expressionConfig)) return widget[flag]
  const isHeld = holds(widget, allItem, [sets, clears])
  if (isHeld === undefined) return undefined
  return isHeld && entries.length ? entries.at(-1)?.type === sets : widget[flag]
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

/** The messages that keep the form from being saved; `errorArr` is the widget's entry of `errorRulesMap`. */
export function errorRuleHandle(widget: Widget, allItem: WidgetMap, errorArr: RuleItem[] = []): string[] {
  const messages = errorArr.filter(({ type }) => type === ERROR).map(({ message }) => message ?? '')
  return messages.length && holds(widget, allItem, [ERROR]) ? messages : []
}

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
