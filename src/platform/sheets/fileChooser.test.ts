/*
 * Checks whether the album or the camera is opened for a photo or a video, and what becomes of
 * photos that the browser can't read. The browser's chooser is replaced by a click that answers at
 * once, and the user's choice by a mocked action sheet.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ANDROID, browseWith, IPHONE, WECHAT } from '../../../tests/support/phone'
import { freshServices } from '../../../tests/support/services'
import { Cancelled } from '../cancelled'
import { feedback } from '../feedback'
import type { ImagePickerOptions } from '../pickers'
import * as surface from '../surface'
import { pickImages, pickVideo } from './fileChooser'

beforeEach(() => {
  vi.restoreAllMocks()
  freshServices()
})

const BOTH: ImagePickerOptions = { count: 3, sizeType: ['compressed'], sourceType: ['album', 'camera'] }

/** The user picks these each time. Gives what the browser was asked to open. */
function pick(...files: File[]) {
  const opened: string[] = []
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    opened.push(this.hasAttribute('capture') ? 'camera' : 'album')
    // A script can't fill `files` with a plain array, so the property is defined anew on this
    // input.
    Object.defineProperty(this, 'files', { value: files })
    this.dispatchEvent(new Event('change'))
  })
  return opened
}

// The number before the source is the row tapped, 0 for the camera. Two questions mean one for the
// photo and one for the video. Where none is asked, the answer has no effect.
test.each([
  ['taken on Android', ANDROID, BOTH, 0, 'camera', 2],
  ["from an Android phone's album", ANDROID, BOTH, 1, 'album', 2],
  ['where only the album will do', ANDROID, { ...BOTH, sourceType: ['album' as const] }, 0, 'album', 0],
  ['in WeChat, whose own chooser has a camera', WECHAT, BOTH, 0, 'album', 0],
  ['on an iPhone', IPHONE, BOTH, 0, 'album', 0],
])('a photo and a video %s', async (_, browser, options, answer, source, questions) => {
  browseWith(browser)
  const ask = vi.spyOn(feedback, 'actionSheet').mockResolvedValue(answer)
  const opened = pick(new File(['a'], 'a'))
  await pickImages(options)
  await pickVideo(options)
  expect(opened).toEqual([source, source])
  expect(ask).toHaveBeenCalledTimes(questions)
})

// The question comes before the input is made, so nothing is opened.
test('whoever leaves the question has picked nothing', async () => {
  browseWith(ANDROID)
  vi.spyOn(feedback, 'actionSheet').mockResolvedValue(-1)
  const opened = pick(new File(['a'], 'a'))
  await expect(pickImages(BOTH)).rejects.toBeInstanceOf(Cancelled)
  expect(opened).toEqual([])
})

// One failed reading stands for all HEIC photos: `named` is dropped too, though only `typed` was
// read, and the user is told once. With nothing left, the pick counts as cancelled.
test('a photo that the browser cannot read is left out, and the user told', async () => {
  const read = vi.spyOn(surface, 'readPicture').mockRejectedValue(new Error('unknown format'))
  const toast = vi.spyOn(feedback, 'toast')
  const [typed, named] = [new File(['a'], 'a', { type: 'image/heif' }), new File(['b'], 'b.HEIC')]
  pick(typed, new File(['c'], 'c.jpg'), named)
  expect((await pickImages(BOTH)).map(({ name }) => name)).toEqual(['c.jpg'])
  expect([read.mock.calls, toast.mock.calls.length]).toEqual([[[typed]], 1])
  pick(named)
  await expect(pickImages(BOTH)).rejects.toBeInstanceOf(Cancelled)
  read.mockResolvedValue(new Image())
  expect(await pickImages(BOTH)).toHaveLength(1)
})
