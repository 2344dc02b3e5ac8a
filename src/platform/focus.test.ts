import { expect, test } from 'vitest'
import { holdFocus } from './focus'

test.each([
  ['<button>', 'gets the focus back', true],
  ['<input>', 'is left, or its keyboard would come up again', false],
  ['<div aria-modal="true"><textarea>', 'gets it back, as that dialog keeps the focus', true],
])('after a dialog, %s %s', (markup, _, isBack) => {
  document.body.innerHTML = markup
  const dialog = document.body.appendChild(document.createElement('section'))
  const opener = document.querySelector<HTMLElement>('button, input, textarea')
  opener?.focus()
  const release = holdFocus(dialog)
  expect(document.activeElement).toBe(dialog)
  release()
  expect(document.activeElement).toBe(isBack ? opener : document.body)
})
