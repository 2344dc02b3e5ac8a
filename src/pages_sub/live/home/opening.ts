import type { Config } from '@/common/config'
import { platform } from '@/platform'

/** A build that isn't meant for anchors says so, and lets them go on. */
export function remindOfAnchorApp({ isCanLive }: Config) {
  if (!isCanLive) platform.feedback.toast('请在Dorvik云播上开播')
}

export const canOpenLives = ({ platform: kind, isDvBo, isShangZhiBo }: Config) =>
  kind === 'app' || (kind === 'wx' && (isDvBo || isShangZhiBo))
