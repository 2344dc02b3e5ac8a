/*
 * Checks which files are requested for deletion once a record is saved. Each case mounts the
 * composable, notes removed files, hands over a saved record and compares the requests sent with
 * the expected ones.
 */
import { expect, it } from 'vitest'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { useRemovedFiles } from './removedFiles'

// In the third case `papers` is a value and not a key, so the field counts as not sent.
it.each([
  ['without them', { papers: [] }, ['a', 'b']],
  ['with one that is there again', { papers: [{ metaSign: 'a' }] }, ['b']],
  ['without the field', { note: 'papers' }, undefined],
  ['with the rows of a table', { trips: [{ papers: [{ metaSign: 'c' }] }] }, ['a', 'b']],
])('once a record is saved %s, deletes what it lost', async (_, saved, metadataSignList) => {
  const { services, sentTo } = freshServices({ token: 'test', answers: { '/api/object/delete': {} } })
  const { made } = mountSetup(services, useRemovedFiles)
  made.note({ fieldKey: 'papers', sign: 'field', metaSigns: ['a', 'b'] })
  // The first call empties the stored list, so the second must add no request.
  for (const _time of [1, 2]) made.deleteMissingFrom(saved)
  // The deletion isn't awaited by its caller, so pending work gets a turn before requests are
  // counted.
  await new Promise((resolve) => setTimeout(resolve))
  const body = { limitSign: 'field', metadataSignList, app: 'form' }
  expect(sentTo('/api/object/delete')).toEqual(metadataSignList ? [body] : [])
})

it('keeps what was taken out of a form that was given up, whatever record is saved next', async () => {
  const { services, sentTo } = freshServices({ token: 'test', answers: { '/api/object/delete': {} } })
  const { made } = mountSetup(services, useRemovedFiles)
  made.note({ fieldKey: 'papers', sign: 'field', metaSigns: ['a'] })
  made.forget()
  made.deleteMissingFrom({ papers: [] })
  await new Promise((resolve) => setTimeout(resolve))
  expect(sentTo('/api/object/delete')).toEqual([])
})
