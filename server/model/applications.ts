import { Refusal } from '../endpoint'
import { me } from '../people'
import { memory, type Place } from '../world'
import { postMoney, userAccount } from './accounts'
import { operation } from './atomically'
import { now } from './clock'
import { leaderFor, superiorOf } from './dealers'
import { nextId } from './ids'
import { type Condition, findCondition, findLevel } from './levels'
import { findShop } from './shops'
import { signal } from './signal'

/** The wish to become a dealer, or to rise to a higher level. */
export interface Application {
  id: number
  /** "open": a dealer has filed it for somebody else. */
  kind: 'join' | 'open' | 'upgrade'
  userId: number
  name: string
  level: number
  condition: Condition
  /** The applicant's level and superior when it was filed. */
  formerLevel?: number
  formerSuperiorId?: number
  /** Who has invited or opened the applicant. */
  inviterId?: number
  /** Who decides, and then leads the applicant; none: the company. */
  auditorId?: number
  /** The first purchase passes it, and nobody reviews it. */
  isByPurchase: boolean
  state: 'waiting' | 'passed' | 'rejected'
  isPaid?: boolean
  /** A part of the first purchase is paid. */
  isPartPaid?: boolean
  /** The applicant has begun again. */
  isReset?: boolean
  remark?: string
  voucher?: string
  answers: { fieldId: number; name: string; value: string | number }[]
  time: number
}

export const applications = memory((): Application[] => [])

/** The user's own latest one. */
export const currentApplication = (place: Place, userId: number) =>
  applications(place).findLast((one) => one.userId === userId && !one.isReset)

/** What a dealer has to decide, or has decided. Without an id, what the company has. */
export const reviewsOf = (place: Place, auditorId: number | undefined) =>
  applications(place).filter(
    (one) => one.auditorId === auditorId && !one.isByPurchase && !(one.isReset && one.state === 'waiting'),
  )

/** One that the user has filed, is named in or audits. Without an id, the user's own latest. */
export function findApplication(user: Place & { userId: number }, id?: number): Application {
  const found = id ? applications(user).find((one) => one.id === id) : currentApplication(user, user.userId)
  if (!found || ![found.userId, found.inviterId, found.auditorId].includes(user.userId))
    throw new Refusal(404, '申请不存在')
  return found
}

type Filed = Pick<Application, 'kind' | 'userId' | 'level'> &
  Partial<Pick<Application, 'id' | 'name' | 'inviterId' | 'isByPurchase' | 'voucher' | 'answers'>> & {
    conditionId?: number
  }

export function fileApplication(place: Place, { conditionId, ...filed }: Filed): Application {
  const { kind, userId, level, inviterId } = filed
  const { agent, info } = me({ ...place, userId })
  if (kind !== 'upgrade' && agent) throw new Refusal(409, '该用户已经是代理')
  if (kind === 'upgrade' && level >= (agent?.level ?? 0)) throw new Refusal(400, '只能申请更高的级别')
  if (currentApplication(place, userId)?.state === 'waiting') throw new Refusal(409, '已有申请正在处理中')
  const formerSuperiorId = superiorOf(place, userId)
  const application: Application = {
    isByPurchase: false,
    answers: [],
    ...filed,
    id: filed.id ?? nextId(place),
    name: filed.name ?? agent?.name ?? info.nickname ?? '',
    condition: findCondition(level, conditionId),
    formerLevel: agent?.level,
    formerSuperiorId,
    auditorId: leaderFor(place, level, formerSuperiorId ?? inviterId),
    state: 'waiting',
    time: now(place),
  }
  applications(place).push(application)
  return application
}

/** What can still be paid for it ends with it. */
export const applicationGivenUp = signal<[application: Application]>()

/** The applicant begins again, but not with money in the purchase. */
export const giveUpApplication = operation((place, application: Application) => {
  applicationGivenUp.tell(place, application)
  if (application.isPartPaid) throw new Refusal(1, '进货款已支付一部分，请先完成进货')
  application.isReset = true
})

function checkWaiting({ state }: Application) {
  if (state !== 'waiting') throw new Refusal(409, '该申请已处理')
}

/** A newcomer whose condition asks for goods is activated only by their purchase. */
export function passApplication(place: Place, application: Application) {
  checkWaiting(application)
  const { userId, name, level, condition, auditorId, inviterId, isPaid } = application
  if (condition.grant && auditorId) {
    const [from, to] = [userAccount(auditorId, 'common'), userAccount(userId, 'common')]
    postMoney(place, { from, to, amount: condition.grant, reason: '代理加入划拨' })
  }
  const person = me({ ...place, userId })
  const activated = isPaid || !condition.pieces ? 1 : 0
  const newcomer = { activated, name, shop_id: findShop(place).shop_id, deposit: null }
  person.agent = { ...newcomer, ...person.agent, level, level_name: findLevel(level).name }
  person.tie = { joinedTime: now(place), referrerId: inviterId, ...person.tie, superiorId: auditorId }
  application.state = 'passed'
}

export function rejectApplication(application: Application, remark: string) {
  checkWaiting(application)
  Object.assign(application, { state: 'rejected', remark })
}

/** Whether its first purchase can be made now. */
export const awaitsPurchase = ({ kind, state, condition, isByPurchase, isPaid, isReset }: Application) =>
  !isPaid &&
  !isReset &&
  (isByPurchase ? state === 'waiting' : state === 'passed' && kind !== 'upgrade' && !!condition.pieces)

/** The first purchase is paid in full: the applicant is an activated dealer of the level. */
export function settleApplication(place: Place, application: Application) {
  if (!awaitsPurchase(application)) throw new Refusal(409, '该申请无需进货')
  application.isPaid = true
  if (application.state === 'waiting') passApplication(place, application)
  const { agent } = me({ ...place, userId: application.userId })
  if (agent) agent.activated = 1
}
