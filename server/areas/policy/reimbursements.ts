/*
 * Keeps a user's claims for meeting costs and works out how many places are left for them. The
 * claims live in one array, `filings`, which the endpoints filter, push to and splice. `readRight`
 * joins that array with the shares and the meeting behind a right, and the statistics, list and
 * add endpoints work from its result. A new claim starts in review and is offered as an errand
 * with two outcomes; the chosen one is written into the same record, so the next count of places
 * sees it.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Reimbursement } from '@/common/api/policy/claims'
import { type Area, endpoint, id, listOf, optional, paged, paging, Refusal, text } from '../../endpoint'
import { square } from '../../media'
import { sum } from '../../model/amounts'
import { dayText, now, timeText } from '../../model/clock'
import { nextId, serialNumber } from '../../model/ids'
import { errandsWanted } from '../../providers'
import { memory } from '../../world'
import { daysAgo, findCampaign, MEETINGS, sharesIn, type User, VETERAN } from './campaigns'

const [IN_REVIEW, PASSED, REJECTED] = [1, 2, 3]

type OfRight = { activeId: number; rightId: number }

/**
 * Seeded oldest first: 91 passed five days ago, 92 rejected four days ago, 93 in review three days
 * ago. New claims are pushed at the end, so reversing the array puts the newest first.
 */
const filings = memory((): (OfRight & { userId: number; record: Reimbursement })[] =>
  [PASSED, REJECTED, IN_REVIEW].map((state, at) => ({
    userId: VETERAN,
    activeId: 601,
    rightId: 2,
    record: {
      reimbursementId: 91 + at,
      reimbursementNo: `BX0009${1 + at}`,
      state,
      remarks: '高铁往返，住宿两晚',
      comeImages: [square('high-speed-train')],
      hotelImages: [square('hotel', 1)],
      createTime: timeText(daysAgo(5 - at)),
    },
  })),
)

/** A right as the user holds it, over all their shares. */
function readRight(user: User, { activeId, rightId }: OfRight) {
  const held = sharesIn(user, findCampaign(user, activeId))
    .flatMap(({ grade }) => grade.rightsList)
    .filter(({ rightsId }) => rightsId === rightId)
  const meeting = MEETINGS.find((one) => one.rightId === rightId)
  if (!meeting) throw new Refusal(404, '会议不存在')
  const filed = filings(user).filter(
    (one) => one.userId === user.userId && one.activeId === activeId && one.rightId === rightId,
  )
  const total = sum(held, ({ packNum }) => packNum)
  // Rejected claims give their place back, while claims in review already hold one. With a total
  // of 5 and the three seeded claims, two count and 3 places are left.
  const available = total - filed.filter(({ record }) => record.state !== REJECTED).length
  // `right` comes from the first matching share and is undefined if there is none, so callers must
  // allow for that.
  return { right: held[0], meeting, filed, total, available }
}

errandsWanted.listen((place, errands) => {
  if (!place.tenant.pools.length) return
  for (const { record } of filings(place).filter(({ record }) => record.state === IN_REVIEW))
    errands.push({
      id: record.reimbursementId,
      title: `会议报销 ${record.reimbursementNo}`,
      orderIds: [],
      choices: { [PASSED]: '报销通过', [REJECTED]: '报销不通过' },
      // Object keys are strings, so a choice reads '2' or '3' and must become a number again, or
      // the comparisons with `REJECTED` and `IN_REVIEW` would go wrong.
      end: (state) => Object.assign(record, { state: Number(state) }),
    })
})

const ofRight = { activeId: id(), rightId: id() }
const pictures = listOf(text())

export const endpoints: Area = {
  'GET /api/policy/agent/meeting/list': endpoint({
    params: { activeId: id(), ...paging },
    answer(call) {
      const attended = sharesIn(call, findCampaign(call, call.params.activeId)).length ? MEETINGS : []
      return paged(
        attended.map((one, at) => ({ ...one, meetingTime: dayText(daysAgo(7 + at)) })),
        call.params,
      )
    },
  }),
  'GET /api/policy/reimbursement/meeting/statistics': endpoint({
    params: ofRight,
    answer(call) {
      const { meeting, total, available } = readRight(call, call.params)
      return { meetingName: meeting.meetingName, total, available }
    },
  }),
  'GET /api/policy/reimbursement/list': endpoint({
    params: { ...ofRight, ...paging },
    answer: (call) =>
      paged(
        readRight(call, call.params)
          .filed.map(({ record }) => record)
          .reverse(),
        call.params,
      ),
  }),
  'GET /api/policy/reimbursement/detail': endpoint({
    params: { reimbursementId: id() },
    answer(call) {
      const filing = filings(call).find(
        ({ record }) => record.reimbursementId === call.params.reimbursementId,
      )
      // A missing claim has no `userId`, so it gets the same answer as somebody else's.
      if (filing?.userId !== call.userId) throw new Refusal(404, '报销单不存在')
      return filing.record
    },
  }),
  'POST /api/policy/reimbursement/add': endpoint({
    params: {
      ...ofRight,
      meetingId: id(),
      reimbursementNo: optional(text()),
      remarks: optional(text(/^.{1,200}$/s)),
      comeImages: pictures,
      backImages: pictures,
      hotelImages: pictures,
      otherImages: pictures,
    },
    answer(call) {
      const { activeId, rightId, meetingId, reimbursementNo, ...form } = call.params
      const { right, meeting, filed, available } = readRight(call, call.params)
      if (meeting.meetingId !== meetingId) throw new Refusal(404, '会议不存在')
      if (!right?.isAllow) throw new Refusal(1, '该会议暂不可报销')
      if (available <= 0) throw new Refusal(1, '名额不足')
      // Each kind names its own list of pictures: 'hotel' asks for at least one entry in
      // `hotelImages`.
      if (right.types?.some((kind) => !form[`${kind}Images`].length)) throw new Refusal(400, '请上传报销图片')
      const corrected = filed.find(({ record }) => record.reimbursementNo === reimbursementNo)
      // A number may be sent only to replace a rejected claim of the same right; an unknown number
      // leaves `corrected` undefined and is refused too.
      if (reimbursementNo && corrected?.record.state !== REJECTED)
        throw new Refusal(1, '该报销单不能重新提交')
      // The form is laid over the record, so fields it doesn't carry, such as the id and the time,
      // can't make a difference.
      const isFiled = ({ record }: (typeof filed)[number]) =>
        record.state !== REJECTED && isDeepStrictEqual({ ...record, ...form }, record)
      if (filed.some(isFiled)) throw new Refusal(1, '该报销单已提交，请勿重复提交')
      // The replaced claim goes only after the checks, so a refusal keeps it. Its id and number
      // pass to the new record, which is pushed at the end and so tops the list.
      if (corrected) filings(call).splice(filings(call).indexOf(corrected), 1)
      const reimbursementId = corrected?.record.reimbursementId ?? nextId(call)
      const record = {
        ...form,
        reimbursementId,
        state: IN_REVIEW,
        createTime: timeText(now(call)),
        reimbursementNo: reimbursementNo ?? `BX${serialNumber(call, reimbursementId)}`,
      }
      filings(call).push({ userId: call.userId, activeId, rightId, record })
    },
  }),
}
