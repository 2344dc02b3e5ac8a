/*
 * Types the customer label calls by merging them into the shared `Calls` map, keyed by method and
 * path. The lists answer with `CustomerLabel` rows, and the save call takes a customer's labels
 * back in another shape.
 */
import type { Flag, Id } from '..'
import type { ChatContact } from '.'

type LabelsOfOne = { params: { customer_id: Id }; data: CustomerLabel[] }

declare module '..' {
  interface Calls {
    'GET /api/customer/label/list': { data: CustomerLabel[] }
    'GET /api/customer/label/enterprise/list': { data: CustomerLabel[] }
    'GET /api/customer/label/user/list': LabelsOfOne
    'GET /api/customer/label/enterprise/user/list': LabelsOfOne
    'GET /api/customer/label/user/recommend/list': LabelsOfOne
    /** Replaces all of the seller's labels on the customer. One without an id is new. */
    'POST /api/customer/tag/save': {
      /**
       * A listed label's `label_id` and `label_name` must be sent as `id` and `name`. Because the
       * list replaces everything, a label left out is lost.
       */
      params: { customer_id: Id; label_list: { name: string; id?: Id }[] } & ChatContact
    }

    'GET /api/customer/label/user/list_external': LabelsOfOne
    'GET /api/customer/label/enterprise/user/list_external': LabelsOfOne
    'GET /api/customer/label/user/recommend/list_external': LabelsOfOne
    'POST /api/customer/tag/save_external': Calls['POST /api/customer/tag/save']
  }
}

export interface CustomerLabel {
  label_id?: Id
  label_name: string
  /** 0: it cannot be removed. */
  editable?: Flag
}
