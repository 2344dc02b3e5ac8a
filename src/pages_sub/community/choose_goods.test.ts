/*
 * Checks which price is kept with goods that are linked to a post.
 */
import { expect, it, vi } from 'vitest'
import { openInShop } from '../../../tests/support/shopping'
import ChooseGoods from './choose_goods.vue'

it("links goods at the price for everybody, not at the dealer's own", async () => {
  const { element, kept } = openInShop(ChooseGoods, '/pages_sub/community/choose_goods?idx=0', {
    answers: {
      '/api/goods/list': {
        data: [
          { goods_id: 1, spec: [{ price: 5080, poster_price: 12800 }] },
          { goods_id: 2, spec: [{ price: 900 }] },
        ],
      },
    },
  })
  const rows = () => element.querySelectorAll<HTMLElement>('.goods')
  await vi.waitFor(() => expect(rows()).toHaveLength(2))
  for (const row of rows()) row.click()
  element.querySelector<HTMLElement>('.btn.main')?.click()
  // The first goods has a price of its own for posters, and 12800 is kept as "128", not 5080 as
  // "50.8". The second has none, so its plain 900 becomes "9".
  await vi.waitFor(() => expect(kept.get('c_goods0')).toMatchObject([{ price: '128' }, { price: '9' }]))
})
