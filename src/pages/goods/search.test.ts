/*
 * Mounts the search page over prepared storage and server answers, and checks which requests go
 * out, what is shown and what stays in storage. A search starts from the link, from a history
 * button or from the form, and its text ends in the history of its kind. Requests go out
 * asynchronously, so they are awaited with vi.waitFor. The table at the start checks topicOf by
 * itself.
 */
import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Search from './search.vue'
import { topicOf } from './searching'

// A topic needs a mark at both ends: a lone # can't serve as the opening and the closing one, so
// it gives undefined like the unclosed text.
it.each([
  ['#旅行#', '旅行'],
  ['# 旅行 #', '旅行'],
  ['#旅行', undefined],
  ['#', undefined],
])('reads the topic of %s', (text, topic) => expect(topicOf(text)).toBe(topic))

it('searches the topic of a link at once, and puts it before the first 20 of the history', async () => {
  const community_hs = Array.from({ length: 30 }, (_, n) => `词${n}`)
  const { sentTo, kept } = openInShop(Search, '/pages/goods/search?type=community&title=%E6%97%85%E8%A1%8C', {
    stored: { community_hs },
  })
  await vi.waitFor(() => expect(sentTo('/api/moment/search')).toMatchObject([{ topic: '旅行' }]))
  // Of the 30 stored texts 20 are read, and the new one is put before them, so 21 are stored.
  expect(kept.get('community_hs')).toEqual(['# 旅行 #', ...community_hs.slice(0, 20)])
})

it('searches a text of the history, and prices a goods without specs', async () => {
  const { element, kept } = openInShop(Search, '/pages/goods/search', {
    stored: { goods_hs: ['梨', '茶'] },
    answers: { '/api/goods/list': { data: [{ goods_id: 1, price: 1250 }] } },
  })
  element.querySelectorAll<HTMLElement>('.chips button')[1]?.click()
  await vi.waitFor(() => expect(textsOf('.price')).toEqual(['12.5']))
  expect(kept.get('goods_hs')).toEqual(['茶', '梨'])
})

it('shows what was searched for again when the phone has dropped the page', async () => {
  const { element, services, sentTo } = openInShop(Search, '/pages/goods/search', {
    stored: { goods_hs: ['茶'] },
    answers: { '/api/goods/list': { data: [{ goods_id: 1 }] } },
  })
  const searched = (times: number) =>
    vi.waitFor(() =>
      expect(sentTo('/api/goods/list')).toEqual(
        Array(times).fill(expect.objectContaining({ goods_name: '茶' })),
      ),
    )
  element.querySelector<HTMLElement>('.chips button')?.click()
  await searched(1)
  // The second mount shares the services with the first, so the text can come back only from what
  // was kept outside the component.
  mountComponent(Search, services, { url: '/pages/goods/search' })
  await searched(2)
})

it('files a note under the topic of the link only while that is searched, and looks for it then', async () => {
  const { element, kept, sentTo } = openInShop(
    Search,
    '/pages/goods/search?type=community&topicId=7&title=%E6%97%85%E8%A1%8C',
    {
      answers: { '/api/moment/config': { data: { allowPublish: true } } },
    },
  )
  const searched = () => sentTo('/api/moment/search').map(({ topic }) => topic)
  await vi.waitFor(() => expect(element.textContent).toContain('发表'))
  tapIn(element, '发表')
  expect(kept.get('topic')).toEqual({ id: '7', title: '旅行' })

  // Without this the check at the end would find the entry that the first tap has left.
  kept.delete('topic')
  platform.events.emit('contentPublished', 'note')
  await vi.waitFor(() => expect(searched()).toEqual(['旅行', '旅行']))
  const field = element.querySelector<HTMLInputElement>('input')
  if (field) field.value = '# 美食 #'
  // Setting the value from code fires no event, so the input is announced by hand before the form
  // is sent.
  field?.dispatchEvent(new Event('input'))
  element.querySelector('form')?.requestSubmit()
  await vi.waitFor(() => expect(searched()).toEqual(['旅行', '旅行', '美食']))
  tapIn(element, '发表')
  expect(kept.has('topic')).toBe(false)
})
