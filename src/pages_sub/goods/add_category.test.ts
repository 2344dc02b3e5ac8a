/*
 * Tries the choice of a category on a tree of three levels, by tapping texts and by searching. The
 * server is imitated by one address that tells the levels apart by the parameters of the request.
 * What was chosen is read from services.goods, where the form for goods finds it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Chooser from './add_category.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const category = (catId: number, catName: string, catLevel: number, parentId: number, thirdCatNum = 0) => ({
  catId,
  catName,
  catLevel,
  parentId,
  thirdCatNum,
  num: 0,
})
const upper = [category(1, '食品', 1, 0), category(2, '糕点', 2, 1, 1), category(3, '茶叶', 2, 1, 1)]
/**
 * Both are answered for whichever parent is asked about, so the page itself has to leave out those
 * of another parent.
 */
const thirds = [category(4, '桂花糕', 3, 2), category(5, '龙井', 3, 3)]

it('takes only a category of the deepest level, also after another row was opened', async () => {
  const { services } = openInShop(Chooser, '/pages_sub/goods/add_category', {
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/goods/category/list': ({ params }) => ({ data: params.parent_id ? thirds : upper }),
    },
  })
  const { goods } = services
  await pass()
  await tapText('糕点')
  expect(textsOf('[role=radio]')).toEqual(['桂花糕'])
  // Just a row of the second level is open here, so confirming must choose nothing.
  await tapText('确认')
  expect(goods.createGoods.catId).toBeUndefined()
  // Opening another row after the tick hides the ticked category, yet it has to remain the choice.
  for (const text of ['桂花糕', '茶叶', '确认']) await tapText(text)
  expect(goods.createGoods).toEqual({ catId: 4, catName: '桂花糕' })
})

it('searches the whole third level with one request for each category of the first', async () => {
  // Forty categories under one root, 100 to 139, each with one child, 200 to 239. Two requests
  // have to do: one for the upper levels and one for all below the root, instead of one for each
  // row.
  const seconds = Array.from({ length: 40 }, (_, at) => category(100 + at, `第${at}类`, 2, 1, 1))
  const below = seconds.map(({ catId }) => category(catId + 100, `茶${catId}`, 3, catId))
  const { element, sentTo } = openInShop(Chooser, '/pages_sub/goods/add_category', {
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/goods/category/list': ({ params }) => ({
        data: params.root_parent_id ? below : [category(1, '食品', 1, 0), ...seconds],
      }),
    },
  })
  await pass()
  const input = element.querySelector('input') as HTMLInputElement
  input.value = '茶'
  input.dispatchEvent(new Event('input'))
  await pass(1000)
  expect(textsOf('[role=radio]')).toHaveLength(40)
  expect(sentTo('/api/goods/category/list')).toHaveLength(2)
})
