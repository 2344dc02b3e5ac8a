import { expect, test } from 'vitest'
import { drawnSize } from './compress'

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
