function press(event: KeyboardEvent) {
  if (event.key !== 'Enter' && event.key !== ' ') return
  // Or the key also presses what the click has given the focus to.
  event.preventDefault()
  if (!event.repeat) (event.currentTarget as HTMLElement).click()
}

/**
 * The attributes that make a box a button for a screen reader and for keys; its clicks are heard as before. For a box
 * that can't be a `button` itself. It must hold none.
 */
export const asButton = (label?: string) => ({
  role: 'button',
  tabindex: 0,
  'aria-label': label,
  onKeydown: press,
})
