/*
 * Checks when the preview of pictures opens and closes. showPictures registers a handler for the
 * step back as it opens and ends it in onClose, so the mocked onBackPress shows from outside
 * whether a preview is open.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { freshServices } from '../../../tests/support/services'
import { platform } from '../current'
import { showPictures } from './preview'

test('a click of the mouse closes the picture, and a finger still taps once', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  freshServices()
  const close = vi.fn()
  vi.spyOn(platform.pages, 'onBackPress').mockReturnValue(close)
  showPictures(['apple.png'], 0)
  // Goes past the 700 ms in which beforeClose refuses to close.
  await vi.advanceTimersByTimeAsync(1000)
  const picture = document.querySelector('.van-image-preview .van-image') ?? expect.unreachable()
  const touched = vi.fn()
  picture.addEventListener('touchstart', touched)
  async function click(pointerType: string) {
    for (const type of ['pointerdown', 'pointerup'])
      picture.dispatchEvent(new PointerEvent(type, { pointerType, bubbles: true }))
    await vi.advanceTimersByTimeAsync(300)
    return [touched.mock.calls.length, close.mock.calls.length]
  }
  // The pointer handlers skip a "touch" pointer, so no touchstart is made up for it; a mouse gives
  // one, and the tap closes the preview. That close also resets the module's isOpen, without which
  // the next test could open nothing.
  expect(await click('touch')).toEqual([0, 0])
  expect(await click('mouse')).toEqual([1, 1])
})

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
  // Opens again only because onClose has set isOpen back to false.
  showPictures(['apple.png'], 0)
  expect(held.size).toBe(1)
})
