/*
 * Starts the chat twice over the same window storage and draws the page only from the second
 * start, so the phone can't come from memory.
 */
import { expect, test, vi } from 'vitest'
import type { VNode } from 'vue'
import { createChat } from './chat'
import { createPages } from './pages'

/** The app as it starts in a document of its own. */
function start() {
  const pages = createPages()
  // Must watch before createChat, which registers its page at once.
  const register = vi.spyOn(pages, 'register')
  const chat = createChat(pages)
  const load = register.mock.calls[0]?.[0].load
  return { chat, draw: async () => ((await load?.())?.default as (() => VNode) | undefined)?.() }
}

test("the seller's phone still stands there after a reload", async () => {
  start().chat.setup({ appId: '', appKey: '', title: '客服', phone: '4008001234' })
  expect((await start().draw())?.props).toEqual({ phone: '4008001234' })
})
