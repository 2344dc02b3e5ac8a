import { type Area, endpoint, id, Refusal, text } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { setLevel } from '../../model/members'
import { me } from '../../people'

export const endpoints: Area = {
  /** Completes the membership upgrade in progress. */
  'POST /api/vip/progress/confirm': endpoint({
    params: { id: id() },
    answer(call) {
      const person = me(call)
      if (person.progress?.id !== call.params.id || person.progress.state !== 2)
        throw new Refusal(1, '未满足升级条件')
      person.progress = undefined
      setLevel(call, person, (person.info.vip_level ?? 0) + 1)
    },
  }),
  'GET /api/integral/get': endpoint({
    answer: (call) => ({ points: readAccount(call, userAccount(call.userId, 'points')).available }),
  }),
  'GET /api/vip/code/get_code': endpoint({
    answer: (call) => ({ content: `6201${String(me(call).info.user_id).padStart(12, '0')}` }),
  }),
  'POST /api/vip/auth_sync': endpoint({
    answer: (call) => void me(call),
  }),
  'POST /api/user/wxinfo/update': endpoint({
    params: { wx_id: text(/^[\w-]{5,}$/) },
    answer(call) {
      me(call).info.wx = call.params.wx_id
    },
  }),
}
