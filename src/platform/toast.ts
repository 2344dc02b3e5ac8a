import { screen } from './screen'

const TOAST_TIME = 2000

/** Of the open dialogs, the newest last. A screen reader tells nothing that lies outside of one. */
const listeners = new Set<HTMLElement>()

let shown: HTMLElement | undefined
let timer: ReturnType<typeof setTimeout> | undefined

export function put(className: string, text: string): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  element.setAttribute('role', 'status')
  element.textContent = text
  screen().append(element)
  return element
}

/** Has a dialog tell what toasts say, until the returned function is called. */
export function listenIn(dialog: HTMLElement): () => void {
  const listener = document.createElement('div')
  listener.className = 'phone-said'
  listener.setAttribute('role', 'status')
  dialog.append(listener)
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    listener.remove()
    // What was said as the dialog ended would go with it.
    if (listener.textContent) tell(listener.textContent)
  }
}

/** Has a screen reader tell it: in the newest dialog that is shown, else in the toast itself. */
function tell(text: string) {
  const listener = [...listeners].findLast((one) => !one.closest('[aria-hidden="true"]'))
  if (shown) shown.ariaHidden = listener ? 'true' : null
  // A new element, so that the same words are told again.
  const words = Object.assign(document.createElement('span'), { textContent: text })
  ;(listener ?? shown)?.replaceChildren(words)
}

export function endToast() {
  shown?.remove()
  for (const listener of listeners) listener.replaceChildren()
  clearTimeout(timer)
}

export function toast(text: string, { icon = 'none', duration = TOAST_TIME } = {}) {
  endToast()
  shown = put(`phone-toast ${icon}`, text)
  tell(text)
  timer = setTimeout(endToast, duration)
}
