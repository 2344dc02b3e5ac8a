/*
 * Keeps the persons and companies that users sign as, and takes new ones through certification. A
 * request is checked and stored as waiting, and the caller gets the provider's page; an errand
 * later marks it passed or failed. Contract applications draw on the passed ones through
 * `certified`. The two picture-reading endpoints give fixed answers, provided that the uploaded
 * picture is large enough.
 */
import type { LicenceFields, SubjectType } from '@/common/api/contract'
import { type Area, type Call, endpoint, optional, Refusal, text } from '../../endpoint'
import { readMedia } from '../../media'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { findOwnShop } from '../../model/shops'
import { errandsWanted, providerPage } from '../../providers'
import { memory } from '../../world'

/** A person or company that a user signs as. */
export interface Subject {
  id: number
  userId: number
  type: SubjectType
  name: string
  phone: string
  /**
   * Present for a company and absent for a person; `nameOf` goes by this rather than by `type`.
   */
  licence?: LicenceFields
  /**
   * Starts as waiting for a new request, and changes in place on the stored object.
   */
  state: 'waiting' | 'passed' | 'failed'
}

const LICENCE = {
  companyName: '杭州青禾商贸有限公司',
  companyIdCode: '91330106MA2B0Q8R3N',
  legalPerson: '陈志远',
}
/** Bytes: nothing can be read on a smaller picture. */
const LEAST_READABLE = 200

// All are certified but the owner of a shop, who has signed nothing yet.
const subjects = memory(({ people, companyId }) =>
  people.flatMap(({ info: { user_id: userId, nickname, phone } }): Subject[] => {
    // This user starts with no subject at all, so applying for a contract is refused until a
    // certification passes.
    if (userId === companyId + 4) return []
    // User 1001 gets person 10010 and company 10011. The factor of ten leaves room for both ids.
    const person = {
      id: userId * 10,
      userId,
      name: nickname ?? '',
      phone: phone ?? '',
      state: 'passed',
    } as const
    return [
      { ...person, type: 1 },
      { ...person, id: person.id + 1, type: 2, licence: LICENCE },
    ]
  }),
)

/**
 * These are the stored objects themselves, so setting `state` on one changes what is kept.
 */
const subjectsOf = (user: Shopper, state: Subject['state']) =>
  subjects(user).filter((one) => one.userId === user.userId && one.state === state)

export const certified = (user: Shopper, type: number) =>
  subjectsOf(user, 'passed').filter((one) => one.type === type)

export const nameOf = ({ licence, name }: Subject) => licence?.companyName ?? name

function certify(call: Call<{ name: string; idcard: string; phone: string }>, licence?: LicenceFields) {
  const { name, idcard, phone } = call.params
  // Seventeen digits and then a digit or X in either case. This is a check of form; the last
  // character is not calculated.
  if (!/^\d{17}[\dX]$/i.test(idcard)) throw new Refusal(400, '身份证号不正确')
  if (!/^1\d{10}$/.test(phone)) throw new Refusal(400, '手机号不正确')
  // For a company, the person on the identity card must be the legal person, letter for letter.
  if (licence && licence.legalPerson !== name) throw new Refusal(400, '法人代表与身份证姓名不一致')
  // A user has at most one waiting subject: a new request fails the earlier one, be it person or
  // company. It comes after the checks, so a refused request does not cancel one under way.
  for (const earlier of subjectsOf(call, 'waiting')) earlier.state = 'failed'
  const id = nextId(call)
  subjects(call).push({
    id,
    userId: call.userId,
    type: licence ? 2 : 1,
    name,
    phone,
    licence,
    state: 'waiting',
  })
  return { url: providerPage({ id }) }
}

/**
 * `URL.parse` gives null for a text that is not a full address, and the text itself then serves as
 * the path. Media that are not found count as 0 bytes, hence as unreadable; 199 is too small and
 * 200 is enough.
 */
const isReadable = ({ world, params }: Call<{ url: string }>) =>
  (readMedia(world, URL.parse(params.url)?.pathname ?? params.url)?.content.length ?? 0) >= LEAST_READABLE

errandsWanted.listen((place, errands) => {
  for (const subject of subjects(place)) {
    if (subject.state !== 'waiting') continue
    errands.push({
      id: subject.id,
      title: `实名认证 · ${nameOf(subject)}`,
      orderIds: [],
      choices: { passed: '完成认证', failed: '放弃认证' },
      // Writes the chosen key, passed or failed, into the stored subject. A passed one is found by
      // `certified` from then on.
      end: (state) => Object.assign(subject, { state }),
    })
  }
})

const personRules = {
  idcardFace: text(),
  idcardBack: text(),
  idcardPerson: text(),
  name: text(),
  idcard: text(),
  phone: text(),
}

export const endpoints: Area = {
  'GET /api/e_contract/auth/status': endpoint({
    answer(call) {
      const [waiting] = subjectsOf(call, 'waiting')
      const hasAuthRecord = subjectsOf(call, 'passed').length > 0
      // Someone with a shop of their own is pointed to company certification, others to the
      // personal one.
      const type: SubjectType = findOwnShop(call) ? 2 : 1
      // A request under way shows as 2 even if an earlier one has passed; otherwise the status is
      // 1 with a passed subject and 0 without.
      return {
        status: waiting ? 2 : Number(hasAuthRecord),
        type,
        hasAuthRecord,
        url: waiting && providerPage(waiting),
      }
    },
  }),
  'GET /api/e_contract/auth/record/person': endpoint({
    answer(call) {
      // The latest certified person, or null if there is none.
      const person = certified(call, 1).at(-1)
      return person ? { username: person.name, phone: person.phone } : null
    },
  }),
  'GET /api/e_contract/auth/record/company': endpoint({
    answer: (call) => certified(call, 2).map(({ id, licence }) => ({ authRecordId: id, ...licence })),
  }),
  'POST /api/e_contract/idcard_face/ocr': endpoint({
    params: { url: text() },
    // The name is the same legal person that the licence endpoint reports, so forms filled from
    // both agree in `certify`.
    answer: (call) => (isReadable(call) ? { name: LICENCE.legalPerson, num: '330106198803120018' } : null),
  }),
  'POST /api/e_contract/business_license/ocr': endpoint({
    params: { url: text() },
    answer: (call) => (isReadable(call) ? LICENCE : null),
  }),
  'POST /api/e_contract/person/auth': endpoint({ params: personRules, answer: (call) => certify(call) }),
  'POST /api/e_contract/company/auth': endpoint({
    params: {
      ...personRules,
      businessLicense: text(),
      bylaws: optional(text()),
      companyName: text(),
      companyIdCode: text(/^\w{15,18}$/),
      legalPerson: text(),
    },
    answer(call) {
      const { companyName, companyIdCode, legalPerson } = call.params
      return certify(call, { companyName, companyIdCode, legalPerson })
    },
  }),
}
