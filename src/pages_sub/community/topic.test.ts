/*
 * Holds back the answer to a title search to see what the topic page lists in the meantime.
 */
import { expect, it, vi } from 'vitest'
import { Deferred } from '@/common/deferred'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Topic from './topic.vue'

it('offers a new topic only once the search has found none of that title', async () => {
  const answered = new Deferred<void>()
  const { element } = openInShop(Topic, '/pages_sub/community/topic', {
    answers: {
      '/api/moment/topic/list': async ({ params }) => {
        // The opening list has no title and is answered at once; a search waits for the test.
        if (params.title) await answered.promise()
        return { data: [{ id: 1, title: String(params.title ?? '开箱') }] }
      },
    },
  })
  const rows = () => textsOf('.row .ellipsis, .create')
  await vi.waitFor(() => expect(rows()).toEqual(['# 开箱']))
  const input = element.querySelector('input') as HTMLInputElement
  input.value = '好物'
  input.dispatchEvent(new Event('input'))
  await new Promise((resolve) => setTimeout(resolve))
  // Neither old rows nor the offer to create may show while the search is open.
  expect(rows()).toEqual([])
  answered.resolve()
  // The found topic has the typed title, so no offer joins it.
  await vi.waitFor(() => expect(rows()).toEqual(['# 好物']))
})
