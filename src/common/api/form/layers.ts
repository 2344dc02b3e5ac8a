import type { Id } from '..'

declare module '..' {
  interface Calls {
    /** One level of a field's own options: the children of `pid`, else the top. */
    'GET /api/form/:formId/field/:field/layer': {
      params: { formId: Id; field: string; pid?: Id }
      data: LayerOption[]
    }
    /** The same of options that all forms share. */
    'GET /api/layer-relation/:layerRelationId/layer': {
      params: { layerRelationId: Id; pid?: Id }
      data: LayerOption[]
    }
  }
}

export interface LayerOption {
  id: Id
  name: string
  childrenIds?: Id[] | null
}
