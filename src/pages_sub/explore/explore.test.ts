import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { emit } from '@/platform/pages'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Add from './add.vue'
import Detail from './detail.vue'

const DETAIL = '/api/moment/question/detail'
const MORE = '/api/moment/react/list'
const answersFrom = (first: number, length: number) => Array.from({ length }, (_, at) => ({ id: first + at }))
const settle = () => new Promise((resolve) => setTimeout(resolve))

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
    await settle()
    expect(textsOf('.toggle, .bottom-bar').map((said) => said?.replace(/[^\u4e00-\u9fa5]/g, ''))).toEqual(
      offered,
    )
  },
)

it('publishes no question while a picture uploads', async () => {
  const { element, services } = openInShop(Add, '/pages_sub/explore/add', {})
  vi.spyOn(services.store, 'getToken').mockReturnValue(new Promise(() => {}))
  vi.spyOn(platform.pickers, 'images').mockResolvedValue([{ path: 'local', size: 1, name: '' }])
  const title = element.querySelector('input') as HTMLInputElement
  title.value = '怎么选？'
  title.dispatchEvent(new Event('input'))
  element.querySelector<HTMLElement>('.add-tile')?.click()
  await vi.waitFor(() => expect(textsOf('.sending')).toEqual(['0%']))
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(textsOf('.form-error p')).toEqual(['请等待资源上传完成']))
})
