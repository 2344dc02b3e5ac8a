import { platform } from '@/platform'

/** Puts a text on the clipboard and tells the user how that went. */
export async function copyText(text: string) {
  const outcome = await platform.device.copy(text).then(
    () => '已复制',
    () => '复制失败',
  )
  platform.feedback.toast(outcome)
}
