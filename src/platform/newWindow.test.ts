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
  const findButton = () =>
    [...document.querySelectorAll<HTMLElement>('[role="alertdialog"] button')].find(
      ({ textContent }) => textContent === answer,
    )
  await vi.waitFor(() => expect(findButton()).toBeDefined())
  findButton()?.click()
  await opening
  expect(open.mock.calls.map(([address]) => address)).toEqual(Array(tries).fill(url))
  document.querySelector('.phone-layer')?.remove()
})

test('two quick taps open one window', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(window)
  onTestFinished(() => open.mockRestore())
  const touchEnd = () => {
    const event = new Event('touchend', { cancelable: true })
    return window.dispatchEvent(Object.assign(event, { changedTouches: [{ clientX: 9, clientY: 9 }] }))
  }
  touchEnd()
  await openWindow(url)
  expect(touchEnd()).toBe(false)
})
