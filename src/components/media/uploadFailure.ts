import type { Failure } from '@/common/api'
import { useLoginOffer } from '@/components/action/loginOffer'
import { platform } from '@/platform'

/** The server's own refusal has been shown with its reason; a bare HTTP status hasn't. */
const isTold = (failure?: Failure) => failure?.code !== undefined && failure.msg !== String(failure.code)

/** Says that a file hasn't been sent, where the user doesn't know it yet. */
export function useUploadFailure() {
  const offerLogin = useLoginOffer()
  return (failure?: Failure) => {
    if (!offerLogin(failure) && !isTold(failure))
      platform.feedback.toast('上传失败，请重试', { duration: 3000 })
  }
}
