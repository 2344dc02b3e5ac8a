import { expect } from 'vitest'
import type { App } from './phone'

/** Waits for a toast, and finds it even if it has gone already. Each is found once. */
export async function toasted({ page }: App, text: string) {
  const take = `(() => {
    const at = toasts.findIndex((one) => one.includes(${JSON.stringify(text)}))
    return at >= 0 && toasts.splice(0, at + 1).length > 0
  })()`
  await expect.poll(() => page.evaluate(take), { message: `the toast "${text}"` }).toBe(true)
}
