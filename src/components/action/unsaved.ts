import { watch, watchEffect } from 'vue'
import { platform } from '@/platform'
import { isAtDesk } from '@/platform/focus'
import { useHostPage } from '@/platform/pages'
import { useAction } from './action'

const QUESTION = {
  title: '确定离开吗？',
  content: '本页内容尚未提交，离开后将会丢失',
  confirmText: '离开',
  cancelText: '取消',
}

/**
 * Asks before the phone's back action, or the title bar's, closes a page with work that took long and that nothing
 * keeps. `stepBack` tells what they do instead, such as turn to the previous step.
 */
export function useUnsaved(hasWork: () => boolean, stepBack?: () => (() => void) | undefined) {
  const page = useHostPage()
  const close = useAction(async ({ ask, leave }) => {
    if (await ask(platform.feedback.modal(QUESTION))) leave()
  })
  // Once the page has done its work it is busy, and closes unasked.
  const standIn = () => (close.busy ? undefined : (stepBack?.() ?? (hasWork() ? close : undefined)))
  watch(standIn, (handler, _, onOff) => handler && onOff(platform.pages.hold(page, () => void handler())), {
    immediate: true,
  })
}

/** The same for scanned codes, which no reload brings back: at a desk, F5 and a closed window ask, too. */
export function useUnsavedCodes(hasCodes: () => boolean) {
  useUnsaved(hasCodes)
  function ask(event: BeforeUnloadEvent) {
    // Hidden, it shows what was its last user's, and has to go.
    if (!document.body.hidden) event.returnValue = true
  }
  watchEffect((onCleanup) => {
    if (!hasCodes() || !isAtDesk()) return
    window.addEventListener('beforeunload', ask)
    onCleanup(() => window.removeEventListener('beforeunload', ask))
  })
}
