/*
 * Guards that throw a 403 refusal unless another member stands in the needed relation to the user:
 * in the user's team, or at the same agent level.
 */
import { Refusal } from '../../endpoint'
import { teamOf } from '../../model/dealers'
import type { Shopper } from '../../model/purchases'
import { findPerson, me } from '../../people'

export function checkJunior(user: Shopper, memberId: number) {
  if (memberId === user.userId || !teamOf(user, user.userId).has(memberId))
    throw new Refusal(403, '该成员不是您的下级')
}

export function checkPeer(user: Shopper, memberId: number) {
  const level = me(user).agent?.level
  // A user without a level is refused first; otherwise two missing levels would count as equal.
  if (!level || memberId === user.userId || findPerson(user, memberId)?.agent?.level !== level)
    throw new Refusal(403, '该成员与您不是平级')
}
