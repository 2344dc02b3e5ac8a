import type { DrawResult, LotteryAward } from '@/common/api/lottery'
import { isSameId } from '@/common/method/record'

export const SPIN_MS = 5000
export const NO_PRIZE = -1
export const AWARD_PICTURE = '/static/image/me/avatar.png'

export const sectorAngle = (awards: readonly LotteryAward[]) => 360 / (awards.length || 1)

/** More than three turns on, with the won sector at the top. A prize that isn't listed stops on the last. */
export function nextAngle(currentDeg: number, awards: readonly LotteryAward[], result: DrawResult | null) {
  const sector = result ? awards.findIndex(({ id }) => isSameId(id, result.id)) : 0
  const spun = currentDeg + 1080
  return spun + 360 - (spun % 360) + sector * sectorAngle(awards)
}
