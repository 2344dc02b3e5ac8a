import type { Flag, Id } from '..'

declare module '..' {
  interface Calls {
    /** The buttons that need no record. */
    'GET /api/form/:formId/custom-button': { params: { formId: Id }; data: CustomButton[] }
    /** `recordIds` are joined by ","; the answer has a list for each, in their order. */
    'GET /api/form/:formId/record/custom-button': {
      params: { formId: Id; recordIds: string }
      data: (CustomButton[] | null)[]
    }
    'GET /api/form/:formId/record/:recordId/custom-button': {
      params: { formId: Id; recordId: Id }
      data: CustomButton[]
    }
    /** The body also has the value of each of the button's `inputs`, under its field key. */
    'POST /api/form/:formId/custom-button/:buttonId/trigger': {
      params: { formId: Id; buttonId: Id; recordId?: Id }
    }
  }
}

export interface CustomButton {
  id: Id
  name?: string
  /** 1 trigger, 2 confirm and trigger, 3 fill fields, 4 open an address, 5 pay. */
  clickType?: number
  /** Where it shows: 1 the list, 2 the detail, 3 the chooser of related records. Left out: everywhere. */
  addresses?: number[] | null
  /** The relation field whose chooser shows it. */
  addressRelationFieldKey?: string
  formId?: Id
  confirm?: { confirmMsg?: string; sureName?: string; cancelName?: string } | null
  write?: ButtonWrite | null
  redirect?: { mobile?: { redirectUrl?: string; redirectParams?: RedirectParam[] | null } | null } | null
  /** What the server does; `inputs` are the keys of the fields that it is sent. */
  buttonActions?: { inputs?: string[] | null }[] | null
}

interface ButtonWrite {
  /** `type` 1: this record, 2: the one that `relationFieldKey` relates to. */
  writeObject?: { type?: number; relationFieldKey?: string } | null
  /** `type` 1: fill the `writeFields`, 2: add a record to the form that `addRelationFieldKey` relates to. */
  writeType?: { type?: number; writeFields?: WriteField[] | null; addRelationFieldKey?: string } | null
}

export interface WriteField {
  fieldKey: string
  required?: Flag
  editable?: Flag
}

interface RedirectParam {
  paramKey: string
  /** 1: `value` is the key of the field whose value is meant. */
  valueType?: number
  value?: string | number | null
}
