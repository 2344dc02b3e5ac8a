// @vitest-environment node
import { expect, test } from 'vitest'
import { readMedia } from '../../media'
import { openPlace, refusalOf } from '../../model/testing'
import { callAs } from '../../testing'
import { EXPENSES } from './forms/parts'

test('a file is deleted only with a signature of its own field, by the one who got it', () => {
  // The second user below is a shallow copy of this one with another userId, so both work in the
  // same world.
  const user = {
    ...openPlace('admin'),
    userId: 5001,
    file: { name: 'a.png', type: 'image/png', content: Buffer.from('a') },
  }
  // Two fields are asked for, so that there is a valid signature of the wrong field to try.
  const { invoices = '', papers = '' } = callAs(user, 'GET /api/form/upload/secretkey', {
    formId: EXPENSES,
    fieldKeys: 'invoices,papers',
  })
  const { sign = '', object_metadata } = callAs(user, 'POST /api/object/upload', {
    sign: invoices,
    app: 'form',
  })
  const remove = (limitSign: string, userId = user.userId) =>
    callAs({ ...user, userId }, 'POST /api/object/delete', {
      limitSign,
      metadataSignList: [sign],
      app: 'form',
    })
  const kept = () => readMedia(user.world, object_metadata?.url ?? '')

  // This signature belongs to the right user, but to papers, while the file was uploaded to
  // invoices.
  expect(refusalOf(() => remove(papers))).toBe('无权删除该文件')
  expect(refusalOf(() => remove(invoices, 5002))).toBe('签名已失效，请下拉刷新')
  // Both refusals must have left the file in place; otherwise the last check would prove nothing.
  expect(kept()).toBeDefined()
  remove(invoices)
  expect(kept()).toBeUndefined()
})
