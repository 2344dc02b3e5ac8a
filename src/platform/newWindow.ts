import { passOverSecondTap } from './secondTap'

/**
 * Shows an address in a window of its own. A browser allows that at a tap, and no longer once the tap had to
 * wait for an answer: then the user is asked for another.
 */
export async function openWindow(url: string) {
  // With "noopener" it would never tell whether the window has opened.
  const opened = window.open(url, '_blank')
  if (opened) {
    opened.opener = null
    passOverSecondTap()
    return
  }
  // The first request waits for this file, and for none of what draws a dialog.
  const { showModal } = await import('./sheets/dialogs')
  if (await showModal({ content: '即将在浏览器中打开新页面', confirmText: '打开' }))
    window.open(url, '_blank', 'noopener')
}
