import { expect, it } from 'vitest'
import { serverPath } from '@/common/ajax'
import { useApp } from '@/common/services'
import { HttpFailure } from '@/platform/http'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { UNKNOWN, usePostOnce } from './postOnce'

const [LIST, SAVE] = ['/api/test/list', '/api/test/save'] as const

it.each([1, UNKNOWN])('takes nothing of a list of %d for what never reached the server', async (before) => {
  const rows = ['好的']
  let isOnline = false
  const { services, feedback, sentTo } = freshServices({
    token: 't',
    answers: {
      [LIST]: () => ({ data: [...rows], page: { total: rows.length } }),
      [SAVE]: () => (isOnline ? { data: rows.unshift('好的') } : new HttpFailure('network')),
    },
  })
  const { made: post } = mountSetup(services, () => {
    const { $ajax } = useApp()
    const postOnce = usePostOnce()
    const ask = () => $ajax(serverPath(LIST)).promise() as Promise<{ code: 0; msg: ''; data: string[] }>
    const place = { list: () => ({ promise: ask }), isIt: (row: string) => row === '好的' }
    return () => postOnce({ ...place, before }, () => $ajax(serverPath(SAVE), {}, { type: 'post' }))
  })
  await expect(post()).rejects.toEqual({ msg: '网络异常' })
  expect([rows.length, feedback.toast.mock.calls]).toEqual([1, [['网络异常']]])

  isOnline = true
  await post()
  expect([rows.length, sentTo(LIST).length]).toEqual([2, 2])
  // Said once more on purpose.
  await post()
  expect([rows.length, sentTo(LIST).length]).toEqual([3, 2])
})
