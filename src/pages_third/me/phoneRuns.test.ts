/*
 * Joining the runs must give the text back unchanged, and six digits stay plain text, as a number
 * needs seven characters.
 */
import { expect, test } from 'vitest'
import { toRuns } from './phoneRuns'

test.each([
  ['取件码123456，电话13757100088。', ['13757100088']],
  ['+86-571-8888或0571-88886666', ['+86-571-8888', '0571-88886666']],
  ['已签收', []],
])('%s holds the numbers %j', (text, numbers) => {
  const runs = toRuns(text)
  expect(runs.flatMap((run) => (run.isNumber ? run.text : []))).toEqual(numbers)
  expect(runs.map((run) => run.text).join('')).toBe(text)
})
