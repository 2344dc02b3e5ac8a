import type VAuth from '@/areas/account/vAuth.vue'
import type { Failure, Id } from '@/common/api'
import type { LotteryActivity } from '@/common/api/lottery'
import { useApp } from '@/common/services'
import type { Placed } from '@/components/page/placed'

// What comes before a draw. Each step is done once a visit.

/** The refusals of an anti-counterfeit code that the user is told. */
const TOLD_CODES = [270012, 270013]

/** Asks for the login, then claims the extra draws of the code or the invitation that led here. */
export function useChanceStep(auth: Placed<typeof VAuth>, code: string, tell: (message: string) => void) {
  const { $ajax, store } = useApp()
  let claimed: Promise<void> | undefined

  async function claim(lotteryId?: Id) {
    const inviteCode = store.userInfo?.info.invitor_user_id ? '' : store.queryVal?.invite_code
    if (!code && !inviteCode) return
    const body = code ? { lotteryId, code, type: 'antifake_code' as const } : { lotteryId, inviteCode }
    await $ajax('/api/lottery/chance/add', body, { type: 'post', isJson: true, noAlert: true })
      .promise()
      .catch((failure?: Failure) => failure && TOLD_CODES.includes(Number(failure.code)) && tell(failure.msg))
    auth.value?.defaultInvitor()
  }

  return {
    isOpen: () => !claimed,
    /** Without the login it stays open. */
    async run(lotteryId?: Id) {
      try {
        if (!claimed) await auth.value?.getLogin(true, true).promise()
      } catch {
        return
      }
      claimed ??= claim(lotteryId)
      await claimed
    },
  }
}

/** Gives the position that draws carry. Only a mini program asks for it unforced; a refusal leaves it open. */
export function usePositionStep(auth: Placed<typeof VAuth>) {
  const { CONFIG } = useApp()
  let position: { latitude?: number; longitude?: number } | undefined

  return async ({ requireLocation }: LotteryActivity, isForced?: boolean) => {
    const asks = isForced
      ? requireLocation === 'require'
      : CONFIG.platform === 'wx' && (requireLocation === 'require' || requireLocation === 'optional')
    position ??= (asks && (await auth.value?.getLocation().promise())) || {}
    return { latitude: position.latitude, longitude: position.longitude }
  }
}
