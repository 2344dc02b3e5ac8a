/*
 * Ticks awards, searches, ticks all and starts the exchange, against a fake route that searches
 * and pages 20 awards. It shows that ticks outlast a search, and that the sum of the ticked awards
 * ends up in the address of the withdrawal. Each step waits for the list or the total to change
 * before the next one.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { tapIn } from '../../../tests/support/hands'
import { openInShop } from '../../../tests/support/shopping'
import ExchangeDetail from './exchange_detail.vue'

it('exchanges all awards of an awarder, and those that were ticked before a search', async () => {
  // At 100 fen each, the total in yuan equals the number of awards.
  const awards = Array.from({ length: 20 }, (_, id) => ({
    id: id + 1,
    awardNum: `A${id + 1}`,
    amtAward: 100,
  }))
  const { element, pages } = openInShop(ExchangeDetail, '/pages_sub/account/exchange_detail?id=7&type=4', {
    answers: {
      '/api/award/withdraw': ({ params }) => {
        const found = awards.filter(({ awardNum }) => awardNum.includes(String(params.search ?? '')))
        const [page, num] = [Number(params.page), Number(params.num)]
        return { data: found.slice((page - 1) * num, page * num), page: { total: found.length } }
      },
    },
  })
  async function find(text: string) {
    const search = element.querySelector('input') ?? expect.unreachable()
    search.value = text
    search.dispatchEvent(new Event('input'))
    await nextTick()
    search.closest('form')?.dispatchEvent(new Event('submit'))
  }
  const says = (text: string) =>
    vi.waitFor(() => expect(element.querySelector('.bar-total')?.textContent).toContain(text))
  await vi.waitFor(() => expect(element.textContent).toContain('A8'))
  element.querySelector<HTMLElement>('[aria-label="选择奖励 A3"]')?.click()
  await says('共1笔')

  await find('A2')
  await vi.waitFor(() => expect(element.textContent).toContain('A20'))
  tapIn(element, '全选')
  // The search finds A2 and A20; A3 is still ticked from before, which makes three.
  await says('共3笔，合计3.00元')
  await find('')
  // A8 doesn't match the search for A2, so seeing it proves that the full list is back.
  await vi.waitFor(() => expect(element.textContent).toContain('A8'))
  tapIn(element, '全选')
  await says('共20笔，合计20.00元')
  tapIn(element, '申请兑换')
  await vi.waitFor(() => expect(pages.navigateTo.mock.lastCall?.[0]).toContain('&m=20&'))
})
