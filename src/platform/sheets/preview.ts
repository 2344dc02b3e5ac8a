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

/** Vant hears touches alone, so it is told of what a mouse does as if a finger did. It keeps the dialog. */
function touchByMouse(dialog: HTMLElement) {
  let pressed: Element | undefined
  function tell(type: string, { clientX, clientY }: PointerEvent) {
    const at = [{ clientX, clientY }]
    // Firefox knows no `TouchEvent` at a desk.
    const touch = new Event(type, { bubbles: true, cancelable: true })
    pressed?.dispatchEvent(
      Object.assign(touch, { touches: type === 'touchend' ? [] : at, changedTouches: at }),
    )
  }
  function end(event: PointerEvent) {
    tell('touchend', event)
    pressed = undefined
  }
  Object.assign(dialog, {
    onpointerdown(event: PointerEvent) {
      if (event.pointerType !== 'mouse' || event.button || !(event.target instanceof Element)) return
      pressed = event.target
      // A drag may end beside the app.
      pressed.setPointerCapture(event.pointerId)
      tell('touchstart', event)
    },
    onpointermove: (event: PointerEvent) => tell('touchmove', event),
    onpointerup: end,
    onpointercancel: end,
    ondragstart: () => false,
  } satisfies Partial<GlobalEventHandlers>)
}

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
    touchByMouse(dialog)
    releaseFocus = holdFocus(dialog)
    if (hint) toast(hint)
  })
  const stopBack = platform.pages.onBackPress(() => preview?.close())
}
