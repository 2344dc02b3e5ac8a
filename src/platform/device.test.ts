/*
 * Counts how often `openUrl` leaves the app, by a new window or by a change of the page's own
 * address, and compares that with the answer it gives.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { device } from './device'

test.each([
  ['https://a.cn/app.apk', true],
  ['itms-apps://itunes.apple.com/app/id1', true],
  ['javascript:alert(1)', false],
  [' Java\tScript:alert(1)', false],
  ['data:text/html,<script>alert(1)</script>', false],
  ['', false],
])('opening %j outside the app', (address, opens) => {
  // Both ways out share it, so taking both would count as two.
  const leave = vi.fn(() => window)
  const spies = [
    vi.spyOn(window, 'open').mockImplementation(leave),
    vi.spyOn(window.location, 'href', 'set').mockImplementation(leave),
  ]
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore()
  })
  expect(device.openUrl(address)).toBe(opens)
  expect(leave).toHaveBeenCalledTimes(opens ? 1 : 0)
})
