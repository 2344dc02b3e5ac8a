import { type Area, endpoint } from '../../endpoint'
import { entryIcon } from '../../media'
import { allGoods, findSpec } from '../../model/goods'
import { grantMembership, joinTeam } from '../../model/members'
import { orderPaid } from '../../model/orders'
import { findPerson } from '../../people'
import { toGoodsRow } from '../goods/records'

const RIGHTS = [
  { name: '会员专享价', desc: '自购更省钱', pic: entryIcon('price-tag-3-fill', 'red') },
  { name: '推广收益', desc: '好友下单有奖', pic: entryIcon('hand-coin-fill', 'amber') },
  { name: '团队奖励', desc: '邀请好友开店', pic: entryIcon('team-fill', 'blue') },
  { name: '专属导师', desc: '一对一指导', pic: entryIcon('graduation-cap-fill', 'violet') },
]

// A gift package makes its buyer a member, or the one for whom it was bought.
orderPaid.listen((place, { buyerId, lines, notes }) => {
  const hasPackage = lines.some(({ specId }) => findSpec(place, specId).goods.type === 'vip')
  const buyer = findPerson(place, buyerId)
  const member = findPerson(place, notes.belongUserId ?? buyerId)
  if (!hasPackage || !buyer || !member) return
  if (member !== buyer && !member.info.invitor_user_id) joinTeam(place, member, buyer.info)
  grantMembership(place, member)
})

export const endpoints: Area = {
  'GET /api/vip/policyset/vip_exclusive': endpoint({
    login: 'optional',
    answer: (call) => ({
      policy_list: RIGHTS,
      goods_list: allGoods(call)
        .filter(({ type }) => type === 'vip')
        .map((goods) => toGoodsRow(call, goods)),
    }),
  }),
}
