const INPUT_METHOD_KEY = 229

/** Whether the key belongs to the input method, as the Enter that picks a word. Safari tells it by the code alone. */
export const isComposingKey = ({ isComposing, keyCode }: KeyboardEvent) =>
  isComposing || keyCode === INPUT_METHOD_KEY

/**
 * A form doesn't hear of a word while it is being composed, and a tap ends no composing where it takes no focus:
 * on iPhones, and beside a live's keyboard. So whatever is tapped finds the text as the user sees it.
 */
export function handOverOnTap() {
  let composing: EventTarget | null = null
  window.addEventListener('compositionstart', ({ target }) => {
    composing = target
  })
  window.addEventListener('compositionend', () => {
    composing = null
  })
  window.addEventListener(
    'click',
    ({ target }) => {
      if (!composing || composing === target || composing !== document.activeElement) return
      composing.dispatchEvent(new Event('change'))
    },
    true,
  )
}
