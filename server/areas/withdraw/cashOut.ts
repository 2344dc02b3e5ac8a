/*
 * Quotes the charges of a withdrawal and files it. An account is found first, termsOf turns it
 * into Terms, and the checks and charges here work from those. The two quoting endpoints stop
 * after checkAmount and chargesOf, while cashOut adds permission, daily count, payroll and card
 * before it files anything. Both the camel-case and the snake-case endpoints end in these same
 * functions, so a changed rule holds for both.
 */
import { type Area, endpoint, id, number, oneOf, optional, Refusal, text } from '../../endpoint'
import { ACCOUNT_TYPES } from '../../model/accounts'
import { checkWhole, yuanText } from '../../model/amounts'
import { atomically } from '../../model/atomically'
import { awards, claimAwards } from '../../model/awards'
import { maskedNumber, payoutCardsOf } from '../../model/bankCards'
import { beginningOf, DAY, dayText, now } from '../../model/clock'
import { hasSigned, INCOME_CONTRACT } from '../../model/contracts'
import type { Shopper } from '../../model/purchases'
import { fileWithdrawal } from '../../model/withdrawals'
import { me } from '../../people'
import { accountKind, accountOfKind } from '../funds/bills'
import { payrollOf } from './signing'
import { accountOf, chargesOf, LIMITS, type Terms, termsOf, VERIFY_FROM, withdrawFieldsOf } from './terms'

const shopFlag = optional(oneOf('shop'))

/**
 * Digits with single commas between them, so that toIds never meets an empty piece: "3,8" becomes
 * [3, 8].
 */
const idList = optional(text(/^\d+(,\d+)*$/))
/**
 * A missing list stays undefined, which lets the default of cashOut turn it into an empty one.
 */
const toIds = (list?: string) => list?.split(',').map(Number)

/** On the next working day. */
function arrival(user: Shopper) {
  const tomorrow = now(user) + DAY
  // The distance from tomorrow to the next Monday tells a weekend. On a Friday at 10:00, tomorrow
  // is Saturday 10:00 and Monday begins 38 hours later, within two days, so Monday is named. On a
  // Thursday it is 62 hours, and tomorrow stands. On a Sunday, tomorrow is itself a Monday and the
  // next one is almost a week off, so tomorrow stands too.
  const nextMonday = beginningOf('week', tomorrow) + 7 * DAY
  return `${dayText(nextMonday - tomorrow > 2 * DAY ? tomorrow : nextMonday)} 24:00前`
}

/**
 * Shared by quotes and filing, so both refuse the same amounts. The bounds are inclusive: exactly
 * `least` and exactly LIMITS.most pass. A withdrawType of 0 means that the account has no way out
 * at all.
 */
function checkAmount({ withdrawType, least, withdrawable, isWhole }: Terms, amount: number) {
  if (!withdrawType) throw new Refusal(1, '该账户暂不支持提现')
  checkWhole(amount, '金额', 1)
  if (amount < least) throw new Refusal(1, `单次提现不得低于${yuanText(least)}`)
  if (amount > LIMITS.most) throw new Refusal(1, `单次提现不得高于${yuanText(LIMITS.most)}`)
  if (amount > withdrawable) throw new Refusal(1, '可提现金额不足')
  // More than the balance or the limit has been refused above, so just one amount remains: the
  // smaller of the two. With a balance of 800 under the limit, 799 is refused and 800 passes.
  if (isWhole && amount < Math.min(withdrawable, LIMITS.most)) throw new Refusal(1, '该账户只能全额提现')
}

function checkPayroll(user: Shopper, { card, thisMonth }: Terms, amount: number) {
  const { certificates, verifyState, heldIn } = payrollOf(user)
  // An e-sign that is held up counts as unfinished even if the contract is signed, because sign()
  // can set heldIn right after signing.
  if (heldIn || !hasSigned(user, INCOME_CONTRACT)) throw new Refusal(1, '请先完成电签')
  if (card === 'lhx' && !certificates.length) throw new Refusal(1, '请先上传推广凭证')
  // The amount asked for counts towards the month, and reaching VERIFY_FROM exactly is enough.
  // Only a verifyState of 5 satisfies it; the 'gongmall' road is exempt.
  if (card !== 'gongmall' && thisMonth + amount >= VERIFY_FROM && verifyState !== 5)
    throw new Refusal(1, '请先完成个体工商户认证')
}

/** The app names a card by its number as a list gave it, masked or not. */
function findCard(user: Shopper, { card: kind, account }: Terms, given?: string) {
  // Shop accounts draw on shop cards, told by the prefix of the owner. A kind of undefined or
  // 'any' accepts each card whose number fits.
  const card = payoutCardsOf(user, account.owner.startsWith('shop')).find(
    (one) =>
      (given === one.number || given === maskedNumber(one)) && [undefined, 'any', one.kind].includes(kind),
  )
  // Going on without a card is possible only where the road asks for no kind and the caller gave
  // no number.
  if (!card && (kind || given)) throw new Refusal(1, '请选择已绑定的银行卡')
  return card
}

/**
 * All refusals come before the first write. The order also decides which message a user sees when
 * several rules are broken.
 */
function cashOut(user: Shopper, terms: Terms, amount: number, cardNumber?: string, awardIds: number[] = []) {
  if (!me(user).permission?.operate) throw new Refusal(403, '当前暂无账户操作权限')
  // Awards can be claimed only along with a withdrawal from the award account, so ids for another
  // account are an error of the request.
  if (awardIds.length && terms.account.type !== 'award') throw new Refusal(400, '奖励只能从奖励账户兑换')
  checkAmount(terms, amount)
  if (terms.today >= LIMITS.perDay) throw new Refusal(1, '今日提现次数已用完')
  if (terms.isPayroll) checkPayroll(user, terms, amount)
  const { account, withdrawType, auditor } = terms
  const card = findCard(user, terms, cardNumber)
  const charges = chargesOf(terms, amount)
  // `fee` holds all the charges and is what gets deducted. serviceFee is what the records show as
  // the fee: under old terms without management and tax, otherwise the same total. A WeChat
  // withdrawal is filed without a card even if one was found.
  const request = {
    userId: user.userId,
    account,
    withdrawType,
    auditor,
    amount,
    fee: charges.total,
    serviceFee: terms.isOld ? charges.fee : charges.total,
    card: terms.isWechat ? undefined : card,
  }
  // Filing and claiming go together, since a claim that fails must not leave a withdrawal filed
  // without its awards.
  atomically(user, () => {
    const withdrawal = fileWithdrawal(user, request)
    if (account.type === 'award') claimAwards(user, awardIds, withdrawal)
  })
}

export const endpoints: Area = {
  'GET /api/bank/accountinfo/get': endpoint({
    params: { type: shopFlag, account_type: optional(accountKind) },
    answer(call) {
      const { type, account_type = 'shop' } = call.params
      // Without type 'shop' the personal account is taken and account_type has no effect.
      const account = type ? accountOfKind(call, account_type) : accountOf(call, false)
      // A kind of account that the user lacks is answered with zeros, not with a refusal.
      if (!account) return { withdraw_type: 0, type: 0 }
      const terms = termsOf(call, account)
      const fields = withdrawFieldsOf(call, account)
      return {
        withdraw_type: terms.withdrawType,
        new_cash_out: !terms.isOld,
        type: ACCOUNT_TYPES[account.type],
        customer_type: type ?? 'person',
        amt_withdraw: terms.withdrawable,
        cashout_fee_type: fields.cashoutFeeType,
        cashout_fee_type_name: fields.cashoutFeeTypeName,
        amt_cashout_fee: fields.amtCashoutFee,
        cashout_fee_detail: fields.cashoutFeeDetail,
        amt_cashout_down: fields.amtCashoutDown,
        amt_cashout_top: fields.amtCashoutTop,
        amt_month_cashout: terms.thisMonth,
        amt_min_verify: VERIFY_FROM,
        // Above the limit, the page could send neither the whole amount nor a part.
        withdraw_amt_type: Number(terms.isWhole && terms.withdrawable <= LIMITS.most),
        is_show_reserve: fields.isShowReserve,
        reserve_amount: fields.reserveAmount,
        is_cashout: Number(terms.today < LIMITS.perDay),
      }
    },
  }),
  'GET /api/bank/new/cash_out_fee': endpoint({
    params: { amtTrade: number(), accountType: optional(id()), customerType: optional(text()) },
    answer(call) {
      const { amtTrade, accountType, customerType } = call.params
      const terms = termsOf(call, accountOf(call, customerType === 'shop', accountType))
      // The daily count, the payroll and the card are left to the filing, so a quote is no promise
      // that cashOut will accept.
      checkAmount(terms, amtTrade)
      const { total } = chargesOf(terms, amtTrade)
      return { amtFee: total, amtActual: amtTrade - total, cashoutTime: arrival(call) }
    },
  }),
  'POST /api/bank/new/cash_out': endpoint({
    params: {
      amtAccount: number(),
      bankCardNo: optional(text()),
      bankAccountType: optional(id()),
      accountType: shopFlag,
      awardIds: idList,
    },
    ignored: ['username'],
    answer(call) {
      const { amtAccount, bankCardNo, bankAccountType, accountType, awardIds } = call.params
      const account = accountOf(call, !!accountType, bankAccountType)
      const ids = toIds(awardIds)
      // The terms of an award account can depend on who gave the award, and the first id decides.
      // Without ids nothing matches and giverId stays undefined.
      const giverId = awards(call).find(({ id }) => id === ids?.[0])?.giverId
      cashOut(call, termsOf(call, account, giverId), amtAccount, bankCardNo, ids)
    },
  }),
  'GET /api/bank/precashout': endpoint({
    params: { amt_count: number(), account_type: shopFlag },
    answer(call) {
      const { amt_count, account_type } = call.params
      const terms = termsOf(call, accountOf(call, !!account_type))
      checkAmount(terms, amt_count)
      // Each charge is shown by itself, and a line only if it is above zero, while amt_cashout
      // takes off their total.
      const { fee, management, tax, total } = chargesOf(terms, amt_count)
      return {
        cashout_fee: fee,
        show_management: management > 0,
        management_fee: management,
        show_tax: tax > 0,
        amt_tax: tax,
        amt_cashout: amt_count - total,
        cashout_info: arrival(call),
      }
    },
  }),
  'POST /api/bank/cashout': endpoint({
    params: {
      username: text(),
      bank_card_no: text(),
      amt_count: number(),
      account_type: shopFlag,
      award_ids: idList,
    },
    answer(call) {
      const { amt_count, bank_card_no, account_type, award_ids } = call.params
      // A card number that fits no card is refused here even where the road asks for no kind.
      cashOut(call, termsOf(call, accountOf(call, !!account_type)), amt_count, bank_card_no, toIds(award_ids))
    },
  }),
}
