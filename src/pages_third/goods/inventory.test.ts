import { expect, it, vi } from 'vitest'
import { openInShop } from '../../../tests/support/shopping'
import Inventory from './inventory.vue'

it('goes on to the next page where all that has come is chosen', async () => {
  const rows = (from: number, to: number) =>
    Array.from({ length: to - from + 1 }, (_, at) => ({
      goodsId: from + at,
      goodsName: `商品${from + at}`,
      specs: [],
    }))
  const { element } = openInShop(Inventory, '/pages_third/goods/inventory?action=stockTransfer', {
    stored: { stockTransfer: rows(1, 16) },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/goods/category/list': { data: [] },
      '/api/shop/goods/list': ({ params }) => ({
        data: rows(Number(params.page) * 8 - 7, Math.min(Number(params.page) * 8, 18)),
        page: { total: 18 },
      }),
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('商品18'))
  expect(element.textContent).not.toContain('商品16')
})
