/*
 * Takes a user's application for a collecting account from the form to the signed contract. An
 * application starts in review, and an errand opens or rejects it; only an open account can be
 * bound or led to signing. Whether it is signed is not stored here but looked up among the
 * signings by user and contract title. All applications of a place share one list in the order of
 * sending, on which the searches for the latest one rely.
 */
import type { OpenAccountType, OpeningProfile } from '@/common/api/merchant'
import { type Area, endpoint, id, oneOf, optional, Refusal, text } from '../../endpoint'
import { BANKS, issuerOf } from '../../model/bankCards'
import { now, timeText } from '../../model/clock'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { me } from '../../people'
import { errandsWanted, findSigning, signingPage } from '../../providers'
import { memory, type Place } from '../../world'
import { checkProfile, merchantNameOf } from './profiles'

/**
 * The numbers that pages get. Merchants themselves store the key, so the two are translated on the
 * way out.
 */
export const OPEN_STATES = { inReview: 0, open: 1, rejected: 2 } as const

export interface Merchant {
  id: number
  userId: number
  profile: OpeningProfile
  state: keyof typeof OPEN_STATES
  /**
   * The reason for a rejection, shown on the result page and when signing is refused.
   */
  remark?: string
  /**
   * True for at most one account of a user, which the bind endpoint sees to.
   */
  isBound?: boolean
  time: number
}

export const merchants = memory((): Merchant[] => [])
/** By user: the type of the form that was opened last, and the account for which a code was asked last. */
export const openedForms = memory(() => new Map<number, OpenAccountType>())
/**
 * One entry per user: leading another account to signing replaces the former, and the signing
 * state is then told for the newer one.
 */
const signers = memory(() => new Map<number, Merchant>())

/**
 * Marks a rejected application when signing is asked for, where the other refusals there use 400
 * or 404.
 */
const APPLICATION_REFUSED = 10000
const MORE_BANKS = [
  '中国银行',
  '中国邮政储蓄银行',
  '中信银行',
  '浦发银行',
  '兴业银行',
  '平安银行',
  '杭州银行',
]
/**
 * Ids follow the place in the joined list, so inserting a bank renumbers those after it. With ten
 * entries in BANKS, the first of MORE_BANKS would get 111.
 */
const ALL_BANKS = [...BANKS.map(({ bankName }) => bankName), ...MORE_BANKS].map((bankName, at) => ({
  bankId: 101 + at,
  bankName,
}))

/** Pages name a type by its place. */
const TYPES: OpenAccountType[] = ['person', 'retailer', 'company']
const accountType = oneOf(...TYPES)

export const merchantsOf = (user: Shopper) => merchants(user).filter(({ userId }) => userId === user.userId)

/** Where whoever needs an account is led at the start: to the form, and back to it when that was rejected. */
export function openingPageOf(user: Shopper) {
  const { forward = '' } = me(user)
  const own = merchantsOf(user)
  const last = own.at(-1)
  // Without a wanted page there is nowhere to lead, and without an application the form itself is
  // the right page.
  if (!forward || !last) return forward
  // A review takes days, in which there is nothing to do there.
  if (own.some(({ state }) => state !== 'rejected')) return ''
  // The place in TYPES, as pages expect it: a rejected retailer gives typeId=1. Reordering that
  // list would change what the pages show.
  const typeId = TYPES.indexOf(last.profile.openAccountType)
  // The remark is free text and has to be encoded to survive as part of a query.
  const remark = encodeURIComponent(last.remark ?? '')
  return `/pages_third/account/result?status=${OPEN_STATES.rejected}&typeId=${typeId}&remark=${remark}`
}

/**
 * Id 42 becomes M0000000042. Signing finds the merchant by comparing this text, so its form must
 * stay the same in both directions.
 */
const numberOf = ({ id }: Merchant) => `M${String(id).padStart(10, '0')}`
/**
 * The number makes the title differ between accounts of one user, which keeps their signings
 * apart.
 */
const contractOf = (merchant: Merchant) => `支付服务协议（${numberOf(merchant)}）`
const signStateOf = (place: Place, merchant?: Merchant) =>
  merchant && findSigning(place, merchant.userId, contractOf(merchant))?.state === 'signed'
    ? ('已签约' as const)
    : ('未签约' as const)

/**
 * Searches the user's own accounts only, so somebody else's id is answered just like one that does
 * not exist.
 */
function findOwn(user: Shopper, isIt: (merchant: Merchant) => boolean) {
  const merchant = merchantsOf(user).find(isIt)
  if (!merchant) throw new Refusal(404, '账户不存在')
  return merchant
}

function toRecord({ id, profile, state, remark, isBound }: Merchant) {
  // The number stands under one of two names, depending on the profile. It also serves to find the
  // bank when the profile names none, and only its last four digits are passed on.
  const number = String(profile.bankAccountNumber ?? profile.basicAcctNo)
  return {
    id,
    merchantName: merchantNameOf(profile),
    openAccountType: profile.openAccountType,
    openState: OPEN_STATES[state],
    remark,
    isSelected: !!isBound,
    bankName: String(profile.bankName ?? issuerOf(number)?.bankName ?? ''),
    bankAccountNumber: `****${number.slice(-4)}`,
  }
}

errandsWanted.listen((place, errands) => {
  for (const merchant of merchants(place).filter(({ state }) => state === 'inReview'))
    errands.push({
      id: merchant.id,
      title: `开户审核 · ${merchantNameOf(merchant.profile)}`,
      orderIds: [],
      choices: { open: '同意开户', rejected: '驳回' },
      // Changes the stored merchant itself, so the decision shows at once in the user's list. Any
      // outcome other than open counts as a rejection.
      end(outcome) {
        merchant.state = outcome === 'open' ? 'open' : 'rejected'
        if (outcome !== 'open') merchant.remark = '证件信息与银行账户信息不一致'
      },
    })
  // While its contract is being signed, the channel may take its consent back.
  for (const merchant of signers(place).values())
    if (merchant.state === 'open' && signStateOf(place, merchant) === '未签约')
      errands.push({
        id: merchant.id,
        title: `签约前复核 · ${merchantNameOf(merchant.profile)}`,
        orderIds: [],
        choices: { rejected: '驳回' },
        // The binding is cleared along with the state, as a rejected account that stayed bound
        // would keep the user from binding another.
        end() {
          Object.assign(merchant, { state: 'rejected', remark: '经营资质复核未通过', isBound: false })
        },
      })
})

export const endpoints: Area = {
  'GET /api/account/list': endpoint({ answer: (call) => merchantsOf(call).map(toRecord) }),
  'GET /api/account/detail': endpoint({
    params: { id: id() },
    answer(call) {
      const merchant = findOwn(call, ({ id }) => id === call.params.id)
      return {
        ...toRecord(merchant),
        merchantId: numberOf(merchant),
        signState: signStateOf(call, merchant),
        createdTime: timeText(merchant.time),
      }
    },
  }),
  'POST /api/bind/account': endpoint({
    params: { id: id() },
    answer(call) {
      const chosen = findOwn(call, ({ id }) => id === call.params.id)
      if (chosen.state !== 'open') throw new Refusal(400, '该账户还未开通，不能绑定')
      // Binding the same account once more is let through and changes nothing.
      if (merchantsOf(call).some((one) => one.isBound && one !== chosen))
        throw new Refusal(400, '已绑定其他收款账户，不能更换')
      chosen.isBound = true
    },
  }),
  'GET /api/open/account/profile': endpoint({
    params: { openAccountType: optional(accountType) },
    answer(call) {
      const { openAccountType: type } = call.params
      // Reading the form also records its type, so this request is not free of effects.
      if (type) openedForms(call).set(call.userId, type)
      return (
        merchantsOf(call).findLast(({ profile }) => !type || profile.openAccountType === type)?.profile ??
        null
      )
    },
  }),
  'POST /api/open/account': endpoint({
    params: { openAccountType: optional(accountType) },
    answer(call) {
      if (!call.params.openAccountType) throw new Refusal(400, '请选择商户类型')
      // Checked before the list is touched, so a faulty form does not cost the user the earlier
      // application.
      const profile = checkProfile(call.params.openAccountType, call.sent)
      // Only applications of the same type stand in each other's way: a person's may be in review
      // while a company's is sent.
      const alike = merchantsOf(call).filter((one) => one.profile.openAccountType === profile.openAccountType)
      if (alike.some(({ state }) => state === 'inReview'))
        throw new Refusal(400, '已有开户申请正在审核，请勿重复提交')
      const rejected = alike.find(({ state }) => state === 'rejected')
      // The new application takes the place of the rejected one but goes to the end of the list
      // under a new id, which makes it the latest.
      if (rejected) merchants(call).splice(merchants(call).indexOf(rejected), 1)
      merchants(call).push({
        id: nextId(call),
        userId: call.userId,
        profile,
        state: 'inReview',
        time: now(call),
      })
    },
  }),
  'GET /api/bank/name/list': endpoint({
    params: { bankName: optional(text()) },
    // A missing name counts as empty text, which every name includes, so the whole list is given.
    answer: ({ params }) => ALL_BANKS.filter(({ bankName }) => bankName.includes(params.bankName ?? '')),
  }),
  'POST /api/signing': endpoint({
    params: {
      merchantId: text(),
      merchantName: text(),
      signedType: optional(oneOf('legal', 'agent')),
      agentName: optional(text()),
      agentIdNumber: optional(text(/^\d{14,17}[\dxX]$/)),
      agentPhoneNumber: optional(text(/^1\d{10}$/)),
    },
    answer(call) {
      const { merchantId, signedType, agentName, agentIdNumber, agentPhoneNumber } = call.params
      const merchant = findOwn(call, (one) => numberOf(one) === merchantId)
      const { profile, state, remark } = merchant
      // Rejection and review are told apart before the contract is looked at, as just an open
      // account may be signed for.
      if (state === 'rejected') throw new Refusal(APPLICATION_REFUSED, remark ?? '开户申请未通过')
      if (state === 'inReview') throw new Refusal(400, '开户审核中，暂不能签约')
      if (signStateOf(call, merchant) === '已签约') throw new Refusal(400, '该商户已签约')
      // The agent's fields are optional in the parameters, because they are needed only when an
      // agent signs.
      if (signedType === 'agent' && !(agentName && agentIdNumber && agentPhoneNumber))
        throw new Refusal(400, '经办人信息不完整')
      // The first number present wins: the legal person's, then the manager's, then the one known
      // to the bank.
      const ownPhone =
        profile.legalPersonContactNumber ?? profile.managerContactNumber ?? profile.bankPhoneNumber
      const phone = String(signedType === 'agent' ? agentPhoneNumber : ownPhone)
      const page = signingPage(call, call.userId, contractOf(merchant), phone)
      // From here on the errand for a second check is offered and the state endpoint answers for
      // this account, until the user leads another one to signing.
      signers(call).set(call.userId, merchant)
      return `${page}?phone=${phone}&code=`
    },
  }),
  'GET /api/signing/state': endpoint({ answer: (call) => signStateOf(call, signers(call).get(call.userId)) }),
}
