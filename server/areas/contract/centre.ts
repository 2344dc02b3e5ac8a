/*
 * Takes users through applying for a promotion contract, and lists their applications and
 * contracts. An application starts as waiting; errands handed out through `errandsWanted` then
 * move it along the table of next stages until it is verified or rejected. Reaching verified
 * offers the contract to the subject's user. For listing, stages and contracts are first turned
 * into records with a numeric status, which one helper filters and pages.
 */
import type { ContractApplication, ContractRecord } from '@/common/api/contract'
import {
  type Area,
  type Call,
  endpoint,
  id,
  oneOf,
  optional,
  paged,
  paging,
  Refusal,
  type Values,
} from '../../endpoint'
import { paper } from '../../media'
import { now, timeText } from '../../model/clock'
import { type Contract, contractPage, contractsOf, offerContract } from '../../model/contracts'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { errandsWanted, providerPage } from '../../providers'
import { memory } from '../../world'
import { certified, nameOf, type Subject } from './subjects'

/**
 * Accepted and verified share status 2 and differ only in `authStatus`, so filtering a list by 2
 * finds both.
 */
const STAGES = {
  waiting: { status: 1, statusName: '待审核', authStatus: 0 },
  accepted: { status: 2, statusName: '已审核', authStatus: 0 },
  verified: { status: 2, statusName: '已审核', authStatus: 1 },
  rejected: { status: 3, statusName: '驳回', authStatus: 0 },
}

type Stage = keyof typeof STAGES

/** The staff decide; then the applicant passes the real-name step, and is offered the contract. */
const NEXT: Partial<Record<Stage, Record<string, string>>> = {
  waiting: { accepted: '审核通过', rejected: '驳回' },
  accepted: { verified: '完成实名' },
}

interface Application {
  id: number
  /**
   * The object held by the subjects module, not a copy: `apply` compares it by identity.
   */
  subject: Subject
  stage: Stage
  time: number
}

const applications = memory((): Application[] => [])

const applicationsOf = (user: Shopper) =>
  applications(user).filter(({ subject }) => subject.userId === user.userId)

function apply(user: Shopper, subject?: Subject) {
  // Callers pass on whatever their search found, so nothing found arrives here as undefined.
  if (!subject) throw new Refusal(1, '请先完成认证')
  // A rejected application does not stand in the way of a new one; a waiting, accepted or verified
  // one does.
  if (applicationsOf(user).some((one) => one.subject === subject && one.stage !== 'rejected'))
    throw new Refusal(1, '该主体已申请过推广合同')
  // Put at the front, so the list reads newest first without sorting.
  applications(user).unshift({ id: nextId(user), subject, stage: 'waiting', time: now(user) })
}

errandsWanted.listen((place, errands) => {
  for (const application of applications(place)) {
    const { id, subject, stage } = application
    const choices = NEXT[stage]
    // Verified and rejected have no next step, so those applications give no errand.
    if (!choices) continue
    const name = `推广合同（${nameOf(subject)}）`
    const end = (outcome: string) => {
      // The keys of `choices` are themselves stage names. The cast holds as long as `end` is
      // called with one of them.
      application.stage = outcome as Stage
      // The contract goes to the user behind the subject, whoever ends the errand.
      if (outcome === 'verified') offerContract({ ...place, userId: subject.userId }, name, 'promotion')
    }
    errands.push({ id, title: name, orderIds: [], choices, end })
  }
})

/**
 * A signed contract has status 2 even if `isOverdue` is set, since the signature is looked at
 * first.
 */
const toContract = ({ id, name, kind, signedAt, isOverdue }: Contract): ContractRecord => ({
  id,
  name,
  type: kind === 'sales' ? 1 : 2,
  ...(signedAt
    ? { status: 2, statusName: '已签', signTime: timeText(signedAt) }
    : { status: isOverdue ? 3 : 1, statusName: isOverdue ? '逾期' : '待签' }),
})

const toApplication = ({ id, subject, stage, time }: Application): ContractApplication => ({
  applyId: id,
  authType: subject.type,
  username: nameOf(subject),
  createdTime: timeText(time),
  ...STAGES[stage],
})

const listRules = { ...paging, status: optional(oneOf(1, 2, 3)) }

/**
 * Rows must be converted before they come here, because the filter reads the numeric status. A
 * missing status keeps all rows.
 */
const listed = <Row extends { status: number }>({ params }: Call<Values<typeof listRules>>, rows: Row[]) =>
  paged(
    rows.filter(({ status }) => !params.status || status === params.status),
    params,
  )

export const endpoints: Area = {
  'GET /api/e_contract/contract/mine/list': endpoint({
    params: listRules,
    // `toReversed` works on a copy, so the order in the contracts model is not disturbed.
    answer: (call) => listed(call, contractsOf(call).toReversed().map(toContract)),
  }),
  'GET /api/e_contract/apply_contract/mine/list': endpoint({
    params: listRules,
    answer: (call) => listed(call, applicationsOf(call).map(toApplication)),
  }),
  'GET /api/e_contract/contract/url': endpoint({
    params: { id: id(), type: oneOf(1, 2) },
    answer(call) {
      const contract = contractsOf(call).find(({ id }) => id === call.params.id)
      if (!contract) throw new Refusal(404, '合同不存在')
      // Type 2 asks for the signed paper and gets no url before signing. Type 1 asks for the page
      // to sign on, which a signed or overdue contract no longer has.
      if (call.params.type === 2) return { url: contract.signedAt ? paper(contract.name) : undefined }
      if (contract.signedAt) throw new Refusal(1, '合同已签署')
      if (contract.isOverdue) throw new Refusal(1, '合同已逾期')
      return { url: contractPage(call, contract) }
    },
  }),
  'GET /api/e_contract/apply_contract/url': endpoint({
    params: { id: id(), type: oneOf(0) },
    answer(call) {
      const application = applicationsOf(call).find(({ id }) => id === call.params.id)
      // An application that is not found fails this test too, as undefined is not 'accepted'.
      if (application?.stage !== 'accepted') throw new Refusal(1, '当前申请无需实名')
      return { url: providerPage(application) }
    },
  }),
  'POST /api/e_contract/new/contract/apply': endpoint({
    params: { authType: oneOf(1, 2) },
    // New subjects are added at the end, so the last one is the latest certified of that type.
    answer: (call) => apply(call, certified(call, call.params.authType).at(-1)),
  }),
  'POST /api/e_contract/auth/body/apply': endpoint({
    params: { authRecordId: id() },
    // The search covers companies alone, so the id of a personal record is refused like an unknown
    // one.
    answer: (call) =>
      apply(
        call,
        certified(call, 2).find(({ id }) => id === call.params.authRecordId),
      ),
  }),
}
