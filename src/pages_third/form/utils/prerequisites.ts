import { isEmpty } from '@/common/method/form'
import { widgetNow } from './current'
import { relatedRecords } from './relations'
import { submitValue } from './values'
import type { FieldWidget, Widget, WidgetMap } from './widgets'

const passedRecords = (widget: Widget) =>
  widget.showType === 'selectJoint' ? [] : relatedRecords(widget).map(({ fieldData }) => fieldData)

/** Gathers the values of the fields that must be filled first; `name` is that of the first empty one. */
export function isAllowTrigger({ customField }: FieldWidget, allItem: WidgetMap) {
  const { relateRequest, relateFields } = customField.associateConfig ?? {}
  const preData: Record<string, unknown> = {}
  for (const { key, type } of (relateRequest && relateFields) || []) {
    const needed = allItem[key] && widgetNow(allItem[key], allItem)
    if (!needed) break
    if (isEmpty(needed.value)) return { allow: false, preData, name: needed.customField?.name ?? '' }
    preData[key] = type === 1 ? passedRecords(needed) : submitValue(needed)
  }
  return { allow: true, preData }
}

/** The relation fields that can only be chosen once the given field is filled. */
export function dependentsOf(key: string, allItem: WidgetMap): Widget[] {
  return Object.values(allItem).filter((widget): widget is Widget => {
    const config = widget?.type === 'relation' ? widget.customField?.associateConfig : undefined
    return !!config?.relateRequest && !!config.relateFields?.some((needed) => needed.key === key)
  })
}
