import type { Id } from '@/common/api'
import type { FieldData, FormDefinition, RecordSet } from '@/common/api/form'
import type { CustomButton } from '@/common/api/form/buttons'
import { pageAddress } from '@/common/method/url'
import { engineSubject } from '@/common/payments'
import { handleData } from './merge'
import { cellsOf, type FieldWidget, type FormContext, getAllItem, hasField, type WidgetMap } from './widgets'

/** The record that a button acts on. A chooser that was opened from a new record has no id. */
export interface RecordInHand {
  formId: Id
  recordId?: Id
}

/** Whether the page that a button is pressed on shows the record as it is `now`. */
export type ShownCheck = (now: FormDefinition) => Promise<boolean>

/** A custom button, or one of the two entries that every record has. */
export interface ButtonEntry extends CustomButton {
  action?: 'edit' | 'delete'
  color?: 'red'
}

const PLACES = { list: 1, detail: 2 } as const
const MOST_INLINE = 3
const BY_FIELD = 1

const OWN_ENTRIES: ButtonEntry[] = [
  { id: 'edit', name: '修改', action: 'edit' },
  { id: 'delete', name: '删除', action: 'delete', color: 'red' },
]

/** The buttons that a place shows side by side, and those behind its "more". */
export function splitButtons(all: CustomButton[] | null | undefined, place: keyof typeof PLACES) {
  const shown = (all ?? []).filter(({ addresses }) => addresses?.includes(PLACES[place]) ?? true)
  return { onli: shown.slice(0, MOST_INLINE), more: [...shown.slice(MOST_INLINE), ...OWN_ENTRIES] }
}

export const formPage = (query: Record<string, Id | undefined>) =>
  pageAddress('/pages_third/form/layout', query)

export const valuesOf = ({ fields }: FormDefinition): FieldData =>
  Object.fromEntries((fields ?? []).map(({ key, value }) => [key, value]))

/** The form that a relation field relates to, and the first record that it holds. */
export function relatedBy({ fields }: FormDefinition, key?: string): Partial<RecordInHand> {
  const field = fields?.find((known) => known.key === key)
  const recordId = (field?.value as RecordSet | null | undefined)?.formData?.[0]?.recordId
  return { formId: field?.associateConfig?.formId, recordId }
}

export function triggerInputs({ buttonActions }: CustomButton, values: FieldData): FieldData {
  const keys = (buttonActions ?? []).flatMap(({ inputs }) => inputs ?? [])
  return Object.fromEntries(keys.map((key) => [key, values[key]]))
}

export const fillContext = (record: RecordInHand): FormContext => ({
  ...record,
  isEdit: true,
  whereFrom: 'btn_dialog',
})

export interface FillForm {
  /** What a button lets the user fill, in the order of the layout and shown whatever the form says. */
  widgets: FieldWidget[]
  /** What their formulas read: they and the rest of the record. */
  sources: WidgetMap
}

export function fillForm(button: CustomButton, definition: FormDefinition, record: RecordInHand): FillForm {
  const all = cellsOf(handleData(definition, fillContext(record)).flat()).filter(hasField)
  const widgets = all.flatMap((widget) => {
    const write = button.write?.writeType?.writeFields?.find(({ fieldKey }) => fieldKey === widget.field)
    if (!write) return []
    const customField = { ...widget.customField, hidden: false, required: write.required }
    return { ...widget, customField, hidden: false, hiddenOnAdding: false, editable: !!write.editable }
  })
  return { widgets, sources: getAllItem([all, widgets]) }
}

/** A list is its parts joined by ",": related records by their ids, layers by their names, files by their addresses. */
function asText(value: unknown): string {
  if (Array.isArray(value)) return value.map(asText).join(',')
  if (!value || typeof value !== 'object') return String(value ?? '')
  const { formData, recordId, label, url } = value as FieldData
  return asText(formData ?? recordId ?? label ?? url)
}

/**
 * The address that a button opens. It isn't the server's own when a page of the app is handed a record's values:
 * one of them may be a link that somebody has typed.
 */
export function redirectAddress({ redirect }: CustomButton, values: FieldData) {
  const { redirectUrl, redirectParams } = redirect?.mobile ?? {}
  if (!redirectUrl) return
  const params = redirectParams ?? []
  const pairs = params.map(({ paramKey, valueType, value }) => {
    const text = valueType === BY_FIELD ? encodeURIComponent(asText(values[value ?? ''])) : (value ?? '')
    return `${paramKey}=${text}`
  })
  const isServersOwn = !redirectUrl.startsWith('/') || params.every(({ valueType }) => valueType !== BY_FIELD)
  const mark = redirectUrl.includes('?') ? '&' : '?'
  return { url: pairs.length ? redirectUrl + mark + pairs.join('&') : redirectUrl, isServersOwn }
}

/** What a pay button pays; `amountTotal` is in fen. */
export function paymentOf({ redirect }: CustomButton) {
  const params = new Map(redirect?.mobile?.redirectParams?.map(({ paramKey, value }) => [paramKey, value]))
  const [orderNo, payTransId] = [params.get('orderNo'), params.get('payTransId')]
  if (!orderNo || !payTransId) return
  const [title, amountTotal] = [String(params.get('title') ?? ''), Number(params.get('payAmount')) || 0]
  return { orderNo: String(orderNo), title, amountTotal, payTransId }
}

/** Names what a pay button pays among the payments under way. */
export const paidBy = (button: CustomButton) => engineSubject(paymentOf(button)?.payTransId)
