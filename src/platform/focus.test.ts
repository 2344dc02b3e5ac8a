/*
 * Opens and closes dialogs through `holdFocus` on bare markup, to see where the focus ends up and
 * what a screen reader can still reach. Each test replaces the whole body first. The list of open
 * dialogs outlives it, though, so every opened dialog must also be released.
 */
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

test('what lies behind a dialog is hidden from a screen reader until it closes, and a dialog behind another one', () => {
  document.body.innerHTML = `<div id="app">
    <main class="page-frame"><p></p><div><section id="sheet"></section><section id="keypad"></section></div></main>
    <div><section id="question"></section></div>
  </div>`
  const open = (id: string) => holdFocus(document.querySelector<HTMLElement>(`#${id}`) as HTMLElement)
  const heard = () =>
    [...document.querySelectorAll('p, section')]
      .filter((one) => !one.closest('[aria-hidden]'))
      .map(({ id }) => id || 'page')

  // The sheet hides only what shares its page, the text and the keypad; the question lies outside
  // that page.
  const closeSheet = open('sheet')
  expect(heard()).toEqual(['sheet', 'question'])
  const closeKeypad = open('keypad')
  expect(heard()).toEqual(['keypad', 'question'])
  const closeQuestion = open('question')
  expect(heard()).toEqual(['question'])
  // The sheet is not the newest, so closing it uncovers nothing; once the question goes, the
  // keypad is the newest again.
  closeSheet()
  closeQuestion()
  expect(heard()).toEqual(['keypad', 'question'])
  closeKeypad()
  expect(heard()).toEqual(['page', 'sheet', 'keypad', 'question'])
})
