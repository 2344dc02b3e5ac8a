import { platform } from '@/platform'

/** Puts a text on the clipboard and tells the user how that went. */
export async function copyText(text: string, success = '已复制') {
  const outcome = await platform.device.copy(text).then(
    () => success,
    () => '复制失败',
  )
  platform.feedback.toast(outcome)
}
