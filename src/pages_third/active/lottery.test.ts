import { expect, it } from 'vitest'
import { launchCode } from './lottery/links'
import { nextAngle } from './lottery/wheel'

const awards = [10, 11, 12, 13, 14, 15].map((id) => ({ id, name: '' }))

it.each([
  [0, 12, 1560],
  [1560, 10, 2880],
  [0, 99, 1380],
])('turns from %i to the prize %i', (from, id, to) => {
  expect(nextAngle(from, awards, { id, name: '' })).toBe(to)
})

it.each([
  [{ sn: 'A1' }, 'A1'],
  [{ sn: 'A1', q: encodeURIComponent('https://a.cn/?sn=no#/draw?x=1&sn=B2') }, 'B2'],
  [{ q: encodeURIComponent('https://a.cn/?sn=C3') }, 'C3'],
  [{ sn: 'A1', q: '%E0%A4%A' }, ''],
])('finds the code in %o', (query, code) => {
  expect(launchCode(query)).toBe(code)
})
