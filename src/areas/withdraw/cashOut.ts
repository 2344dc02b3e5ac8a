/*
 * Wraps the sending of a withdrawal so that the same one is recognised by its subject, and points
 * the user to the flows of the account concerned.
 */
import type { Id } from '@/common/api'
import { getYuan } from '@/common/filters/money'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { type Sending, useSendOnce } from '@/components/action/sendOnce'

/** Sends a withdrawal from an account once: without an answer the user looks at its flows first. */
export function useCashOut(account: { type?: Id; shop?: 'shop'; awardIds?: string }, reload: () => unknown) {
  const { goPage } = useApp()
  const { type, shop, awardIds } = account
  const flows = pageAddress('/pages/me/flow_detail', { type, shop: shop && 1 })
  const sendOnce = useSendOnce({ place: '流水明细', open: () => goPage(flows), reload })

  return (steps: Pick<Steps, 'ask'>, fen: number, send: () => { promise(): Promise<unknown> }) => {
    // The subject tells withdrawals apart by account, awards and amount. Missing parts stay as
    // empty places: type 3 with 500 fen gives "withdraw::3::500".
    const sending: Sending = {
      subject: ['withdraw', shop, type, awardIds, fen].join(':'),
      note: `提现 ¥${getYuan(fen)}`,
    }
    return sendOnce(steps, sending, send)
  }
}
