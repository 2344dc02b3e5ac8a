import { expect, onTestFinished, test, vi } from 'vitest'
import '.'
import { openWindow } from './newWindow'

const url = 'https://pay.test/'

test.each([
  ['打开', 2],
  ['取消', 1],
])('a window that the browser blocks is offered once more: %s', async (answer, tries) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  const opening = openWindow(url)
  const buttons = [...document.querySelectorAll<HTMLElement>('[role="alertdialog"] button')]
  buttons.find(({ textContent }) => textContent === answer)?.click()
  await opening
  expect(open.mock.calls.map(([address]) => address)).toEqual(Array(tries).fill(url))
  document.querySelector('.phone-layer')?.remove()
})
