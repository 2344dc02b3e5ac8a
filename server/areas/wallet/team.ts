import { Refusal } from '../../endpoint'
import type { Shopper } from '../../model/purchases'
import { findPerson, me } from '../../people'

export const superiorOf = (user: Shopper) => findPerson(user, me(user).info.invitor_user_id)

export function checkJunior(user: Shopper, memberId: number) {
  if (superiorOf({ ...user, userId: memberId })?.info.user_id !== user.userId)
    throw new Refusal(403, '该成员不是您的下级')
}

export function checkPeer(user: Shopper, memberId: number) {
  const level = me(user).agent?.level
  if (!level || memberId === user.userId || findPerson(user, memberId)?.agent?.level !== level)
    throw new Refusal(403, '该成员与您不是平级')
}
