/*
 * Checks where a screen reader finds the words of a toast or of say: in the newest dialog that
 * holds the focus, else in an element outside the dialogs. Holding the focus adds a listener to
 * the dialog, and releasing it takes the listener away.
 */
import { expect, test } from 'vitest'
import { holdFocus } from './focus'
import { say, toast } from './toast'

test('the newest dialog tells what a toast says', () => {
  const [page, sheet] = [document.createElement('section'), document.createElement('section')]
  document.body.append(page, sheet)
  const said = () => [page, sheet].map(({ textContent }) => textContent)

  const release = [page, sheet].map((dialog) => holdFocus(dialog))
  toast('密码错误')
  expect(said()).toEqual(['', '密码错误'])
  // Takes the sheet's release, the last in the list, so that the page is the newest dialog again.
  release.pop()?.()
  toast('网络异常')
  expect(said()).toEqual(['网络异常', ''])
  release.pop()?.()
  toast('提交成功')
  expect(said()).toEqual(['', ''])
  expect(document.querySelector('.phone-toast')?.ariaHidden).toBeFalsy()
})

test('a dialog that ends with a toast leaves the words to it', () => {
  const dialog = document.body.appendChild(document.createElement('section'))
  const release = holdFocus(dialog)
  toast('支付成功')
  // The toast is still on the screen, so the words move from the dialog's listener into it, and
  // its ariaHidden goes from "true" back to null.
  release()
  const shown = document.querySelector('.phone-toast')
  expect([shown?.ariaHidden, shown?.textContent, dialog.textContent]).toEqual([null, '支付成功', ''])
})

test('what is only said is heard in the newest dialog, and no more once that has closed', () => {
  const page = document.body.appendChild(document.createElement('main'))
  const dialog = page.appendChild(document.createElement('section'))
  say('第2件')
  expect(document.body.textContent).toContain('第2件')
  const release = holdFocus(dialog)
  say('第3件')
  expect(dialog.textContent).toBe('第3件')
  // Comes well before the 2000 ms after which say removes its words: they go along with the
  // listener.
  release()
  expect(document.body.textContent).not.toContain('第3件')
})
