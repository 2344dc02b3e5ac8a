import type { Flag, Id } from '..'
import type { FormField } from './fields'
import type { LinkageRule } from './rules'

export type * from './fields'
export type * from './records'
export type * from './rules'

declare module '..' {
  interface Calls {
    'GET /api/form/:formId': { params: { formId: Id }; data: FormDefinition }
    /** The definition, each field with the record's `value`. */
    'GET /api/form/record/detail': { params: { formId: Id; recordId: Id }; data: FormDefinition }
    'POST /api/form/expression/result': {
      params: { formId: Id; expressionId: Id; preData: Record<string, unknown> }
      data: { result?: unknown }
      changes: false
    }
    /** The upload signatures by field key. */
    'GET /api/form/upload/secretkey': {
      params: { formId: Id; recordId?: Id; fieldKeys: string }
      data: Record<string, string>
    }
  }
}

export interface FormDefinition {
  /** Of a sub form. */
  formId?: Id
  name?: string
  layout?: { widgets?: FormWidget[] | null } | null
  fields?: FormField[] | null
  rules?: LinkageRule[] | null
  /** The notice before a new record; `state`: it is shown. */
  popUpConfig?: { state?: Flag; title?: string; tips?: string } | null
  viewConfigs?: FormView[] | null
}

/** One way to list a form's records. All but `id` and `viewName` are field keys. */
export interface FormView {
  id: Id
  viewName?: string
  fieldsToShow?: string[] | null
  /** The fields to filter by. */
  fieldsToShift?: string[] | null
  imageKey?: string
  summaryKey?: string
}

/** Only filters have these. */
type RangeType = 'dateRange' | 'dateTimeRange' | 'timeRange'

export type WidgetType =
  | 'text'
  | 'number'
  | 'date'
  | 'datetime'
  | 'time'
  | RangeType
  | 'area'
  | 'image'
  | 'ocr'
  | 'check'
  | 'select'
  | 'flowSelect'
  | 'switch'
  | 'autoNumber'
  | 'relation'
  | 'autoRelation'
  | 'subTable'
  | 'otherTable'
  | 'summary'
  | 'cascader'
  | 'attachments'
  | 'group'
  | 'blank'

/** An element of the layout: a field's widget, a group of lines and groups, or a line of widgets. */
export interface FormWidget {
  type?: WidgetType | (string & {})
  /** The key of the field that it shows. */
  field?: string
  widgets?: FormWidget[] | null
  /** A group's heading. */
  title?: string
  /** The help behind the label. */
  desc?: string
  placeholder?: string
  /** A saved record offers to copy the value. */
  copy?: Flag
  /** Anything else has several lines. */
  text?: 'singleline' | 'rich' | (string & {})
  /** How a number is entered; of a text, the ways to enter it, such as "scan". */
  method?: 'input' | 'counter' | 'slider' | '' | string[] | null
  showType?: RelationShowType
  selectJoint?: {
    /** The parts of a record's line. `type` 1: `value` as it stands, 2: the field of that key. */
    jointContent?: { type: number; value?: string }[] | null
    /** Shown when there is no record to choose. */
    defaultText?: string
  } | null
  /** The label of a relation's add button. */
  buttonName?: string
  /** The document that an "ocr" widget reads. */
  subType?: 'license' | 'idCardFace' | 'idCardBack' | (string & {})
  /** The field that each recognised item fills. */
  fieldMap?: Record<string, string> | null
}

type RelationShowType = 'select' | 'table' | 'selectJoint'
