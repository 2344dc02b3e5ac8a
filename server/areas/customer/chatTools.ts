/*
 * Makes up a seller's chat groups, lost contacts and business opportunities from fixed names, and
 * signs a page address for the chat's script. Nothing is stored: figures come from a row's
 * position, so a repeated call shows the same groups, while times follow the clock or the
 * customer's binding. A seller without customers gets empty lists. Rows are filtered before
 * `paged` cuts them.
 */
import { createHash, randomUUID } from 'node:crypto'
import { type Area, type Call, endpoint, id, oneOf, optional, paged, paging, text } from '../../endpoint'
import { avatar } from '../../media'
import { DAY, dayText, MINUTE, now, timeText } from '../../model/clock'
import { customerByUser, customersOf, nameOf } from '../../model/customers'
import { me } from '../../people'

const GROUPS = [
  '会员福利1群',
  '会员福利2群',
  '西湖店邻里群',
  '新品尝鲜官',
  '企业团购对接群',
  '周末亲子活动群',
  '老客户答谢群',
]
const GONE = ['周可欣', '吴天宇', '郑海燕', '冯远', '陈小雨', '蒋明', '沈佳', '韩东', '曹颖', '许诺']
const OPPORTUNITIES = [
  ['年会礼品采购', '商务谈判', 8_600_000],
  ['员工生日福利', '需求确认', 1_250_050],
] as const
const COLLEAGUE = '周敏'
const SORTED_BY = { 1: 'founded', 2: 'totalPersonNum', 3: 'todayJoinNum', 4: 'todayExitNum' } as const

const ownName = (call: Call<unknown>) => me(call).info.nickname ?? ''

/**
 * Numbers spring from the position: the group at 1 has 18 + 67 = 85 clients, the one at 3 has 18 +
 * (201 % 160) = 59. Neighbouring groups share two members, as each takes five names but starts
 * only three further on. The colleague owns those at 0, 3 and 6.
 */
function groupsOf(call: Call<unknown>) {
  const names = customersOf(call).map(nameOf)
  return (names.length ? GROUPS : []).map((name, at) => {
    const clientNum = 18 + ((at * 67) % 160)
    return {
      name,
      clientNum,
      totalPersonNum: clientNum + 2,
      ownerName: at % 3 ? ownName(call) : COLLEAGUE,
      todayJoinNum: (at * 5) % 7,
      todayExitNum: at % 3,
      founded: -at,
      members: names.slice(at * 3, at * 3 + 5),
    }
  })
}

export const endpoints: Area = {
  'GET /api/contact/chat/group/list': endpoint({
    params: { ...paging, content: optional(text()), sortType: oneOf(1, 2, 3, 4), sortDirection: oneOf(1, 2) },
    answer(call) {
      const { content = '', sortType, sortDirection } = call.params
      const key = SORTED_BY[sortType]
      // An empty `content` is part of any name, so it keeps all groups. `founded` is minus the
      // position, hence ascending order starts with the last group of the list. It and `members`
      // serve only search and sorting and are dropped from the answer.
      const rows = groupsOf(call)
        .filter(({ name, ownerName, members }) =>
          [name, ownerName, ...members].some((one) => one.includes(content)),
        )
        .sort((a, b) => (a[key] - b[key]) * (sortDirection === 1 ? 1 : -1))
        .map(({ founded: _founded, members: _members, ...group }) => group)
      return paged(rows, call.params)
    },
  }),
  'GET /api/workwx/delete_contacts/list': endpoint({
    params: { ...paging, timeType: oneOf(1, 2) },
    answer(call) {
      const rows = (customersOf(call).length ? GONE : []).map((contactsName, at) => ({
        id: at + 1,
        contactsName,
        contactsAvatar: avatar(at % 2 ? 'man' : 'woman'),
        delTime: timeText(now(call) - Math.floor(at / 2) * DAY - at * 7 * MINUTE),
        followerName: at % 3 ? ownName(call) : COLLEAGUE,
      }))
      // Times are compared as text, which works because the day is the beginning of the time; the
      // empty text lets all rows through. Shortly after midnight the second row, 7 minutes old,
      // already counts as yesterday's.
      const since = call.params.timeType === 1 ? dayText(now(call)) : ''
      return paged(
        rows.filter(({ delTime }) => delTime >= since),
        call.params,
      )
    },
  }),
  'GET /api/workwx/business_opportunity/list': endpoint({
    params: { ...paging, userId: optional(id()) },
    answer(call) {
      const customer = customerByUser(call, call.params.userId)
      if (customer?.belongType !== 2) return paged([], call.params)
      // The first opportunity dates from 9 days after the binding and has both fellows, the second
      // from 8 days and has only the seller. A third would be left without fellows.
      const rows = OPPORTUNITIES.map(([opportunityName, stageName, predictAmount], at) => ({
        id: customer.id * 10 + at,
        opportunityName,
        stageName,
        predictAmount,
        createdAt: timeText(customer.bindTime + (9 - at) * DAY),
        fellowUsers: [ownName(call), COLLEAGUE].slice(0, 2 - at).map((userName) => ({ userName })),
      }))
      return paged(rows, call.params)
    },
  }),
  'GET /api/wechat/jsapi': endpoint({
    login: 'optional',
    params: { url: text(/^https?:\/\/[^#]+$/), type: optional(oneOf('direct')) },
    answer(call) {
      const [nonceStr, timestamp] = [randomUUID(), Math.floor(now(call) / 1000)]
      // The nonce and the second that go into the digest must be the ones returned, or nobody
      // could recompute it.
      const signature = createHash('sha1')
        .update([nonceStr, timestamp, call.params.url].join('&'))
        .digest('hex')
      return { corpId: `ww${call.tenant.companyId}`, agentId: 1000002, timestamp, nonceStr, signature }
    },
  }),
}
