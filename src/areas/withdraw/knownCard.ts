import { shallowRef } from 'vue'
import { platform } from '@/platform'

/**
 * For a form that corrects a bank card: others may have entered another one since, which must not be written over
 * unseen. `number` is the field that tells one card from another.
 */
export function useKnownCard<Card extends object>(
  form: Card,
  number: keyof Card,
  isSame: (now: Card, known: Card) => boolean,
) {
  /** What the form was begun with, and what was sent since: it may be saved although no answer has come. */
  const known = shallowRef<Card[]>([])

  /** Ends the run if the card that was just loaded is another one. */
  function check(now: Card) {
    if (known.value.some((one) => isSame(now, one))) return
    // All of it or nothing: the bank of one card may not belong to the number of another.
    if (form[number] === known.value[0]?.[number]) Object.assign(form, now)
    known.value = [now]
    platform.feedback.toast('银行卡信息已变化，请核对后再保存')
    return Promise.reject()
  }

  return { known, check }
}
