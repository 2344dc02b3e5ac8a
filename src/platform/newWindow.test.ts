/*
 * Checks what happens when the browser blocks a new window, and that a quick second tap doesn't
 * count. Each row gives the button pressed in the dialog, the expected tries to open a window,
 * what the browser does, and how often the app's own window goes to the address instead.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import '.'
import { openWindow } from './newWindow'

const url = 'https://pay.test/'

test.each([
  ['打开', 2, 'allows it then', 0],
  ['打开', 2, 'has no windows', 1],
  ['取消', 1, 'is not asked', 0],
])(
  'a window that is blocked is offered once more: %s, %i; the browser %s',
  async (answer, tries, how, left) => {
    // Only the first try is blocked for certain; the next line decides about the second.
    const open = vi.spyOn(window, 'open').mockReturnValueOnce(null)
    open.mockReturnValue(how === 'has no windows' ? null : window)
    const leave = vi.spyOn(window.location, 'assign').mockReturnValue()
    onTestFinished(() => {
      open.mockRestore()
      leave.mockRestore()
    })
    const opening = openWindow(url)
    // Searched afresh at each try, since the dialog is loaded only after the block.
    const findButton = () =>
      [...document.querySelectorAll<HTMLElement>('[role="alertdialog"] button')].find(
        ({ textContent }) => textContent === answer,
      )
    await vi.waitFor(() => expect(findButton()).toBeDefined())
    findButton()?.click()
    await opening
    expect(open.mock.calls.map(([address]) => address)).toEqual(Array(tries).fill(url))
    expect(leave.mock.calls).toEqual(Array(left).fill([url]))
    document.querySelector('.phone-layer')?.remove()
  },
)

test('two quick taps open one window', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(window)
  onTestFinished(() => open.mockRestore())
  const touchEnd = () => {
    const event = new Event('touchend', { cancelable: true })
    return window.dispatchEvent(Object.assign(event, { changedTouches: [{ clientX: 9, clientY: 9 }] }))
  }
  touchEnd()
  await openWindow(url)
  // `dispatchEvent` returns false when a listener has cancelled the event, so the second tap was
  // swallowed.
  expect(touchEnd()).toBe(false)
})
