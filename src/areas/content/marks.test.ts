/*
 * A like has to show in separate copies of one record, and to vanish from them again when the
 * server refuses it. The note action and the article action are mounted side by side with two
 * records each. One of the two is tapped and the other just listens, so they can agree through the
 * app's events alone.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import type { Failure } from '@/common/api'
import type { Likes } from '@/common/api/content/shared'
import { Deferred } from '@/common/deferred'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useLike } from './likes'
import { useMark } from './marks'

type Note = Likes & { id: number }

const loggedIn = () => ({ getLogin: () => new Deferred<void, Failure | undefined>().resolve() })
const note = () => reactive<Note>({ id: 1, liked: false, likedCount: 3 })

test.each([
  [{}, { liked: true, likedCount: 4 }],
  [
    { code: 1, msg: '繁忙' },
    { liked: false, likedCount: 3 },
  ],
])('a like that is answered with %j shows wherever the record is held', async (answer, shown) => {
  const { services } = freshServices({
    token: 'token',
    answers: { '/api/moment/liked': answer, '/api/moment2/content/interaction/create': answer },
  })
  const [feed, detail, articles, article] = [note(), note(), note(), note()]
  const { made } = mountSetup(services, () => {
    useLike(loggedIn, () => [feed])
    const articleLike = (held: Note) =>
      useMark<Note>(loggedIn, {
        type: 'like',
        idOf: ({ id }) => id,
        flag: 'liked',
        count: 'likedCount',
        // The tapped article has to be held as well, because the action changes no item itself and
        // just emits the event.
        held: () => [held],
      })
    // The returned action is dropped: mounting is enough to make `articles` follow.
    articleLike(articles)
    return { likeNote: useLike(loggedIn), likeArticle: articleLike(article) }
  })
  await Promise.all([made.likeNote(detail, 'moment'), made.likeArticle(article)])
  for (const record of [feed, detail, articles, article]) expect(record).toMatchObject(shown)
})
