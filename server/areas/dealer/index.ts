import { type Area, endpoint } from '../../endpoint'
import { me } from '../../people'

export const endpoints: Area = {
  'GET /api/agent/detail': endpoint({
    answer(call) {
      const { agent, info } = me(call)
      return agent ? { phone: info.phone, ...agent } : null
    },
  }),
}
