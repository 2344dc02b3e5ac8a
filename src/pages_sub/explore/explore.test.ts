/*
 * Opens the question page and the form for a new question in a prepared shop, and compares the
 * rendered texts and the requests sent. Page events such as onReachBottom and onShow are emitted
 * by hand to trigger paging and refreshing. Answers given as functions read variables of the test
 * at request time, so the server's state can change while the page stays mounted.
 */
import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Add from './add.vue'
import Detail from './detail.vue'

const DETAIL = '/api/moment/question/detail'
const MORE = '/api/moment/react/list'
/**
 * Makes answers with consecutive ids: (6, 2) gives 6 and 7.
 */
const answersFrom = (first: number, length: number) => Array.from({ length }, (_, at) => ({ id: first + at }))
/**
 * Waits one turn of the real timer queue, for checks that nothing more happens, where polling
 * would succeed too early.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

// The next start index is the number already shown, here 5. Three shown of 12 ask for nothing, so
// the total alone doesn't decide.
it.each([
  [5, 12, ['5']],
  [5, 5, []],
  [3, 12, []],
])('with %i of %i answers, the bottom asks for more from %j', async (shown, reactCount, starts) => {
  const { sentTo, page } = openInShop(Detail, '/pages_sub/explore/detail?id=7', {
    answers: {
      [DETAIL]: { data: { id: 7, reactCount, react: answersFrom(1, shown) } },
      [MORE]: { data: [] },
    },
  })
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(shown))
  emit(page, 'onReachBottom')
  await settle()
  expect(sentTo(MORE).map(({ startIndex }) => startIndex)).toEqual(starts)
})

it('keeps the question and all the answers seen, however the next load goes', async () => {
  const question = { id: 7, title: '怎么选？', reactCount: 7, react: answersFrom(1, 5) }
  let isOnline = true
  const { page, sentTo } = openInShop(Detail, '/pages_sub/explore/detail?id=7', {
    answers: {
      [DETAIL]: () => (isOnline ? { data: question } : new HttpFailure('network')),
      // Index 5 yields the two answers still to come, index 0 the whole list of seven that a
      // refresh asks for.
      [MORE]: ({ params }) => ({ data: Number(params.startIndex) ? answersFrom(6, 2) : answersFrom(1, 7) }),
    },
  })
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(5))
  emit(page, 'onReachBottom')
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(7))
  // The loop assigns the outer variable that the detail answer reads: first a refresh that
  // succeeds, then one that fails.
  for (isOnline of [true, false]) {
    emit(page, 'onShow')
    await settle()
    await settle()
    expect([textsOf('h2'), textsOf('.answer').length]).toEqual([['怎么选？'], 7])
  }
  // One request from the bottom and one from the refresh online, for one more than the seven
  // shown. The refresh offline sends none.
  expect(sentTo(MORE)).toMatchObject([{ startIndex: '5' }, { startIndex: '0', pageSize: '8' }])
})

it('shows the oldest answers also after several new ones have come', async () => {
  let all = answersFrom(1, 7)
  const { page } = openInShop(Detail, '/pages_sub/explore/detail?id=7', {
    answers: {
      [DETAIL]: () => ({ data: { id: 7, reactCount: all.length, react: all.slice(0, 5) } }),
      [MORE]: ({ params }) => {
        const start = Number(params.startIndex)
        return { data: all.slice(start, start + Number(params.pageSize)) }
      },
    },
  })
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(5))
  emit(page, 'onReachBottom')
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(7))
  // New answers go in front and push the old ones back. One list of eight would end at id 5 and
  // lose 6 and 7.
  all = [...answersFrom(11, 3), ...all]
  emit(page, 'onShow')
  await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(10))
})

// The first answer arrives and carries a refusal, the second never arrives; each must lead to its
// own text.
it.each([
  [{ code: 404, msg: '问题不存在' }, '找不到你想看的问题……'],
  [new HttpFailure('network'), '网络异常'],
])('tells a question that is missing from a phone that is offline: %j', async (answer, text) => {
  openInShop(Detail, '/pages_sub/explore/detail?id=7', { answers: { [DETAIL]: answer } })
  await vi.waitFor(() => expect(textsOf('[role=alert]')).toEqual([expect.stringContaining(text)]))
})

// 70 characters are still short, 71 are long for both the question and its answer, hence two
// toggles. The button to reply needs both flags.
it.each([
  [70, 1, 0, []],
  [71, 0, 1, ['展开', '展开']],
  [70, 1, 1, ['去回答']],
])(
  'texts of %i characters, allowReact %i and recommendation %i offer %j',
  async (length, allowReact, recommendation, offered) => {
    const text = '字'.repeat(length)
    openInShop(Detail, '/pages_sub/explore/detail?id=7', {
      answers: {
        [DETAIL]: {
          data: { id: 7, textBody: text, allowReact: !!allowReact, react: [{ id: 1, content: text }] },
        },
        '/api/moment/question/config': { data: { recommendation: !!recommendation } },
      },
    })
    await vi.waitFor(() => expect(textsOf('.answer')).toHaveLength(1))
    // The configuration may arrive after the answers, and it decides about the bottom bar.
    await settle()
    // Drops everything but Chinese characters, so spacing and symbols around the words don't
    // matter.
    expect(textsOf('.toggle, .bottom-bar').map((said) => said?.replace(/[^\u4e00-\u9fa5]/g, ''))).toEqual(
      offered,
    )
  },
)

it('publishes no question while a picture uploads', async () => {
  const { element } = openInShop(Add, '/pages_sub/explore/add', {})
  // Never settles, which keeps the picture uploading for the whole test.
  vi.spyOn(platform.http, 'upload').mockReturnValue(new Promise(() => {}))
  vi.spyOn(platform.pickers, 'images').mockResolvedValue([{ path: 'local', size: 1, name: '' }])
  const title = element.querySelector('input') as HTMLInputElement
  title.value = '怎么选？'
  // Setting a value by script fires no event, so the form would not notice the title.
  title.dispatchEvent(new Event('input'))
  element.querySelector<HTMLElement>('.add-tile')?.click()
  await vi.waitFor(() => expect(textsOf('.sending')).toEqual(['0%']))
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(textsOf('.form-error p')).toEqual(['请等待资源上传完成']))
})
