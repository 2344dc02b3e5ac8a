/*
 * Builds the tips shown around a withdrawal: arrival time, fee and the company's own texts, in
 * which the card's last digits are filled in. A fee's detail may hold a table, which is split into
 * rows here.
 */
import type { MineConfig } from '@/common/api/home'
import type { WithdrawTip } from '@/common/api/withdraw'
import type { BankCard } from '@/common/api/withdraw/cards'
import { getYuan } from '@/common/filters/money'

export const lastDigits = (card?: Pick<BankCard, 'bank_card_no'>) =>
  String(card?.bank_card_no ?? '').slice(-4)

/** The company's own tips, where it has a list of them, stand in place of the built ones. */
export const chooseTips = ({ member }: MineConfig, card: BankCard | undefined, built: WithdrawTip[]) =>
  member?.cashOutTip?.map((tip) => ({
    ...tip,
    text: (tip.text ?? '').replaceAll('%card%', lastDigits(card)),
  })) ?? built

export const arrivalTips = ({ member }: MineConfig): WithdrawTip[] =>
  member?.hideCashOutTime ? [] : [{ text: '提现T+1（即下工作日)到账' }]

/**
 * A name goes before the type: only a nameless fee is told as a sum (type 0) or a percentage (type
 * 1).
 */
export function feeTip(fee: { name?: string; type?: number; amount?: number; detail?: string }): WithdrawTip {
  const { name, type, amount, detail } = fee
  if (!name && type === 0) return { text: `提现收取${getYuan(amount)}元综合服务费`, detail }
  if (!name && type === 1) return { text: `提现收取${Number(amount ?? 0)}%综合服务费`, detail }
  return { text: `提现采用${name || '其它方式'}收取综合服务费`, detail }
}

/** None for a plain text. */
export function tableRows(detail: string): string[][] | undefined {
  if (!/[\n\t]/.test(detail)) return undefined
  // Empty lines are dropped: "a\tb\n\nc" gives [["a", "b"], ["c"]].
  return detail
    .split(/\r?\n/)
    .filter(Boolean)
    .map((line) => line.split('\t'))
}
