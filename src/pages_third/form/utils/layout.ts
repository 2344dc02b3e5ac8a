import type { SaveBody } from '@/common/api/form'
import { assembleRules, type RulesMap, validate } from './checks'
import { editableHandle, errorRuleHandle, hideHandle, type RuleMaps } from './linkage'
import { handleData } from './merge'
import { submitValue } from './values'
import {
  cellsOf,
  type FormContext,
  getAllItem,
  hasField,
  isRange,
  type LayoutRows,
  type Widget,
  type WidgetMap,
} from './widgets'

const SHOWN_ONLY = ['autoNumber', 'otherTable', 'summary']

/** Only what the user can put right as the form is now is checked. The rest is sent all the same. */
function isCheck(widget: Widget, allItem: WidgetMap): boolean {
  if (!hideHandle(widget, allItem) || !editableHandle(widget, allItem)) return false
  const isRich = widget.type === 'text' && widget.text === 'rich'
  return !isRich && !isRange(widget.type) && !SHOWN_ONLY.includes(widget.type ?? '')
}

/** The body to save, the checks of its values, and the messages of the error rules that hold. */
function getObjRules(
  rows: LayoutRows,
  { formId, recordId, isEdit, whereFrom }: FormContext,
  maps?: RuleMaps,
) {
  const allItem = getAllItem(rows)
  const obj: SaveBody = { formId, fieldData: {}, ...(isEdit && { recordId }) }
  const rules: RulesMap = new Map()
  const messages = new Set<string>()

  for (const widget of cellsOf(rows.flat())) {
    if (!hasField(widget) || widget.type === 'blank') continue
    const checks = isCheck(widget, allItem) ? assembleRules(widget) : []
    if (checks.length) rules.set(widget.field, checks)
    const errorArr = whereFrom ? [] : maps?.errorRulesMap.get(widget.field)
    for (const message of errorRuleHandle(allItem, errorArr)) messages.add(message)
    const value = submitValue(widget, whereFrom)
    if (value !== undefined) obj.fieldData[widget.field] = value
  }
  return { obj, rules, mergeArr: [...messages] }
}

/** The logic of a form without its page. It keeps nothing between calls; only the page has rule maps to give. */
export const Layout = { handleData, getObjRules, validate }
