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
    // What a toast said as the dialog ended would go with it.
    if (listener.textContent && shown?.isConnected) tell(shown.textContent ?? '')
  }
}

const newestListener = () => [...listeners].findLast((one) => !one.closest('[aria-hidden="true"]'))

/** A new element, so that the same words are told again. */
const wordsOf = (text: string) => Object.assign(document.createElement('span'), { textContent: text })

/** Has a screen reader tell it: in the newest dialog that is shown, else in the toast itself. */
function tell(text: string) {
  const listener = newestListener()
  if (shown) shown.ariaHidden = listener ? 'true' : null
  ;(listener ?? shown)?.replaceChildren(wordsOf(text))
}

let unseen: HTMLElement | undefined

/** Has a screen reader tell what everybody else sees on the page. */
export function say(text: string) {
  if (!unseen?.isConnected) unseen = put('phone-said', '')
  const words = wordsOf(text)
  ;(newestListener() ?? unseen).replaceChildren(words)
  setTimeout(() => words.remove(), TOAST_TIME)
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
