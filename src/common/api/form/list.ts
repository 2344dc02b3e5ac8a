import type { Id, Paging } from '..'
import type { FormDefinition, QueryFieldsFilter, RecordSet } from '.'

declare module '..' {
  interface Calls {
    /** The definition with the views that one entrance offers. */
    'GET /api/form/:formId/entrance/:entranceId/view': {
      params: { formId: Id; entranceId: Id }
      data: FormDefinition
    }
    'POST /api/form/record/list': {
      params: Paging & {
        formId: Id
        viewId: Id
        keyWords?: string
        /** The fields in which `keyWords` is sought. */
        keyWordFields?: string[]
        queryFieldsFilter?: QueryFieldsFilter
      }
      data: RecordSet
      changes: false
    }
    'POST /api/form/record/remove': { params: { formId: Id; recordIds: Id[] } }
  }
}
