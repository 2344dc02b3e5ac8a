/*
 * Leads a user through what a payroll platform demands before it pays out: a card of its kind, the
 * income contract, proof of a business and certificates. Cards and contracts stay in their own
 * models; the rest is kept in one Payroll for each user, which the withdrawal checks read through
 * payrollOf. Endpoints move verifyState and heldIn up to the point where others must decide. The
 * two listeners at the end offer those decisions as errands and write the state that follows.
 */
import type { ESignState } from '@/common/api/withdraw/signing'
import { checkCode, sendCode } from '../../codes'
import { type Area, endpoint, flag, listOf, oneOf, Refusal, text } from '../../endpoint'
import { paper, splash, terms } from '../../media'
import { type CardKind, cardsOf, isDeclined } from '../../model/bankCards'
import {
  contractPage,
  findContract,
  hasSigned,
  INCOME_CONTRACT,
  offerContract,
  signContract,
} from '../../model/contracts'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { findPerson } from '../../people'
import { errandsWanted, findSigning, providerPage } from '../../providers'
import { memory } from '../../world'
import { bindByCode, bindRules, CODE_PURPOSE, codeRules } from './cards'

/** What the payroll platforms know of a user, beside the contract. */
interface Payroll {
  /**
   * Names the errand about verifyState and the provider's page. It differs from signId because
   * both errands can be open for one user at once.
   */
  id: number
  /** The e-sign is an errand of its own. */
  signId: number
  /** As `verify_state` of the e-sign record. */
  verifyState: number
  /**
   * Replaced as a whole by each upload; empty means that nothing was handed in yet.
   */
  certificates: string[]
  /** The `state` of an e-sign that the platform's staff hold up or have turned down. */
  heldIn?: number
}

const payrolls = memory(() => new Map<number, Payroll>())

export function payrollOf(user: Shopper): Payroll {
  // Made on the first look and stored, so that both ids stay the same from call to call. Callers
  // change the returned object in place.
  const payroll = payrolls(user).get(user.userId) ?? {
    id: nextId(user),
    signId: nextId(user),
    verifyState: 0,
    certificates: [],
  }
  payrolls(user).set(user.userId, payroll)
  return payroll
}

const hasCard = (user: Shopper, kind: CardKind) => cardsOf(user).some((card) => card.kind === kind)
/**
 * The platforms share one income contract, so a signature given for one counts for the next as
 * soon as its card is bound.
 */
const isSignedFor = (user: Shopper, kind: CardKind) => hasCard(user, kind) && hasSigned(user, INCOME_CONTRACT)
/** The platform's staff look at every step of an e-sign with such a card. */
const isCheckedByHand = (cardNumber: string) => cardNumber.endsWith('5555')
const offerIncome = (user: Shopper) => offerContract(user, INCOME_CONTRACT, 'promotion')

/** Whoever has signed the contract before is only shown it. */
const incomePage = (user: Shopper) =>
  hasSigned(user, INCOME_CONTRACT) ? terms(INCOME_CONTRACT) : contractPage(user, offerIncome(user))

/** `electric_sign` of a balance whose road is the e-sign's. */
export const gongmallSignOf = (user: Shopper) =>
  isSignedFor(user, 'gongmall') ? 1 : hasCard(user, 'gongmall') ? 3 : 2

/**
 * The state is worked out on each call, not stored. A hold wins over everything; otherwise it is 0
 * without a 'yqh' card, 4 with the card alone, 5 once the contract is offered and 7 once it is
 * signed. A hold of 6 set at the signing thus hides the 7 until the staff release it.
 */
function toESignState(user: Shopper): ESignState {
  const contract = findContract(user, INCOME_CONTRACT)
  const payroll = payrollOf(user)
  return {
    state: payroll.heldIn ?? (!hasCard(user, 'yqh') ? 0 : !contract ? 4 : contract.signedAt ? 7 : 5),
    url: contract && paper(INCOME_CONTRACT),
    preview_img: contract && [
      splash('scroll', INCOME_CONTRACT, '第 1 页'),
      splash('memo', '签署页', '第 2 页'),
    ],
    verify_state: payroll.verifyState,
    verify_url: [-2, 1, 3, 4].includes(payroll.verifyState) ? providerPage(payroll) : undefined,
  }
}

/** A step of the e-sign that is taken in one state only. */
function step(user: Shopper, state: number, act: () => unknown) {
  // A repeated or outdated request finds another state and is refused before anything is done, so
  // no step runs twice.
  if (toESignState(user).state !== state) throw new Refusal(1, '签约状态已变化，请刷新')
  act()
  // Computed anew after the act, so the caller sees where the e-sign stands now.
  return toESignState(user)
}

function sign(user: Shopper) {
  signContract(user, offerIncome(user))
  // Only a 'yqh' card can cause the hold; cards bound for other platforms are passed over.
  if (cardsOf(user).some(({ kind, number }) => kind === 'yqh' && isCheckedByHand(number)))
    payrollOf(user).heldIn = 6
}

const signType = { sign_type: oneOf(1) }

export const endpoints: Area = {
  'POST /api/gongmall/electric_sign': endpoint({
    params: bindRules,
    ignored: ['cvn', 'validDate'],
    answer(call) {
      // Binding comes first: if it is refused, no contract is offered.
      bindByCode(call, call.params, 'gongmall')
      return incomePage(call)
    },
  }),
  'POST /api/gongmall/electric_sign/update': endpoint({
    // Tells only signed from unsigned, while gongmallSignOf has a 3 for a card whose contract is
    // still open.
    answer: (call) => ({ electric_sign: isSignedFor(call, 'gongmall') ? 1 : 2 }),
  }),
  'POST /api/user/electric_sign/verify_code': endpoint({
    params: codeRules,
    ignored: ['cvn', 'validDate'],
    answer(call) {
      sendCode(call, CODE_PURPOSE, call.params.phone)
      return true
    },
  }),
  'POST /api/user/electric_sign': endpoint({
    params: { ...bindRules, ...signType },
    ignored: ['cvn', 'validDate'],
    answer(call) {
      const { phone, valid_code, bank_card_no } = call.params
      // Checked ahead of bindByCode so that a declined card is reported only to somebody with the
      // right code. bindByCode checks the same code again, so a successful check must not use it
      // up.
      checkCode(call, CODE_PURPOSE, phone, valid_code)
      // A declined card is answered with a state, not a refusal, and is never bound.
      if (isDeclined({ number: bank_card_no })) return { state: 1 }
      bindByCode(call, call.params, 'yqh')
      // Starting again also clears an earlier hold, such as the -1 of a failed certificate.
      payrollOf(call).heldIn = isCheckedByHand(bank_card_no) ? 2 : undefined
      return toESignState(call)
    },
  }),
  'GET /api/user/electric_sign/state': endpoint({ params: signType, answer: (call) => toESignState(call) }),
  'POST /api/user/electric_sign/create_contract': endpoint({
    params: signType,
    // Possible only with a card bound and no contract yet; the offer itself moves the state to 5.
    answer: (call) => step(call, 4, () => offerIncome(call)),
  }),
  'POST /api/user/electric_sign/sign_contract': endpoint({
    params: signType,
    answer: (call) => step(call, 5, () => sign(call)),
  }),
  'POST /api/user/business/verify': endpoint({
    params: { id_card_front: text(), id_card_back: text() },
    answer(call) {
      const payroll = payrollOf(call)
      // The first step is open to those who have not begun, have failed it or still wait for it.
      // From 3 on it is passed, and -2 belongs to the second step.
      if (![-1, 0, 1].includes(payroll.verifyState)) throw new Refusal(1, '认证资料已通过，无需重复提交')
      payroll.verifyState = 1
      return { url: providerPage(payroll) }
    },
  }),
  'POST /api/user/business/auth/verify': endpoint({
    answer(call) {
      const payroll = payrollOf(call)
      // The second step needs the first one passed, and may be repeated while it waits or after it
      // failed.
      if (![-2, 3, 4].includes(payroll.verifyState)) throw new Refusal(1, '当前无需活体认证')
      payroll.verifyState = 4
    },
  }),
  'GET /api/salary/electric_sign/status': endpoint({
    answer(call) {
      if (!hasCard(call, 'lhx')) return { status: 2 }
      if (hasSigned(call, INCOME_CONTRACT)) return { status: 1 }
      // Looked up before incomePage offers the contract, or that new offer could pass for an
      // earlier one. No signing gives 0, a declined one 4, and one still open 3.
      const earlier = findSigning(call, call.userId, INCOME_CONTRACT)
      return { status: !earlier ? 0 : earlier.state === 'declined' ? 4 : 3, url: incomePage(call) }
    },
  }),
  'GET /api/salary/electric_sign/url': endpoint({
    answer(call) {
      if (!hasCard(call, 'lhx')) throw new Refusal(1, '请先绑定银行卡')
      return { url: incomePage(call) }
    },
  }),
  'GET /api/salary/self_employed/status': endpoint({
    params: { needUrlIfUnsign: flag() },
    answer(call) {
      const payroll = payrollOf(call)
      // 5 is done, below zero is failed, another value is in progress and 0 is not begun: -2 gives
      // 3, and 4 gives 2.
      const status = payroll.verifyState === 5 ? 1 : payroll.verifyState < 0 ? 3 : payroll.verifyState ? 2 : 0
      if (status === 1 || !call.params.needUrlIfUnsign) return { status }
      // This platform checks everything in one step.
      payroll.verifyState = 4
      // The status was taken before the move to 4, so the first call answers 0 and the next one 2.
      return { status, url: providerPage(payroll) }
    },
  }),
  'GET /api/salary/certificate/check': endpoint({
    answer: (call) => payrollOf(call).certificates.length > 0,
  }),
  'POST /api/salary/certificate/save': endpoint({
    params: { body: listOf(text()) },
    answer(call) {
      const { body } = call.params
      // Between one and nine pictures; an empty list is refused, so certificates cannot be cleared
      // this way.
      if (!body.length || body.length > 9) throw new Refusal(400, '请上传1至9张推广凭证')
      payrollOf(call).certificates = body
    },
  }),
}

/**
 * Keyed by the verifyState that waits for a decision. 1 leads to 3 or -1, and 4 leads to 5 or -2;
 * in other states there is no errand.
 */
const REVIEWS: Record<number, { title: string; passed: number; failed: number }> = {
  1: { title: '个体工商户认证', passed: 3, failed: -1 },
  4: { title: '活体认证', passed: 5, failed: -2 },
}

/** By `heldIn`: what the staff can do, each with the state in which the e-sign is held next. */
const HOLDS: Record<number, Record<string, [text: string, next?: number]>> = {
  2: { passed: ['受理证书申请', 3], failed: ['证书申请失败', -1] },
  3: { passed: ['下发证书'], failed: ['证书申请失败', -1] },
  6: { passed: ['锁定合同'] },
}

errandsWanted.listen((place, errands) => {
  for (const [userId, payroll] of payrolls(place)) {
    // Without a hold this looks up 0, which HOLDS lacks, so no errand arises. The same goes for
    // -1, where the user has to act next.
    const outcomes = HOLDS[payroll.heldIn ?? 0]
    if (!outcomes) continue
    errands.push({
      id: payroll.signId,
      title: `提现电签 · ${findPerson(place, userId)?.info.nickname}`,
      orderIds: [],
      choices: Object.fromEntries(Object.entries(outcomes).map(([outcome, [text]]) => [outcome, text])),
      end(outcome) {
        // A choice without a next state ends the hold. From 2, passing twice goes to 3 and then to
        // undefined, after which toESignState answers by card and contract again.
        payroll.heldIn = outcomes[outcome]?.[1]
      },
    })
  }
})

errandsWanted.listen((place, errands) => {
  for (const payroll of payrolls(place).values()) {
    const review = REVIEWS[payroll.verifyState]
    if (!review) continue
    // The outcome is applied from the entry found when the errand was made, not from the state at
    // the time of the decision.
    const end = (outcome: string) => {
      payroll.verifyState = outcome === 'passed' ? review.passed : review.failed
    }
    errands.push({
      id: payroll.id,
      title: review.title,
      orderIds: [],
      choices: { passed: '认证通过', failed: '认证失败' },
      end,
    })
  }
})
