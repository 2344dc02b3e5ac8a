/*
 * Drives the page of favourites through real clicks against a small imitation of its server, and
 * reads the outcome from the names left on the screen. The list answers with at most eight goods
 * of those still held, and each removal that succeeds takes one out, so what a later request finds
 * depends on the removals before it.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { namedGoods, openInShop, textsOf } from '../../../tests/support/shopping'
import Favourites from './index.vue'

/**
 * The selector is looked up at the time of the tap and each match is clicked; the wait lets Vue
 * render what the next selector in a sequence needs.
 */
async function tap(selector: string) {
  for (const button of document.querySelectorAll<HTMLElement>(selector)) button.click()
  await nextTick()
}

/**
 * The goods are numbered from 1. The one numbered as refused answers its removal with an error and
 * stays in the list.
 */
async function deleteAllShown(count: number, refused?: number) {
  let held = Array.from({ length: count }, (_, n) => n + 1)
  const { feedback } = openInShop(Favourites, '/pages_sub/fav/index', {
    answers: {
      '/api/goods/collection/list': () => ({
        data: namedGoods(...held.slice(0, 8)),
        page: { total: held.length },
      }),
      '/api/goods/collection': ({ params }) => {
        if (Number(params.goods_id) === refused) return { code: 1, msg: '繁忙' }
        held = held.filter((id) => id !== Number(params.goods_id))
        return {}
      },
    },
  })
  await vi.waitFor(() => expect(textsOf('.name')).not.toEqual([]))
  for (const selector of ['.tools button', '[aria-pressed=false]', '.bottom-bar .main']) await tap(selector)
  return { toasts: () => feedback.toast.mock.calls.map(([text]) => text) }
}

it('shows the further favourites once all that were loaded are deleted', async () => {
  await deleteAllShown(10)
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品9', '商品10']))
})

// Of 1, 2 and 3 the second is refused, so 3 has to go although it comes after the failure.
it('goes on after a removal that fails, and leaves that one ticked', async () => {
  const { toasts } = await deleteAllShown(3, 2)
  // "完成" and "管理", while the first one is being removed.
  for (const selector of ['.tools button', '.tools button']) await tap(selector)
  await vi.waitFor(() => expect(textsOf('.name')).toEqual(['商品2']))
  expect(textsOf('[aria-pressed=true]')).toEqual(['商品2'])
  expect(toasts()).toEqual(['繁忙'])
})

it('removes nothing that was ticked the time before', async () => {
  const { sentTo, feedback } = openInShop(Favourites, '/pages_sub/fav/index', {
    answers: { '/api/goods/collection/list': { data: namedGoods(1, 2) } },
  })
  await vi.waitFor(() => expect(textsOf('.name')).toHaveLength(2))
  await tap('.tools button')
  await tap('[aria-pressed=false]')
  // The first tap ends the managing, the second begins it again; the tick made before must be gone
  // by the time the removal is asked for.
  for (const selector of ['.tools button', '.tools button', '.bottom-bar .main']) await tap(selector)
  expect(feedback.toast).toHaveBeenCalledWith('请先选择')
  expect(sentTo('/api/goods/collection')).toEqual([])
})
