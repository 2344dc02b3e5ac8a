/*
 * Lists, binds, changes and removes bank cards, with two ways to bind one. In the first, the form
 * already carries the texted code, and bindByCode checks it and binds at once; the e-sign
 * endpoints use it too. In the second, applyAtChannel texts the code and keeps the details in
 * `applied` under a transaction id, until confirm_bind_bankCard brings back that id and the code.
 * Camel-case forms pass through fromCamel first, so that toDetails has to know one set of names
 * only.
 */
import type { BankCard, CodeBody } from '@/common/api/withdraw/cards'
import { checkCode, sendCode } from '../../codes'
import { type Area, endpoint, flag, id, oneOf, optional, Refusal, text } from '../../endpoint'
import { inCamel } from '../../keyCase'
import { square } from '../../media'
import {
  BANKS,
  bindCard,
  CARD_KINDS,
  type Card,
  type CardDetails,
  type CardKind,
  findOwnCard,
  issuerOf,
  maskedNumber,
  payoutCardsOf,
  quickCardsOf,
  removeCard,
} from '../../model/bankCards'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { checkPayPassword } from '../../passwords'
import { memory } from '../../world'
import { accountOf, termsOf } from './terms'

/**
 * A code has to be sent and checked under the same purpose, so the e-sign endpoints import this
 * one.
 */
export const CODE_PURPOSE = 'bank_card'

/**
 * Eleven digits, the first of them a 1.
 */
const phone = text(/^1\d{10}$/)
/**
 * 14 to 17 digits and then a digit or an X make 15 to 18 characters.
 */
const idCard = text(/^\d{14,17}[\dxX]$/)
/**
 * 14 to 21 digits without a leading zero, kept as text.
 */
const cardNumber = text(/^[1-9]\d{13,20}$/)
const shopFlag = optional(oneOf('shop'))

/**
 * What a form holds before there is a code. bank_name may be left out here, as toDetails can
 * derive it from the number; camelRules demand it.
 */
export const codeRules = {
  username: text(),
  id_card: idCard,
  bank_card_no: cardNumber,
  bank_name: optional(text()),
  phone,
}
export const bindRules = { ...codeRules, valid_code: text(), account_type: shopFlag }
const camelRules = {
  username: text(),
  idCard,
  bankCardNo: cardNumber,
  bankName: text(),
  phone,
  accountType: shopFlag,
}

/**
 * A missing or empty bank name falls back to that of the issuer, and to an empty text if the
 * number has no known issuer. isShop is a parameter because callers decide it in different ways.
 */
const toDetails = (form: CodeBody, kind: CardKind, isShop: boolean): CardDetails => ({
  kind,
  isShop,
  username: form.username,
  idCard: form.id_card,
  number: form.bank_card_no,
  bankName: form.bank_name || issuerOf(form.bank_card_no)?.bankName || '',
  phone: form.phone,
})

/** Binds the card of a form that carries the texted code. */
export function bindByCode(
  user: Shopper,
  form: CodeBody & { valid_code: string; account_type?: 'shop' },
  kind: CardKind,
  replaced?: Card,
) {
  // The payment channel takes only the cards that it has verified itself.
  if (kind === 'quick') throw new Refusal(1, '请删除后重新绑定')
  // A card of this kind gets here when a form names it as the one to replace, since the callers
  // pass on the kind of the old card.
  if (kind === 'zhongjin') throw new Refusal(1, '该银行卡不支持此操作')
  // The code is checked against the phone of the form, and before bindCard, so a wrong code
  // changes no card.
  checkCode(user, CODE_PURPOSE, form.phone, form.valid_code)
  // A replaced card keeps its side: if it was personal, a form with account_type 'shop' leaves it
  // personal, since ?? passes over undefined but not over false.
  bindCard(user, toDetails(form, kind, replaced?.isShop ?? !!form.account_type), replaced)
}

/**
 * Adds the snake-case names beside the camel-case ones; username and phone are spelt alike in
 * both.
 */
const fromCamel = (
  form: Record<'username' | 'idCard' | 'bankCardNo' | 'bankName' | 'phone', string>,
  valid_code: string,
) => ({
  ...form,
  id_card: form.idCard,
  bank_card_no: form.bankCardNo,
  bank_name: form.bankName,
  valid_code,
})

/**
 * Decides both what findEditable lets through and what the lists report as is_delete.
 */
const isEditable = ({ kind }: Card) => kind === 'bank' || kind === 'quick'

/**
 * Masked unless isPlain is set, and only then with the ID number and phone. A number without a
 * known issuer counts as a debit card, 'D'.
 */
const toRecord = (card: Card, isPlain = false): BankCard => ({
  id: card.id,
  type: CARD_KINDS[card.kind],
  username: card.username,
  bank_name: card.bankName,
  bank_card_no: isPlain ? card.number : maskedNumber(card),
  ...(isPlain && { id_card: card.idCard, phone: card.phone }),
  logo: square('bank'),
  card_dc_type: issuerOf(card.number)?.isCredit ? 'C' : 'D',
  is_delete: isEditable(card),
})

/** The cards that the payment channel has texted a code for, by user and transaction. */
const applied = memory(() => new Map<string, CardDetails>())

/**
 * Both refusals come before sendCode, so no text goes out for a card that cannot be bound. The
 * returned id is the only handle on the pending details.
 */
function applyAtChannel(user: Shopper, form: CodeBody, kind: CardKind) {
  const issuer = issuerOf(form.bank_card_no)
  if (!issuer) throw new Refusal(1, '暂不支持该银行卡')
  // A credit card needs both values; one of them alone is refused.
  if (issuer.isCredit && !(form.validDate && form.cvn)) throw new Refusal(1, '信用卡需填写有效期和CVV')
  sendCode(user, CODE_PURPOSE, form.phone)
  const transId = `T${nextId(user)}`
  // The user is part of the key, so a transaction id finds nothing for anybody else. isShop is
  // provisional here, as the confirming call sets it.
  applied(user).set(`${user.userId} ${transId}`, toDetails(form, kind, false))
  return transId
}

/**
 * Guards the detail and delete endpoints: the card has to be the user's own and of an editable
 * kind.
 */
function findEditable(user: Shopper, cardId: number) {
  const card = findOwnCard(user, cardId)
  if (!isEditable(card)) throw new Refusal(1, '该银行卡不支持此操作')
  return card
}

/** Pages take the first card for the bound one, so those that the account's road pays to lead. */
function listPayoutCards(user: Shopper, isShop: boolean, accountType?: number) {
  const cards = payoutCardsOf(user, isShop)
  // With fewer than two cards there is no order to settle, so the terms are not worked out.
  if (cards.length < 2) return cards
  const { card: kind } = termsOf(user, accountOf(user, isShop, accountType))
  // Subtracting the two flags gives 1 when only b has the wanted kind, which puts b first.
  // Otherwise equal cards keep their order, as the sort is stable, and a kind that no card has
  // changes nothing.
  return cards.toSorted((a, b) => Number(b.kind === kind) - Number(a.kind === kind))
}

const channelRules = { ...codeRules, validDate: optional(text()), cvn: optional(text()) }

export const endpoints: Area = {
  'GET /api/bank/card/list/V2': endpoint({
    params: {
      accountType: optional(id()),
      customerType: oneOf('shop', 'person'),
      categoryType: optional(oneOf(0, 1)),
      encryption: optional(flag()),
    },
    answer(call) {
      const { accountType, customerType, categoryType, encryption } = call.params
      // Both 0 and a missing categoryType lead to the payout cards; only 1 asks for the quick
      // ones.
      const cards = categoryType
        ? quickCardsOf(call)
        : listPayoutCards(call, customerType === 'shop', accountType)
      // Only an explicit false uncovers the numbers; without the parameter they stay masked.
      return cards.map((card) => inCamel(toRecord(card, encryption === false)))
    },
  }),
  'GET /api/bank/card/list': endpoint({
    params: { type: optional(id()), account_type: shopFlag },
    // toRecord is wrapped on purpose: handed to map directly, it would get the index as isPlain
    // and show every card after the first in plain.
    answer: (call) =>
      listPayoutCards(call, !!call.params.account_type, call.params.type).map((card) => toRecord(card)),
  }),
  'GET /api/bank/card/detail': endpoint({
    params: { id: id() },
    answer(call) {
      // The edit form needs the whole number, so it is returned unmasked, but only for a card that
      // findEditable accepts.
      const { username, idCard, bankName, number, phone } = findEditable(call, call.params.id)
      return { username, idCard, bankName, bankCardNo: number, phone }
    },
  }),
  'GET /api/bank/get/card/bank': endpoint({
    params: { bankCard: text(), withdrawType: optional(oneOf(4, 7)) },
    answer({ params }) {
      const issuer = issuerOf(params.bankCard)
      if (!issuer) throw new Refusal(1, '未识别到发卡行')
      return { bankName: issuer.bankName, type: issuer.isCredit ? 'C' : 'D' }
    },
  }),
  'GET /api/bank/zj_pay/bankInfos': endpoint({ answer: () => BANKS.map(({ bankName }) => ({ bankName })) }),
  'POST /api/bank/send/validcode': endpoint({
    params: { phone },
    signed: ['phone', 'salt', 'timestamp'],
    answer: (call) => sendCode(call, CODE_PURPOSE, call.params.phone),
  }),
  'POST /api/bank/card/binder': endpoint({
    params: { ...bindRules, id: optional(id()) },
    ignored: ['bank_account_type', 'cvn', 'validDate'],
    answer(call) {
      // With an id, the card is replaced and its kind carried over; without one, a new 'bank' card
      // is bound.
      const replaced = call.params.id ? findOwnCard(call, call.params.id) : undefined
      bindByCode(call, call.params, replaced?.kind ?? 'bank', replaced)
    },
  }),
  'POST /api/bank/card/bind': endpoint({
    params: { ...camelRules, validCode: text(), type: oneOf(6) },
    ignored: ['cvn', 'validDate'],
    answer({ params, ...call }) {
      bindByCode(call, { ...fromCamel(params, params.validCode), account_type: params.accountType }, 'lhx')
    },
  }),
  'POST /api/bank/card/update': endpoint({
    params: { ...camelRules, id: id(), code: text() },
    ignored: ['cvn', 'signType', 'type', 'validCode', 'validDate'],
    answer({ params, ...call }) {
      const card = findOwnCard(call, params.id)
      // The kind and the side both come from the old card, so the accountType of the form has no
      // say.
      bindByCode(call, fromCamel(params, params.code), card.kind, card)
    },
  }),
  'POST /api/bank/card/delete': endpoint({
    params: { id: id(), payPassword: text() },
    answer(call) {
      // The password is checked before the card is even looked up.
      checkPayPassword(call, call.params.payPassword)
      removeCard(call, findEditable(call, call.params.id).id)
    },
  }),
  'POST /api/pay/bind/quick/bankcard': endpoint({
    params: channelRules,
    ignored: ['valid_code'],
    answer: (call) => applyAtChannel(call, call.params, 'quick'),
  }),
  'GET /api/pay/open_account': endpoint({
    params: channelRules,
    answer: (call) => applyAtChannel(call, call.params, 'zhongjin'),
  }),
  'GET /api/pay/confirm_bind_bankCard': endpoint({
    params: { transId: optional(text()), smsCode: text(), account_type: shopFlag },
    answer(call) {
      const key = `${call.userId} ${call.params.transId}`
      // Without a transId the key ends in "undefined", which no application has, so the call is
      // refused like one with an unknown id.
      const details = applied(call).get(key)
      if (!details) throw new Refusal(1, '请先获取验证码')
      // The phone comes from the kept details, so the code must be the one texted to the number of
      // the application.
      checkCode(call, CODE_PURPOSE, details.phone, call.params.smsCode)
      bindCard(call, { ...details, isShop: !!call.params.account_type })
      // Removed only after the binding: a wrong code leaves the application for another try, and a
      // used one cannot bind twice.
      applied(call).delete(key)
    },
  }),
}
