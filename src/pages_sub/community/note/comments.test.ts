/*
 * Follows what a user has typed through posting and through a reload. The save is answered by
 * hand, which leaves time to change the text while the request is under way.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { Deferred } from '@/common/deferred'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { useComments } from './comments'

it.each([
  ['沙发！', ''],
  ['沙发！再来一条', '再来一条'],
  ['换一条', '换一条'],
])('with "%s" in the line once "沙发！" is posted, "%s" stays', async (typed, left) => {
  const answer = new Deferred<object>()
  const { services, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/comment/list': { data: [] },
      '/api/comment/save': () => answer.promise(),
    },
  })
  const auth = ref({ getUserInfo: () => new Deferred().resolve() }) as never
  const { made: comments } = mountSetup(services, () =>
    useComments({ noteId: () => 1, auth, isInline: true }),
  )
  comments.text = '沙发！'
  const posted = comments.pubNote()
  // The text to be posted is captured before the request goes out, so changing the line after this
  // point imitates a user who writes on.
  await vi.waitFor(() => expect(sentTo('/api/comment/save')).toHaveLength(1))
  comments.text = typed
  answer.resolve({})
  // The posted words are cut from the front if they still stand there; a line that was rewritten
  // stays whole.
  expect([await posted, comments.text]).toEqual([true, left])
})

it('a reply that is half written is still one after a reload', async () => {
  const { services } = freshServices({ answers: { '/api/comment/list': { data: [] } } })
  // Both mounts use the same services, so the second one finds what the first has kept.
  const build = () =>
    mountSetup(services, () => useComments({ noteId: () => 1, auth: ref(null), isInline: true })).made
  const comments = build()
  comments.choose({ id: 5, nickName: '阿依' } as never)
  comments.text = '我也'
  // The change needs a tick to be kept before the second mount reads it.
  await nextTick()
  expect(build()).toMatchObject({ text: '我也', replyTitle: '回复评论给：阿依' })
})
