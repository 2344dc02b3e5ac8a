import { vi } from 'vitest'
import { handBack } from '@/components/page/handBack'
import { platform } from '@/platform'
import type { AppEvents } from '@/platform/events'

// A user's hands, for tests on a fake clock.

export const pass = (ms = 20) => vi.advanceTimersByTimeAsync(ms)

const isShown = (element: Element) => !element.closest('[style*="display: none"], [class*="leave-active"]')

export async function tapText(text: string) {
  const button = [...document.querySelectorAll('button')].findLast(
    (one) => isShown(one) && (one.getAttribute('aria-label') === text || one.textContent?.includes(text)),
  )
  if (!button) throw new Error(`No button ${text}`)
  button.click()
  await pass()
}

export async function typePassword(text = '123456') {
  const input = document.querySelector<HTMLInputElement>('input[type=password]')
  if (!input) throw new Error('No keypad')
  input.value = text
  input.dispatchEvent(new InputEvent('input', { inputType: 'insertText' }))
  await pass()
}

/** What is chosen on a page that lies above the mounted one. */
export function chooseAbove<Name extends keyof AppEvents>(name: Name, ...values: AppEvents[Name]) {
  const { entries } = platform.pages
  const [page] = entries.slice(-1)
  if (!page) throw new Error('No page')
  Object.assign(platform.pages, { entries: [...entries, { ...page, id: page.id + 1 }] })
  handBack(name, ...values)
  Object.assign(platform.pages, { entries })
}

/** Taps the first button within an element that holds a text, on any clock. */
export const tapIn = (element: Element, text: string) =>
  [...element.querySelectorAll('button')].find(({ textContent }) => textContent?.includes(text))?.click()
