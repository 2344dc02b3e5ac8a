/*
 * Checks through the endpoints that a question or an answer can be deleted only by its author, and
 * that an answer disappears together with its question. Two users share one place, so both see the
 * same stored lists.
 */
import { expect, test } from 'vitest'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'

test('only its author deletes a question or an answer, and a question takes its answers along', () => {
  const place = openPlace()
  const [asker, helper] = [
    { ...place, userId: 1001 },
    { ...place, userId: 1008 },
  ]
  const id = callAs(asker, 'POST /api/moment/pub/question', { title: '怎么选？' })?.id ?? 0
  const answerId = callAs(helper, 'POST /api/moment/pub/react', { id, content: '选大的' })?.id ?? 0
  const isListed = () =>
    callAs(helper, 'GET /api/moment/react/my/list', {})?.some((one) => one.id === answerId)

  // The refused calls come first, and isListed then shows that they left the answer alone. The
  // third call is refused because its picture has only a blob: address.
  expect(
    [
      () => callAs(helper, 'POST /api/moment/note/delete', { id, type: 'question' }),
      () => callAs(asker, 'POST /api/moment/react/delete', { id: answerId, type: 'question' }),
      () =>
        callAs(asker, 'POST /api/moment/pub/question', { title: '看图', image: [{ thumbUrl: 'blob:1' }] }),
    ].map(refusalOf),
  ).toEqual(['只能删除自己的提问', '只能删除自己的回答', '资源尚未上传'])
  expect(isListed()).toBe(true)
  callAs(asker, 'POST /api/moment/note/delete', { id, type: 'question' })
  expect(isListed()).toBe(false)
})
