/*
 * Runs the community feed inside a small host page against faked server answers, and checks
 * `headOf` on its own. The page tests follow the requests: which tab the notes are asked for, what
 * a retry asks again, and whether the page scrolls to its top on loading. The last table covers
 * how a company's own settings and the community's configuration share the head of the feed.
 */
import { expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { provideSight } from '@/platform/pages'
import { openInShop } from '../../../../tests/support/shopping'
import { usePanePage } from '../pane'
import { headOf } from './head'
import TabCommunity from './tabCommunity.vue'

const tabs = [
  { id: 5, name: '推荐' },
  { id: 6, name: '开箱' },
]

const hostOf = (parms?: InstanceType<typeof TabCommunity>['parms']) =>
  defineComponent(() => {
    const feed = ref(null)
    usePanePage(feed)
    return () => h(TabCommunity, { ref: feed, parms })
  })

// `current` counts the tabs from 0, so 1 gives the tab 6, and 2, past the end, falls back to the
// first, 5. Filters that name a tab replace the feed's own tabs: the list of tabs isn't requested
// and no search bar appears.
it.each([
  [null, '?current=1', '6', true],
  [null, '?current=2', '5', true],
  [[{ id: 8 }], '', '8', false],
  [{ tabId: 9 }, '', '9', false],
])('with the filters %j and the query "%s", lists the tab %s', async (parms, query, tabId, isOwn) => {
  const { sentTo, element } = openInShop(hostOf(parms), `/pages/community/index${query}`, {
    answers: { '/api/moment/tab/list': { data: tabs } },
  })
  await vi.waitFor(() =>
    expect(sentTo('/api/moment/note/list')).toEqual([{ page: '1', num: '8', showArticle: '1', tabId }]),
  )
  expect([sentTo('/api/moment/tab/list').length > 0, !!element.querySelector('.search')]).toEqual([
    isOwn,
    isOwn,
  ])
})

it('brings its tabs and its configuration back with a retry of the notes', async () => {
  let isDown = true
  // `isDown` is read when a request is answered, not when the answers are set up, so clearing it
  // later lets the retry succeed.
  const answer =
    <T>(data: T) =>
    () =>
      isDown ? { code: 1, msg: '系统繁忙' } : { data }
  const { sentTo, element } = openInShop(hostOf(), '/pages/community/index', {
    answers: {
      '/api/moment/tab/list': answer(tabs),
      '/api/moment/config': answer({}),
      '/api/moment/note/list': answer([]),
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('重新加载'))
  isDown = false
  element.querySelector<HTMLElement>('.pager button')?.click()
  await vi.waitFor(() => expect(sentTo('/api/moment/note/list').at(-1)).toMatchObject({ tabId: '5' }))
  expect(element.textContent).toContain('开箱')
  // The second request shows that the button under the notes also asks for the configuration
  // again, not just for the notes.
  expect(sentTo('/api/moment/config')).toHaveLength(2)
})

it.each([
  [true, 1],
  [false, 0],
])('leads to its top when it loads, if it is the chosen tab: %s', async (isChosen, times) => {
  const Feed = hostOf()
  const tab = defineComponent(() => {
    provideSight(() => isChosen)
    return () => h(Feed)
  })
  const { sentTo, pages } = openInShop(tab, '/pages/index', { answers: {} })
  // The notes must have been asked for first, or a count of no scrolls could merely mean that the
  // feed hasn't loaded yet.
  await vi.waitFor(() => expect(sentTo('/api/moment/note/list')).toHaveLength(1))
  expect(pages.scrollTo).toHaveBeenCalledTimes(times)
})

const config = { showStyle: 2, banner: [{ imageUrl: 'a' }], topics: [1, 2].map((id) => ({ id, title: '' })) }

// Without own settings the configuration's banner shows, unless `nobanner` is set; own settings of
// the type banner ignore that flag. With topics, a limit of 1 keeps one of the two, while a
// missing limit counts as 0 and gives an empty list, which differs from undefined: the head of the
// box still shows.
it.each([
  [undefined, false, true, ['a'], undefined],
  [undefined, true, true, [], undefined],
  [{ header_config: 'banner', banner: 'b' }, true, true, ['b'], undefined],
  [{ header_config: 'topic_rank', banner: 'b', topic_limited: 1 }, false, false, [], 1],
  [{ header_config: 'topic_rank' }, false, false, [], 0],
] as const)('heads the feed by the settings %j (nobanner: %s)', (own, nobanner, ...expected) => {
  const { isBannerFirst, banners, topics } = headOf(own, config, nobanner)
  expect([isBannerFirst, banners.map(({ imageUrl }) => imageUrl), topics?.length]).toEqual(expected)
})
