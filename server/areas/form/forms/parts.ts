import type {
  ColumnSettings,
  FieldData,
  FieldDataType,
  FormDefinition,
  FormField,
  FormView,
  FormWidget,
  LinkageCondition,
  LinkageRule,
  WidgetType,
} from '@/common/api/form'
import type { CustomButton } from '@/common/api/form/buttons'

export const CUSTOMERS = 1001
export const VISITS = 1002
export const EXPENSES = 1003

/** A field, the widget that shows it, and what only the server knows of it. */
export interface Field extends FormField {
  name: string
  widget: FormWidget & { type: WidgetType }
  /** Only the server's own actions change it. */
  isLocked?: boolean
  /** Of an automatic number. */
  prefix?: string
  /** Of an automatic relation: the related form's field that points back here. */
  backKey?: string
  /** Of a relation: whether a record is offered, given the fields that are filled first. */
  offers?(values: FieldData, preData: FieldData): boolean
  /** Of a relation: whether an offered record can be chosen. */
  accepts?(values: FieldData): boolean
  subForm?: Form
}

export interface Button extends CustomButton {
  /** Left out: every record has it. */
  when?(values: FieldData): boolean
  /** The changes that its trigger makes, given the inputs that were sent. */
  act?(inputs: FieldData): FieldData
  /** The field whose yuan it pays to the company, and what changes once they are paid. */
  pays?: { key: string; changes: FieldData }
}

export interface Form extends Pick<FormDefinition, 'rules' | 'popUpConfig'> {
  formId: number
  name: string
  titleKey: string
  fields: Field[]
  widgets: FormWidget[]
  views?: (FormView & { lists?(values: FieldData): boolean })[]
  /** The ids of the views that each entrance offers. */
  entrances?: Record<string, number[]>
  buttons?: Button[]
  /** By their ids. */
  expressions?: Record<string, (inputs: FieldData) => unknown>
  /** Why a record can't be saved. */
  complaint?(values: FieldData): string | false
  /** Why a record can no longer be changed or removed. */
  closed?(values: FieldData): string | false
}

const DATA_TYPES: Partial<Record<WidgetType, FieldDataType>> = {
  number: 'NUMBER',
  date: 'DATE',
  datetime: 'DATE',
  time: 'DATE',
  area: 'AREA',
  image: 'PHOTO',
  ocr: 'PHOTO',
  check: 'OPTION',
  select: 'OPTION',
  flowSelect: 'OPTION',
  switch: 'OPTION',
  relation: 'ASSOCIATION_FORM',
  autoRelation: 'ASSOCIATION_FORM',
  subTable: 'SUB_TABLE',
  cascader: 'LAYER_RELATION',
  attachments: 'ATTACHMENT',
}

type Settings = Partial<Omit<Field, 'widget'>> & { widget?: FormWidget }

export const field = (type: WidgetType, key: string, name: string, settings: Settings = {}): Field => ({
  key,
  name,
  type: DATA_TYPES[type] ?? 'TEXT',
  widgetType: type,
  ...settings,
  widget: { ...(type === 'text' && { text: 'singleline' }), ...settings.widget, type, field: key },
})

export const options = (names: Record<string, string>) =>
  Object.entries(names).map(([value, name]) => ({ name, value }))

export const YES_OR_NO = options({ open: '是', close: '否' })

export const YUAN: Settings = {
  unit: '元',
  showThousandFlag: true,
  restrains: { limit: true, min: 0, max: 1_000_000, scale: 2 },
}

export const BLANK: FormWidget = { type: 'blank' }

interface Group {
  title: string
  parts: (Field | FormWidget | Group)[]
}

export const group = (title: string, ...parts: Group['parts']): Group => ({ title, parts })

/** The fields and the layout of a form. In a group, each field stands in a line of its own. */
export function layOut(...parts: Group['parts']): Pick<Form, 'fields' | 'widgets'> {
  const fields: Field[] = []
  function place(part: Group['parts'][number], isInGroup: boolean): FormWidget {
    if ('parts' in part)
      return { type: 'group', title: part.title, widgets: part.parts.map((one) => place(one, true)) }
    if ('widget' in part) fields.push(part)
    const widget = 'widget' in part ? part.widget : part
    return isInGroup ? { type: 'line', widgets: [widget] } : widget
  }
  return { widgets: parts.map((part) => place(part, false)), fields }
}

/** The settings of a relation to another form, which shows some of its columns and filters by some. */
export const relatesTo = (formId: number, shown: Record<string, ColumnSettings>, filters: string[] = []) => ({
  formId,
  fieldsToShow: shown,
  fieldsToShift: filters.map((key) => ({ key })),
})

export const RULE = { show: 1, hide: 2, free: 3, lock: 4, error: 6 } as const

export const rule = (type: number, keys: string[], ...filters: LinkageCondition[]): LinkageRule => ({
  ruleItems: [{ type, controls: keys.map((key) => ({ key })) }],
  filters,
})

export const errorRule = (message: string, ...filters: LinkageCondition[]): LinkageRule => ({
  ruleItems: [{ type: RULE.error, message }],
  filters,
})

/** A button's form for some fields of this record, or of the one that `relationFieldKey` relates to. */
export const fills = (required: Record<string, boolean>, relationFieldKey?: string): Partial<Button> => ({
  clickType: 3,
  write: {
    writeObject: { type: relationFieldKey ? 2 : 1, relationFieldKey },
    writeType: {
      type: 1,
      writeFields: Object.entries(required).map(([fieldKey, required]) => ({
        fieldKey,
        required,
        editable: true,
      })),
    },
  },
})

/** A button that adds a record to a form related to this record, or to the one that `relationFieldKey` relates to. */
export const adds = (addRelationFieldKey: string, relationFieldKey?: string): Partial<Button> => ({
  clickType: 3,
  write: {
    writeObject: { type: relationFieldKey ? 2 : 1, relationFieldKey },
    writeType: { type: 2, addRelationFieldKey },
  },
})
