import { showImagePreview } from 'vant/es/image-preview'
import 'vant/es/image/index.css'
import 'vant/es/image-preview/index.css'
import 'vant/es/loading/index.css'
import 'vant/es/overlay/index.css'
import 'vant/es/popup/index.css'
import 'vant/es/swipe/index.css'
import 'vant/es/swipe-item/index.css'
import { nextTick } from 'vue'
import { platform } from '../current'
import { holdFocus } from '../focus'
import { screen } from '../screen'
import { toast } from '../toast'

/** Vant waits for a second tap on a picture before the first one closes it. */
const SECOND_TAP_MS = 700

let isOpen = false

export function showPictures(urls: string[], current: number, hint?: string) {
  // On a slow network, both of two quick taps have waited for this file.
  if (isOpen) return
  isOpen = true
  const openedAt = performance.now()
  const preview = showImagePreview({
    images: urls,
    startPosition: current,
    showIndex: urls.length > 1,
    teleport: screen(),
    closeOnPopstate: false,
    beforeClose: () => performance.now() - openedAt > SECOND_TAP_MS,
    onClose() {
      isOpen = false
      stopBack()
      releaseFocus?.()
    },
  })
  let releaseFocus: (() => void) | undefined
  nextTick().then(() => {
    const dialog = screen().querySelector<HTMLElement>('.van-image-preview')
    if (!dialog) return
    dialog.ariaLabel = '查看图片'
    releaseFocus = holdFocus(dialog)
    if (hint) toast(hint)
  })
  const stopBack = platform.pages.onBackPress(() => preview?.close())
}
