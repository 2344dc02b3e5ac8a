/*
 * Shows a success toast for one second, with a default text.
 */
import { platform } from '@/platform'

export const tellDone = (text = '操作成功') =>
  platform.feedback.toast(text, { icon: 'success', duration: 1000 })
