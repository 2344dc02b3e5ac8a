import { watch } from 'vue'
import { useTimer } from '@/components/time/timers'
import { useInSight } from '@/platform/pages'

/**
 * How WeChat or Alipay on the phone say that a payment went. Only "cancelled" is certain: nothing was paid.
 * "silent": whoever leaves WeChat without "完成" is back in the app, and it is never told.
 */
type PhoneWord = 'paid' | 'cancelled' | 'failed' | 'silent'

/** The phone's word comes together with the user, if at all. */
const TELLS_WITHIN = 3000

export const isCancelled = (reason: unknown) =>
  !!(reason as { errMsg?: string } | undefined)?.errMsg?.includes('cancel')

/** Waits for the phone's word about a payment, but not for ever. */
export function usePhoneWord() {
  const inSight = useInSight()
  const timer = useTimer()
  let stopWaiting = () => {}
  watch(inSight, (isBack) => (isBack ? timer.start(() => stopWaiting(), TELLS_WITHIN) : timer.stop()))

  return (paying: Promise<unknown>) =>
    new Promise<PhoneWord>((tell) => {
      timer.stop()
      stopWaiting = () => tell('silent')
      paying.then(
        () => tell('paid'),
        (reason) => tell(isCancelled(reason) ? 'cancelled' : 'failed'),
      )
    })
}
