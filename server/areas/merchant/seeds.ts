/*
 * Gives a newly opened place its starting records, chosen by the code of its company: merchant
 * accounts and channel applications for the agent and admin companies, finance applications for
 * the dealer company. A listener on worldOpened starts the work for the first person of the
 * tenant. The records are pushed straight into the stores that the areas keep, and one finance
 * application is then decided through the ordinary function.
 */
import { square } from '../../media'
import { userAccount } from '../../model/accounts'
import { DAY, HOUR, now } from '../../model/clock'
import { directsOf, superiorOf } from '../../model/dealers'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { decideRecharge, type RechargeApplication, rechargeApplications } from '../wallet/applying'
import { merchants } from './accounts'
import { channelApplications, STATUS } from './channels'
import { SAMPLES } from './profiles'

/** In the admin company one is bound already. */
function bringMerchants(place: Place, userId: number) {
  const { companyId, code } = place.tenant
  // One number gives both id and age: 1 becomes companyId + 861, 35 days old, and 5 becomes
  // companyId + 865, 15 days old. Tests name these ids, so renumbering breaks them.
  const own = (at: number) => ({ id: companyId + 860 + at, userId, time: now(place) - (40 - at * 5) * DAY })
  merchants(place).push(
    { ...own(1), profile: SAMPLES.company, state: 'open', isBound: code === 'velmora-admin' },
    { ...own(2), profile: SAMPLES.person, state: 'open' },
    { ...own(3), profile: SAMPLES.retailer, state: 'rejected', remark: '营业执照照片不清晰，请重新上传' },
  )
  const servicePhone = '0571-88886666'
  // The newer application goes in first: number 5 is 15 days old and number 4 is 20.
  channelApplications(place).push(
    { ...own(5), channelId: 12, status: STATUS.failed, servicePhone },
    { ...own(4), channelId: 11, status: STATUS.opened, servicePhone },
  )
}

function bringApplications(place: Place, mainId: number) {
  const juniors = directsOf(place, mainId).filter(({ agent }) => agent.activated)
  // At most four activated juniors come first and the main user last, whose own application goes
  // to the superior above. With four juniors the main user is at position 4.
  const applicants = [...juniors.slice(0, 4).map(({ info }) => info.user_id), mainId]
  // Position 0 asks for 68,000 two hours ago, position 1 for 193,050 twenty-one hours ago. Odd
  // positions ask for the account of the tenant's first pool, even ones for the plain account.
  for (const [at, userId] of applicants.entries()) {
    const application: RechargeApplication = {
      id: place.tenant.companyId + 871 + at,
      userId,
      auditorId: superiorOf(place, userId),
      account: at % 2 ? userAccount(userId, 'pool', place.tenant.pools[0]?.id) : userAccount(userId),
      amount: 68_000 + at * 125_050,
      profile: { payVoucher: [square('receipt', at)] },
      state: 'waiting',
      time: now(place) - (at * 19 + 2) * HOUR,
    }
    rechargeApplications(place).push(application)
    // Decided after the push, so it is already in the store when decideRecharge works on it. With
    // fewer than four applicants none is decided.
    if (at === 3) decideRecharge(place, application, '凭证金额与申请金额不符')
  }
}

worldOpened.listen((place) => {
  const { people, code } = place.tenant
  const mainId = people[0]?.info.user_id
  // A tenant without people gets no records.
  if (!mainId) return
  if (code === 'velmora-agent' || code === 'velmora-admin') bringMerchants(place, mainId)
  if (code === 'velmora-dealer') bringApplications(place, mainId)
})
