import { passOverSecondTap } from './secondTap'

/**
 * Shows an address in a window of its own. A browser allows that at a tap, and no longer once the tap had to
 * wait for an answer: then the user is asked for another.
 */
export async function openWindow(url: string) {
  if (hasOpened(url)) return passOverSecondTap()
  // The first request waits for this file, and for none of what draws a dialog.
  const { showModal } = await import('./sheets/dialogs')
  const isAgreed = await showModal({ content: '即将在浏览器中打开新页面', confirmText: '打开' })
  // The browsers inside other apps may have no windows at all.
  if (isAgreed && !hasOpened(url)) window.location.assign(url)
}

/** With "noopener" a browser would never tell whether the window has opened. */
function hasOpened(url: string): boolean {
  const opened = window.open(url, '_blank')
  if (opened) opened.opener = null
  return !!opened
}
