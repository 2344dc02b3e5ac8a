/*
 * Checks the wording of the time left: exactly 86400 seconds still read as 24 hours, while 90000
 * become a day and an hour.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import CountdownText from './countdownText.vue'

it.each([
  [90000, {}, '01天01:00:00'],
  [86400, {}, '24:00:00'],
  [90000, { noDays: true }, '25:00:00'],
  [61, { look: 'words' }, '01分01秒'],
  [172861, { look: 'words' }, '02天00时01分01秒'],
  [0, { tip: '距结束' }, ''],
])('words %i seconds with %j', (seconds, props, text) => {
  const { services } = freshServices()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Taken from the stopped clock, so no time is lost before the text is read.
  const until = Date.now() + seconds * 1000
  expect(mountComponent(CountdownText, services, { props: { until, ...props } }).element.textContent).toBe(
    text,
  )
})
