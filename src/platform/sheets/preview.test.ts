import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { freshServices } from '../../../tests/support/services'
import { platform } from '../current'
import { showPictures } from './preview'

test('two taps that have waited for the pictures open them once, and one step back closes them', async () => {
  freshServices()
  const held = new Set<() => void>()
  vi.spyOn(platform.pages, 'onBackPress').mockImplementation((handler) => {
    held.add(handler)
    return () => held.delete(handler)
  })
  for (let taps = 0; taps < 2; taps++) showPictures(['apple.png'], 0)
  expect(held.size).toBe(1)
  await nextTick()
  for (const close of held) close()
  await vi.waitFor(() => expect(held.size).toBe(0))
  showPictures(['apple.png'], 0)
  expect(held.size).toBe(1)
})
