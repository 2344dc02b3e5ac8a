import { screen } from './screen'
import { passOverSecondTap } from './secondTap'
import { endToast, listenIn } from './toast'

const STOPS = 'a[href], :is(button, input, textarea, select):not(:disabled), [tabindex="0"]'

/** A mouse and keys, and no keyboard on the screen. Some phones claim to have a mouse. */
export const isAtDesk = () =>
  matchMedia('(hover: hover) and (pointer: fine)').matches && !/Android|Mobile/.test(navigator.userAgent)

/** What had the focus at the last click. By now, a mask or another page may have taken it. */
let pressed: HTMLElement | null = null
window.addEventListener(
  'click',
  () => {
    pressed = document.activeElement as HTMLElement | null
  },
  true,
)
export const lastPressed = () => pressed

/** The open dialogs, the newest last. */
const dialogs = new Set<HTMLElement>()
/** What lies behind the newest. */
const hidden: Element[] = []

/** Android's screen reader would go on behind a dialog, as it passes over `aria-modal`. */
function hideBehind() {
  for (const element of hidden.splice(0))
    if (!element.matches('.page-frame.covered')) element.removeAttribute('aria-hidden')
  const dialog = [...dialogs].at(-1)
  if (!dialog || dialog.matches('[aria-modal="false"]')) return
  const room = dialog.closest('.page-frame') ?? screen()
  for (let at: Element = dialog; at !== room && at.parentElement; at = at.parentElement)
    for (const beside of at.parentElement.children)
      if (beside !== at && !beside.matches('[aria-hidden="true"]')) {
        beside.setAttribute('aria-hidden', 'true')
        hidden.push(beside)
      }
}

/**
 * Brings the focus into a dialog and keeps the Tab key there. Returns the function that hands the focus back
 * to where it came from. What a toast has said is over by then, and would lie on the question.
 */
export function holdFocus(dialog: HTMLElement, opener = document.activeElement): () => void {
  function wrapAround(event: KeyboardEvent) {
    if (event.key !== 'Tab') return
    const stops = [...dialog.querySelectorAll<HTMLElement>(STOPS)].filter((stop) => stop.offsetParent)
    if (event.shiftKey) stops.reverse()
    const isAtEnd = event.target === stops.at(-1) || (event.target === dialog && event.shiftKey)
    if (stops.length && !isAtEnd) return
    event.preventDefault()
    stops[0]?.focus()
  }

  // Its data came under a mask. At a desk, the Tab key would begin anew.
  if (isAtDesk() && (opener === document.body || dialog.contains(opener))) opener = pressed
  passOverSecondTap()
  endToast()
  const stopListening = listenIn(dialog)
  dialog.tabIndex = -1
  dialog.addEventListener('keydown', wrapAround)
  if (!dialog.contains(document.activeElement)) dialog.focus({ preventScroll: true })
  dialogs.add(dialog)
  hideBehind()

  return () => {
    passOverSecondTap()
    dialogs.delete(dialog)
    hideBehind()
    stopListening()
    dialog.removeEventListener('keydown', wrapAround)
    // What the answer has set going may have put the focus elsewhere already.
    const held = document.activeElement
    if ((held !== document.body && !dialog.contains(held)) || !(opener instanceof HTMLElement)) return
    // On an iPhone, a tap on a button leaves the focus in the page's field, whose keyboard would come up again.
    if (!opener.matches('input, textarea') || isAtDesk() || opener.closest('[aria-modal="true"]'))
      opener.focus({ preventScroll: true })
    else if (held instanceof HTMLElement) held.blur()
  }
}
