/*
 * Fills in the bank for a typed card number, 800 ms after a change or directly through lookUp. A
 * change first clears the bank and found, so they do not describe the previous number while the
 * lookup is under way.
 */
import { reactive, ref, watch } from 'vue'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import type { BindForm } from './form'

/** Follows the card number with its bank. An answer counts only for the number that is in the form. */
export function useBankLookup(form: BindForm, withdrawType: number) {
  const { $ajax } = useApp()
  const timer = useTimer()
  const found = ref<'credit' | 'debit' | 'none'>()

  function lookUp() {
    // Remembered at sending, to be compared with the form when the answer comes.
    const bankCard = form.bank_card_no
    timer.stop()
    return $ajax('/api/bank/get/card/bank', { bankCard, withdrawType }, { returnAll: true }).done(
      ({ data }) => {
        if (bankCard !== form.bank_card_no) return
        form.bank_name = data?.bankName ?? ''
        // 'none' means an answer without data; undefined means that no answer has come yet.
        found.value = !data ? 'none' : data.type === 'C' ? 'credit' : 'debit'
      },
    )
  }

  watch(
    () => form.bank_card_no,
    (bankCard) => {
      form.bank_name = ''
      found.value = undefined
      timer.start(() => bankCard && lookUp(), 800)
    },
  )
  return reactive({ found, lookUp })
}
