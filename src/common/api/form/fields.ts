import type { Flag, Id } from '..'
import type { FormDefinition, WidgetType } from '.'
import type { DetailValue } from './records'

export type FieldDataType =
  'NUMBER' | 'OPTION' | 'AREA' | 'LAYER_RELATION' | 'ASSOCIATION_FORM' | 'SUB_TABLE' | 'PHOTO' | (string & {})

export interface FormField {
  key: string
  name?: string
  /** A smaller label after the name. */
  alias?: string
  type?: FieldDataType
  widgetType?: WidgetType | (string & {})
  required?: Flag
  hidden?: Flag
  /** Left out: it is. */
  editable?: Flag | null
  /** Only in a record's detail. */
  value?: DetailValue
  defaultValue?: DetailValue
  options?: FieldOption[] | null
  /** Several options or related records may be chosen. */
  multiply?: Flag | null
  unit?: string
  showThousandFlag?: Flag
  restrains?: FieldRestrains | null
  /** The bounds of the date chooser. */
  dateConfig?: { begin?: string; end?: string } | null
  summaryConfig?: SummaryConfig | null
  /** The server works the value out, by `expressionConfig`. */
  useExpression?: Flag
  expressionConfig?: ExpressionConfig | null
  associateConfig?: AssociateConfig | null
  /** Shows the field `associateField` of the record that this form's field `associateKey` relates to. */
  otherTable?: { associateKey?: string; associateField?: string } | null
  subTableConfigDto?: FormDefinition | null
  layerRelationConfig?: LayerRelationConfig | null
  /** "SYSTEM": the levels are those of `layerRelationId`. */
  formSource?: 'SYSTEM' | 'CUSTOM'
  layerRelationId?: Id
  attachmentsConfig?: AttachmentsConfig | null
}

export interface FieldOption {
  name: string
  value: string | number
}

type Bound = number | string | null

interface FieldRestrains {
  /** `min` and `max` apply: to a number, a text's length, or a count of pictures. */
  limit?: Flag
  min?: Bound
  max?: Bound
  /** A regular expression, and what is said when the value doesn't match it. */
  pattern?: string
  tip?: string
  /** The most decimals. */
  scale?: Bound
}

export interface ExpressionConfig {
  id: Id
  /** The fields that it reads. */
  referenceKeys?: string[] | null
  /** A saved record keeps its value. */
  onlyUpdateAtAdded?: Flag
}

export interface SummaryConfig {
  /** The sub-table or relation field whose rows are summarised. */
  fieldKey?: string
  /** The key of the value inside each row. */
  relationFieldKey?: string
  /** 1 sum, 2 average, 3 largest, 4 smallest, 5 count, 6 earliest, 7 latest. */
  summaryType?: number
  queryFieldsFilter?: QueryFieldsFilter | null
  dateFormat?: string
  unit?: string
  /** 1: the unit stands before the value. */
  unitType?: number
}

export interface QueryFieldsFilter {
  /** 1: all conditions must hold; else one is enough. */
  spliceType?: number
  queryConditions?: QueryCondition[] | null
}

export interface QueryCondition {
  fieldKey: string
  dataType?: FieldDataType
  /**
   * 1 =, 2 ≠, 3 >, 4 <, 5 ≥, 6 ≤, 7 between, 8 outside, 9 empty, 10 not empty, 11 contains, 12 doesn't contain,
   * 13 starts with, 14 ends with.
   */
  filterType: number
  values?: unknown
}

export interface AssociateConfig {
  /** The related form. */
  formId?: Id
  /** The `relateFields` must be filled first. Their `type` 1: a relation, whose records are passed on. */
  relateRequest?: Flag
  relateFields?: { key: string; type?: number }[] | null
  /** The columns by the related form's field keys, in their order. */
  fieldsToShow?: Record<string, ColumnSettings> | null
  /** The columns to filter by. */
  fieldsToShift?: { key: string }[] | null
}

export interface ColumnSettings
  extends LayerRelationConfig,
    Pick<FormField, 'formSource' | 'layerRelationId'> {
  name?: string
  type?: WidgetType | (string & {})
  dataType?: FieldDataType
  formId?: Id
}

export interface LayerRelationConfig {
  /** With 2, as with `anyLevel`, the choice may end at any level. */
  showType?: number
  anyLevel?: Flag
  /** The whole path is kept, not only its last step. */
  allPath?: Flag
  /** The option whose children are the first level. */
  pidDefaultValue?: Id
}

/** Sizes are bytes. A limit that is missing doesn't restrict. */
export interface AttachmentsConfig {
  maxNum?: number
  maxSize?: number
  maxAllSize?: number
}
