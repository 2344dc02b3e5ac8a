import { useApp } from '@/common/services'
import { useAction } from '@/components/action/action'
import { platform } from '@/platform'

export const NO_CODE = '二维码错误'
export const NO_MATCH = '产品信息不匹配'

interface ScanStep {
  /** Checks a code value with the server and keeps it. The next scan waits until that is over. */
  take(codeValue: string): Promise<unknown>
  /** Whether the page holds it already. Without this, a code may be scanned again and again. */
  has?(codeValue: string): boolean
  /** White space around the value stays. */
  asItComes?: boolean
}

/** Opens the camera. Gives nothing when the user leaves or the scanner fails. */
export function useCamera() {
  const { wechat } = useApp()
  return (options?: { barCode: boolean }) =>
    new Promise<string | undefined>((success) =>
      wechat.scanQRCode({ ...options, success, fail: () => success(undefined) }),
    )
}

/** One scan at a time: of the text that is given, else with the camera. */
export function useScanStep({ take, has, asItComes }: ScanStep) {
  const { METHOD } = useApp()
  const { toast } = platform.feedback
  const camera = useCamera()

  return useAction(async ({ ask }, given?: string) => {
    const text = given ?? (await ask(camera(), { busy: true }))
    if (text === undefined) return
    const read = METHOD.getScanSn(text)
    const codeValue = asItComes ? read : read?.trim()
    if (!codeValue) toast(NO_CODE)
    else if (has?.(codeValue)) toast('二维码不能重复扫')
    else await take(codeValue)
  })
}
