import type { Id } from '..'

declare module '..' {
  interface Calls {
    /** The children of the option `pid`; without one, the top level. */
    'GET /api/form/:formId/field/:field/layer': {
      params: { formId: Id; field: string; pid?: Id }
      data: LayerOption[]
    }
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
