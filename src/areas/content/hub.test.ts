/*
 * Mounts the content hub and the series browser with faked answers and a faked clock, then taps
 * and scrolls as a user would. What counts is mostly the requests that went out: their number,
 * their order and the tab or page they ask for. Several tests hold an answer back or leave one
 * out, to see that late content doesn't show under the wrong tab and that a failure doesn't stop
 * the user. The sorting of college tags into tabs is checked directly, without a component.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { sum } from '@/common/method/number'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/server'
import { freshServices } from '../../../tests/support/services'
import { toTabs } from './college/rules'
import TabUnity from './tabUnity.vue'
import VSeries from './vSeries.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function open<Exposed>(component: Component, answers: Answers) {
  const fresh = freshServices({ answers, token: 't' })
  fresh.services.store.homeConfig = { app: { purpose: 'commission' }, mine: {} }
  // Compares only the end of the path, so a short tail such as 'college/list' is enough to find
  // the parameters of its requests.
  const sentTo = (path: string) =>
    fresh.sent.filter((one) => one.path.endsWith(path)).map(({ params }) => params)
  return { ...fresh, ...mountComponent<Exposed>(component, fresh.services), sentTo }
}

describe('the hub', () => {
  const openHub = (answers: Answers) => open<InstanceType<typeof TabUnity>>(TabUnity, answers)

  // The first tab asks with the 3 of its own query. The query of the second isn't valid JSON, so
  // that tab falls back to the college's tags, where 2 is the child of the first top tag. Pulling
  // down asks for 2 once more and not for 3, so the hub has stayed on the second tab.
  it('hands each tab its own query, keeps its place, and reads a broken one as none', async () => {
    const { exposed: hub, sentTo } = openHub({
      '/api/moment/conf/get': {
        data: {
          tabs: [
            { type: 'article', name: '甲', param: '{"tab_id":3}' },
            { type: 'article', name: '乙', param: '{' },
          ],
        },
      },
      '/api/moment2/content/tag/list': {
        data: [
          { tagId: 1, parentId: 0 },
          { tagId: 2, parentId: 1 },
        ],
      },
      '/api/moment/college/list': { data: [] },
    })
    // Before `_onLoad` there is nothing to share yet.
    expect(hub._onShareAppMessage({ from: 'menu' })).toBeNull()
    hub._onLoad()
    await pass(200)
    await tapText('乙')
    await pass(200)
    hub._onPullDownRefresh()
    await pass(200)
    expect(sentTo('college/list').map(({ tab_id }) => tab_id)).toEqual(['3', '2', '2'])
  })

  it.each(['dynamics', 'article'] as const)('shows no %s of one tab under another', async (type) => {
    const { exposed: hub, element } = openHub({
      '/api/moment/list': ({ params }) => ({ data: [{ moment_id: 1, content: `内容${params.tab_id}` }] }),
      '/api/moment/college/list': ({ params }) => ({
        data: [{ id: 1, readable: 1, article: { title: `内容${params.tab_id}` } }],
      }),
    })
    // Finds both the contents and the loading notice, so a leftover of the first tab would show up
    // beside the notice in the comparison.
    const shown = () => element.textContent?.match(/内容\d|正在加载中/g)
    const load = () =>
      hub._onLoad({ tabs: [1, 2].map((tab_id) => ({ type, name: `标签${tab_id}`, param: { tab_id } })) })
    load()
    await pass(200)
    await tapText('标签2')
    expect(shown()).toEqual(['正在加载中'])
    await pass(200)
    expect(shown()).toEqual(['内容2'])
    // Loading the same tabs again leaves the second one chosen and its content in view, without
    // falling back to the loading notice.
    load()
    await pass()
    expect(shown()).toEqual(['内容2'])
  })

  // Tapping the article with `readable` 0 brings up a notice to dismiss, and neither counts a
  // reading nor opens a page. For the other one the count is sent without an answer prepared for
  // it, and the page must open all the same.
  it('opens no article above the level of the user, and one elsewhere although its count fails', async () => {
    const {
      exposed: hub,
      sentTo,
      services,
    } = openHub({
      '/api/moment/college/list': {
        data: [
          { id: 1, readable: 0, article: { title: '高阶', url: 'https://a.example/1' } },
          { id: 2, readable: 1, article: { title: '入门', url: 'https://a.example/2' } },
        ],
      },
    })
    const goPage = vi.spyOn(services, 'goPage').mockResolvedValue()
    hub._onLoad({ tabs: [{ type: 'article', param: {} }] })
    await pass(200)
    await tapText('高阶')
    await tapText('知道了')
    await tapText('入门')
    expect(sentTo('college/read')).toEqual([{ moment_id: 2 }])
    expect(goPage.mock.calls).toEqual([['https://a.example/2']])
  })
})

// No tag and the unknown tag 9 both give the two top tags. The top tag 1 comes alone with its
// child, and the child 11 comes alone without any.
it.each([
  [
    undefined,
    [
      [1, [11]],
      [2, []],
    ],
  ],
  [
    '9',
    [
      [1, [11]],
      [2, []],
    ],
  ],
  ['1', [[1, [11]]]],
  ['11', [[11, []]]],
])('the tabs of the college for the tag %s', (tagId, expected) => {
  // The child stands before its parent, so the result can't depend on the order in which the tags
  // come.
  const tags = [
    { tagId: 11, parentId: 1 },
    { tagId: 1, parentId: 0 },
    { tagId: 2, parentId: 0 },
  ]
  expect(toTabs(tags, tagId).map((tab) => [tab.tagId, tab.child?.map((one) => one.tagId)])).toEqual(expected)
})

describe('the series browser', () => {
  const tabs = { data: ['a', 'b'].map((type) => ({ type, content: `类${type}` })) }

  async function openSeries(list: Answers['/api/moment2/content/series/list']) {
    const answers = { '/api/moment/tabtype': tabs, '/api/moment2/content/series/list': list }
    const opened = open<InstanceType<typeof VSeries>>(VSeries, answers)
    opened.exposed.getData()
    await pass()
    return opened
  }

  // The answer for a takes 500 ms and the one for b comes at once, so a arrives after the user has
  // moved on. Waiting 600 ms lets it come in, and it must not replace the series of b.
  it('asks once for each choice, and drops the late answer of the one before', async () => {
    const { element, sentTo } = await openSeries(async ({ params: { tag_id } }) => {
      await new Promise((come) => setTimeout(come, tag_id === 'a' ? 500 : 0))
      return { data: [{ series_id: 1, title: `系列${tag_id}` }] }
    })
    await tapText('类b')
    await pass(600)
    expect(sentTo('series/list').map(({ tag_id }) => tag_id)).toEqual(['a', 'b'])
    expect(element.textContent?.match(/系列[ab]/g)).toEqual(['系列b'])
  })

  // Pages hold 20 rows. A total of 45 ends with the third page, which brings the last 5. With a
  // total of 40, or with none, one more page is asked for, and its being empty ends the list.
  it.each([
    [45, [20, 20, 5]],
    [40, [20, 20, 0]],
    [undefined, [20, 0]],
  ])('with a total of %s it ends after pages of %j', async (total, sizes) => {
    const { element, sentTo } = await openSeries(({ params }) => {
      const page = Number(params.page)
      // Ids begin at 100 on the first page and at 200 on the second, so no two rows share one.
      const data = Array.from({ length: sizes[page - 1] ?? 0 }, (_, at) => ({ series_id: page * 100 + at }))
      return { data, page: total ? { total } : undefined }
    })
    const list = element.querySelector('.inner-list')
    // A fixed height makes a `scrollTop` of 9000 count as the end of the list.
    Object.defineProperty(list, 'scrollHeight', { value: 9000 })
    // Five rounds are more than the longest case has pages, so a request after the end would show
    // up. Each round goes back to the top first, so that reaching the bottom is a new movement.
    for (let times = 0; times < 5; times++) {
      for (const scrollTop of [0, 9000]) {
        Object.assign(list ?? {}, { scrollTop })
        list?.dispatchEvent(new Event('scroll'))
        await pass(200)
      }
    }
    expect(sentTo('series/list').map(({ page }) => Number(page))).toEqual(sizes.map((_, at) => at + 1))
    expect(element.querySelectorAll('.series-grid button')).toHaveLength(sum(sizes, Number))
  })

  // Rows are not grouped by tag: the tags 1, 1, 2, 1 give three heads, and the last 1 gets its own
  // because a 2 stands between.
  it('heads each run of one tag', async () => {
    const data = [1, 1, 2, 1].map((tag_id, series_id) => ({ series_id, tag_id, tag_name: `标${tag_id}` }))
    const { element } = await openSeries({ data })
    expect(element.textContent?.match(/标\d/g)).toEqual(['标1', '标2', '标1'])
  })
})
