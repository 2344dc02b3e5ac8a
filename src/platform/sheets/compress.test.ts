/*
 * Checks which photos are converted before sending, and to what size pictures are drawn.
 */
import { expect, test, vi } from 'vitest'
import * as surface from '../surface'
import { compress, drawnSize } from './compress'

// The HEIC is converted although the result is larger. The PNG, a single byte, is small enough to
// be kept.
test('a photo that few browsers show always becomes a JPEG', async () => {
  vi.spyOn(surface, 'readPicture').mockResolvedValue(new Image(8, 8))
  const larger = new Blob(['larger'], { type: 'image/jpeg' })
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((give) => give(larger))
  const sent = await Promise.all(['a.HEIC', 'a.png'].map((name) => compress(new File(['a'], name))))
  expect(sent.map(({ name }) => name)).toEqual(['a.jpg', 'a.png'])
})

// For 1440 × 6400 the shorter side decides: 1080 / 1440 = 0.75. 1080 × 40000 is scaled by about
// 0.61 to stay within 16 million pixels.
test.each([
  ['a photo', [4000, 3000], [1920, 1440]],
  ['a small picture', [800, 600], [800, 600]],
  ['a long screenshot', [1080, 9600], [1080, 9600]],
  ['one of a finer screen', [1440, 6400], [1080, 4800]],
  ['one that no canvas holds', [1080, 40000], [657, 24343]],
])('%s keeps what can be read', (_, [width = 0, height = 0], [drawnWidth, drawnHeight]) => {
  expect(drawnSize({ width, height })).toEqual({ width: drawnWidth, height: drawnHeight })
  expect(drawnSize({ width: height, height: width })).toEqual({ width: drawnHeight, height: drawnWidth })
})
