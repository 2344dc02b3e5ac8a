/** No press of a mouse lasts longer. A finger's clicks at once. */
const TAP_MS = 500

/**
 * On an iPhone a button takes the focus from no field. For a field that has something to do when it is left: a tap
 * elsewhere ends its focus before whatever was tapped hears of it. Buttons beside the field belong to it.
 */
export function leaveOnTap({ target: field }: FocusEvent) {
  if (!(field instanceof HTMLElement)) return
  const stop = () => document.removeEventListener('click', leave, true)
  const leave = ({ target }: MouseEvent) => {
    if (field.parentElement?.contains(target as Node)) return
    stop()
    field.blur()
  }
  document.addEventListener('click', leave, true)
  field.addEventListener('blur', stop, { once: true })
}

/** The tap that has just taken the focus from a field does nothing else: for one whose entry can't be read. */
export function endTap() {
  const { body } = document
  const stop = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  body.addEventListener('click', stop, true)
  setTimeout(() => body.removeEventListener('click', stop, true), TAP_MS)
}
