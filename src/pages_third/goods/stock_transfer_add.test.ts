/*
 * Follows a transfer whose stock shrinks after picking: 4 pieces were chosen while 9 were
 * available, but the shop now has 3. The preview refuses the goods, the page shows the reason with
 * the new stock, and one step down makes the number fit.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { openInShop } from '../../../tests/support/shopping'
import Transfer from './stock_transfer_add.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a goods that has run short tells how many are left, and goes along once its number fits', async () => {
  // `_num` is given only for the stored goods, as the shop's own list knows nothing of what was
  // picked.
  const goods = (left: number, _num?: number) => ({
    goodsId: 1,
    goodsName: '洁面乳',
    nAvailable: left,
    specs: [{ specId: 11, nAvailable: left, _num, _max: left }],
  })
  const { element, sentTo } = openInShop(Transfer, '/pages_third/goods/stock_transfer_add', {
    purpose: 'dealer',
    stored: { stockTransfer: [goods(9, 4)] },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 }, shop: { shop_id: 9 } } },
      '/api/manager/shops': { data: [{ shop_id: 8, shop_name: '西湖店' }] },
      '/api/stock/transfer/preview': {
        data: { notPass: true, errorItemResults: [{ goodsId: 1, specId: 11, code: 1, msg: '库存不足' }] },
      },
      '/api/shop/goods/list': { data: [goods(3)], page: { total: 1 } },
      '/api/stock/transfer/add': {},
    },
  })
  await pass(500)
  for (const button of ['请选择', '西湖店', '确定']) await tapText(button)
  await pass(500)
  expect(element.textContent).toMatch(/库存不足.*库存：3/)

  // From 4 to 3, which is just what is left, so the message has to go without another choice of
  // shop.
  await tapText('减少')
  expect(element.textContent).not.toContain('库存不足')
  await tapText('提交')
  await tapText('确认')
  await pass(500)
  // The goods that was held back is now sent, with the lowered number.
  expect(sentTo('/api/stock/transfer/add')).toMatchObject([{ items: [{ specs: [{ specId: 11, num: 3 }] }] }])
})
