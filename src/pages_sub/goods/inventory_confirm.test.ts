/*
 * Mounts the confirmation page with goods handed over in storage while the server reports a
 * different stock, and checks what is shown and what is sent. One test covers a count, the other a
 * batch going out. Both expect the entered numbers to survive the refresh.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { HANDED_OVER } from './inventory/confirmation'
import InventoryConfirm from './inventory_confirm.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a count is not booked over what was sold since the goods were ticked', async () => {
  const goodsWith = (totalStockNum: number) => ({
    goodsId: 3,
    goodsName: '礼盒',
    specs: [{ specId: 1, specName: '标准装', nAvailable: totalStockNum, totalStockNum }],
  })
  // The goods were stored with a stock of 10, but the server now answers 8.
  const { services, sentTo } = freshServices({
    token: 'token',
    stored: { [HANDED_OVER]: [goodsWith(10)] },
    answers: { '/api/shop/goods/list': { data: [goodsWith(8)] }, '/api/stock/count/add': {} },
  })
  const { element } = mountComponent(InventoryConfirm, services)
  // The count starts at 0, so nine taps enter 9.
  for (let count = 0; count < 9; count++) await tapText('增加')
  async function submit() {
    await tapText('确认盘点')
    await tapText('确认')
    await pass(1000)
  }
  // The first attempt ends in a notice about the changed stock, and no count is sent.
  await submit()
  expect(element.textContent).toContain('“礼盒”的库存有变动')
  await tapText('知道了')
  expect([...element.querySelectorAll('td')].map(({ textContent }) => textContent)).toContain('8')
  expect(sentTo('/api/stock/count/add')).toEqual([])
  // With the new stock of 8 on show, the same count of 9 can be submitted.
  await submit()
  expect(sentTo('/api/stock/count/add')).toMatchObject([{ items: [{ details: [{ specId: 1, num: 9 }] }] }])
})

test('what sold out meanwhile shows how many are left beside the entered number', async () => {
  const goodsWith = (nAvailable: number) => ({
    goodsId: 3,
    specs: [
      { specId: 1, nAvailable: -1 },
      { specId: 2, nAvailable },
    ],
  })
  // Stock falls from 3 to 2 after ticking, and the server refuses the batch.
  const { services, sentTo } = freshServices({
    token: 'token',
    stored: { [HANDED_OVER]: [goodsWith(3)] },
    answers: {
      '/api/shop/goods/list': { data: [goodsWith(2)] },
      '/api/stock/batch/update': { code: 403, msg: '库存不足' },
    },
  })
  const { element } = mountComponent(InventoryConfirm, services, {
    url: '/pages_sub/goods/inventory_confirm?action=out_stock',
  })
  // The taps raise spec 2 to 3; spec 1, with -1 available, stays at 0.
  for (let count = 0; count < 3; count++) await tapText('增加')
  await tapText('确认出库')
  await pass(1000)
  expect([...element.querySelectorAll('td')].map(({ textContent }) => textContent)).toContain('2')
  expect([...element.querySelectorAll('input')].map(({ value }) => value)).toEqual(['0', '3', ''])
  // 3 is now more than the 2 that are left, so the second tap sends no further request.
  await tapText('确认出库')
  expect(sentTo('/api/stock/batch/update')).toHaveLength(1)
})
