/*
 * Saves the caller's own `wx_id`: five or more letters, digits, underscores or hyphens.
 */
import { type Area, endpoint, text } from '../endpoint'
import { me } from '../people'

export const contact: Area = {
  'POST /api/user/wxinfo/update': endpoint({
    params: { wx_id: text(/^[\w-]{5,}$/) },
    answer(call) {
      me(call).info.wx = call.params.wx_id
    },
  }),
}
