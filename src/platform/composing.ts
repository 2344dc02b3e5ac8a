const INPUT_METHOD_KEY = 229

/**
 * Whether the key belongs to the input method, as the Enter that picks a word. The code alone tells: Safari has ended
 * the composing by then, and Android composes Latin words up to the next blank, where Enter is meant.
 */
export const isComposingKey = ({ keyCode }: KeyboardEvent) => keyCode === INPUT_METHOD_KEY

/**
 * A form doesn't hear of a word while it is being composed. A tap ends no composing where it takes no focus: on
 * iPhones, and beside a live's keyboard. Nor does an Enter that is meant. So either finds the text as the user sees it.
 */
export function handOverComposed() {
  let composing: EventTarget | null = null
  function handOver() {
    if (composing === document.activeElement) composing?.dispatchEvent(new Event('change'))
  }
  window.addEventListener('compositionstart', ({ target }) => {
    composing = target
  })
  window.addEventListener('compositionend', () => {
    composing = null
  })
  window.addEventListener(
    'click',
    ({ target }) => {
      if (composing !== target) handOver()
    },
    true,
  )
  window.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'Enter' && !isComposingKey(event)) handOver()
    },
    true,
  )
}
