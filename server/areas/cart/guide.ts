/*
 * Works out the hints shown before a purchase: whether to suggest a first stocking or a
 * membership, and whether the buyer may move to another inviter. The request sends specs and
 * counts as two lists of equal length, from which the amount is summed at usual prices. That
 * amount decides on the membership hint, while the inviter depends on the code alone.
 */
import type { GuideInfo } from '@/common/api/cart'
import { type Area, type Call, endpoint, optional, Refusal, text } from '../../endpoint'
import { findSpec } from '../../model/goods'
import { currentShop } from '../../model/shops'
import { usualPrice } from '../../model/usualPrice'
import { me, people } from '../../people'

const CHECKOUT = '/pages/cart/order'
/** From so many fen on, a buyer who is no member hears of the membership. */
const WORTH_A_MEMBERSHIP = 50_000

function guideFor(call: Call, amount: number): GuideInfo['guide'] {
  const { agent, info } = me(call)
  // An agent who isn't activated gets this hint whatever the amount. Users without an agent record
  // go on to the next test.
  if (agent?.activated === 0) {
    const btn = [{ name: '去首次进货', url: '/pages_sub/warehouse/purchase_number' }, { name: '取消' }]
    return { desc: '完成首次进货后才能订货', btn }
  }
  // Exactly 50,000 is enough for the hint.
  if (call.tenant.config.app?.purpose !== 'social_mall' || info.can_invite || amount < WORTH_A_MEMBERSHIP)
    return null
  const btn = [
    { name: '开通会员', url: '/pages_four/member/gift_package' },
    { name: '直接购买', url: CHECKOUT },
  ]
  return { desc: '开通会员后，本单可享会员权益', btn }
}

/** Who buys through the link of another inviter than their own may go over to that one. */
function inviterChange(call: Call, code?: string): GuideInfo['invitor'] {
  const { info } = me(call)
  // Without the test of the code, a missing code would match a person who has none either.
  const sharer = people(call).find((person) => code && person.info.invite_code === code)?.info
  if (!sharer?.can_invite || !info.invitor_user_id) return null
  // Neither the buyers themselves nor their present inviter count as a change.
  if ([info.user_id, info.invitor_user_id].includes(sharer.user_id)) return null
  return {
    new: { nickname: sharer.nickname, avatar: sharer.avatar },
    old: { nickname: info.invitor_nickname, avatar: info.invitor_avatar },
  }
}

const numbers = text(/^\d+(,\d+)*$/)

export const endpoints: Area = {
  'GET /api/goods/guide/info': endpoint({
    params: { goods_ids: numbers, spec_id: numbers, num: numbers, invite_code: optional(text()) },
    answer(call) {
      const { spec_id, num, invite_code } = call.params
      const shopId = currentShop(call).shop_id
      const counts = num.split(',').map(Number)
      const prices = spec_id
        .split(',')
        .map((specId) => usualPrice(call, shopId, findSpec(call, Number(specId)).spec))
      if (counts.length !== prices.length) throw new Refusal(400, '商品与数量不对应')
      // Prices of 20,000 and 5,000 with counts of 2 and 3 make 55,000. The lengths are known to
      // match by now.
      const amount = prices.reduce((total, price, at) => total + price * (counts[at] ?? 0), 0)
      const guide = guideFor(call, amount)
      return { has_guide: Boolean(guide), guide, invitor: inviterChange(call, invite_code) }
    },
  }),
}
