import { type Area, endpoint, id } from '../../endpoint'
import { memory } from '../../world'
import { contentIdsOf } from '../order/detail'

/** Who has read each article. */
export const readers = memory(() => new Map<number, Set<number>>())

export const endpoints: Area = {
  'GET /api/moment2/content/content_list_by_order': endpoint({
    params: { order_id: id() },
    answer(call) {
      const ids = contentIdsOf(call, call.params.order_id, 2)
      return {
        related_content_type: ids.length > 1 ? 2 : 1,
        contents: ids.map((content_id) => ({ content_id, article: { url: '' } })),
      }
    },
  }),
  'POST /api/moment/college/read': endpoint({
    params: { moment_id: id() },
    answer(call) {
      const { moment_id } = call.params
      readers(call).set(moment_id, new Set(readers(call).get(moment_id)).add(call.userId))
    },
  }),
}
