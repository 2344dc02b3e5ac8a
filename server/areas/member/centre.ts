import { type Area, endpoint, id, Refusal, text } from '../../endpoint'
import { readAccount, userAccount } from '../../model/accounts'
import { me, people } from '../../people'
import { ownBalance } from '../funds'

/** Amounts are in fen. */
const sales = (profit: number, count: number) => ({ profit, count, amt_total: profit * 11 })

export const endpoints: Area = {
  'GET /api/vip/index': endpoint({
    answer(call) {
      const { info } = me(call)
      const account = ownBalance(call)
      return {
        info: { level_name: info.level_name, vip_level: info.vip_level, wx: info.wx ?? '' },
        statistic: {
          amt_daily_profit: 3680,
          amt_curmonth_profit: 86_420,
          amt_curmonth_sales: 950_600,
          amt_account: account.amt_balance,
          amt_withdraw: account.amt_available,
        },
        team: { member_total: 36, member_avatars: people(call).map((one) => one.info.avatar) },
      }
    },
  }),
  'GET /api/vip/sale/statistics': endpoint({
    answer: () => ({
      today: sales(3680, 5),
      curr_week: sales(21_450, 31),
      curr_month: sales(86_420, 118),
      all: sales(1_284_900, 1762),
    }),
  }),
  /** Completes the membership upgrade in progress. */
  'POST /api/vip/progress/confirm': endpoint({
    params: { id: id() },
    answer(call) {
      const person = me(call)
      if (person.progress?.id !== call.params.id || person.progress.state !== 2)
        throw new Refusal(1, '未满足升级条件')
      person.progress = undefined
      person.info.vip_level = (person.info.vip_level ?? 0) + 1
    },
  }),
  'GET /api/integral/get': endpoint({
    answer: (call) => ({ points: readAccount(call, userAccount(call.userId, 'points')).available }),
  }),
  'GET /api/mot/task/statistics': endpoint({
    answer: () => ({ completed: 5, total: 8 }),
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
