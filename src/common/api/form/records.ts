import type { Id, Paging } from '..'
import type { WidgetType } from '.'
import type { QueryFieldsFilter } from './fields'

declare module '..' {
  interface Calls {
    /** The `msg` of both answers is the record's id. */
    'POST /api/form/record/save': { params: Omit<SaveBody, 'recordId'> }
    /** `partUpdate`: the fields that aren't sent keep their values. */
    'POST /api/form/record/edit': { params: SaveBody & { recordId: Id; partUpdate?: boolean } }
    /** The records that a relation field can relate to; `formId` is the form that has the field. */
    'POST /api/form/Relate/record/list': {
      params: Paging & {
        formId: Id
        fieldRelateKey: string
        recordIds?: Id[]
        /** The values of the fields that must be filled first. */
        preData?: Record<string, unknown>
        keyWords?: string
        queryFieldsFilter?: QueryFieldsFilter
      }
      data: RecordSet
      changes: false
    }
  }
}

/** Values by field key, as they are submitted: options by their values, related records whole. */
export type FieldData = Record<string, unknown>

export interface SaveBody {
  formId: Id
  recordId?: Id
  fieldData: FieldData
}

type PlainValue =
  string | number | boolean | null | (string | number)[] | LayerPathItem[] | AttachmentItem[] | FieldData[]

/** A value in a list of records, ready to be shown: related records come by their titles. */
export type ListedValue = PlainValue | { recordId?: Id; title?: string }[]

/** A value in a record's detail, ready to be edited: options come by their values, related records as a set. */
export type DetailValue = PlainValue | RecordSet

export interface FormRecord {
  recordId: Id
  formId?: Id
  fieldData?: Record<string, ListedValue | undefined> | null
  /** false: it is listed, but can't be related to. */
  allowSelect?: boolean
  /** In a sub-table's row: the key of its title field. */
  titleKeyValue?: string
}

export interface RecordColumn {
  key: string
  name?: string
  type?: WidgetType | (string & {})
}

/** Records of one form, with its columns. */
export interface RecordSet {
  formTitle?: RecordColumn[] | null
  formData?: FormRecord[] | null
  titleKey?: string
}

/** One step of a layered option. */
export interface LayerPathItem {
  label: string
  value: Id
}

export interface AttachmentItem {
  /** The name up to its first dot. */
  fileName: string
  sourceName?: string
  /** With its dot, in the case that the server reported. */
  ext: string
  /** Bytes. */
  size?: number
  /** Of a video. */
  thumbnail?: string
  /** The stored object's signature, needed to delete it. */
  metaSign?: string
  url: string
}
