/*
 * Tests the inventory page in its three uses: counting stock, booking goods out, and choosing
 * goods for a transfer. Most tests go through `openSheet`, whose server answers from a `stock`
 * array that a test may change midway, as sales by others would. The buttons are tapped by their
 * text in the order a user would need, and what counts is the request that is sent or the text on
 * the page. The clock is fake, so waiting is done with `pass`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sum } from '@/common/method/number'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { openInShop } from '../../../tests/support/shopping'
import Inventory from './inventory.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('goes on to the next page where all that has come is chosen', async () => {
  // Both ends are included, so `rows(1, 16)` gives sixteen goods.
  const rows = (from: number, to: number) =>
    Array.from({ length: to - from + 1 }, (_, at) => ({
      goodsId: from + at,
      goodsName: `商品${from + at}`,
      specs: [],
    }))
  // The server gives pages of eight: 1 to 8, 9 to 16, then 17 and 18. The first two hold nothing
  // but chosen goods, so the list would look empty if the page didn't load the third by itself.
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

/** A goods with two specs of 9 pieces, whose codes stand for 6 of the first. */
async function openSheet(query = '') {
  // Read anew for each answer, so a change to it shows in the next request but not in what the
  // page already holds.
  const stock = [9, 9]
  const row = () => ({
    goodsId: 1,
    goodsName: '洁面乳',
    nAvailable: sum(stock, Number),
    specs: stock.map((num, at) => ({ specId: at + 1, totalStockNum: num, nAvailable: num })),
  })
  const opened = openInShop(Inventory, `/pages_third/goods/inventory${query}`, {
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/goods/category/list': { data: [] },
      // It gives one goods at a time, whatever it is asked for.
      '/api/shop/goods/list': ({ params }) => ({
        data: [{ ...row(), goodsId: Number(params.page) === 2 ? 1 : 2 }],
        page: { total: 2 },
      }),
      '/api/securityCode/allot/scan': () => ({ data: { ...row(), spec: { specId: 1, num: 6 } } }),
      '/api/stock/count/add': {},
      '/api/stock/batch/update': { code: 403, msg: '库存不足' },
    },
  })
  // Each scan reads the same code.
  opened.scanner.scan.mockResolvedValue('P1N1')
  await pass(500)
  return {
    ...opened,
    stock,
    text: () => opened.element.textContent,
    // The pause after each tap lets the requests and dialogs it sets off finish, so that the next
    // button is there.
    async tap(...buttons: string[]) {
      for (const button of buttons) {
        await tapText(button)
        await pass(500)
      }
    },
  }
}

it('counts only what was confirmed', async () => {
  const { tap, sentTo } = await openSheet()
  // The second scan is closed without confirming, so its 6 pieces must not be added.
  await tap('扫码盘点', '确定', '扫码盘点', '关闭', '提交盘点', '确认')
  // The first spec has 9 in stock and 6 scanned, which makes 15; the second was not scanned and
  // goes in with its stock of 9.
  expect(sentTo('/api/stock/count/add')).toMatchObject([{ items: [{ details: [{ num: 15 }, { num: 9 }] }] }])
})

it('goes on with its count where the phone had dropped the page, until it is booked', async () => {
  const { services, tap, sentTo, stock } = await openSheet()
  await tap('扫码盘点', '确定')
  // Mounts the page again on the same services, so the count has to come from what they have kept.
  const reload = () => mountComponent(Inventory, services).element
  // The second spec wasn't counted, so it has to be booked with the new 7 and not the 9 from
  // before the reload.
  stock[1] = 7
  reload()
  await tap('提交盘点', '确认')
  expect(sentTo('/api/stock/count/add')).toMatchObject([{ items: [{ details: [{ num: 15 }, { num: 7 }] }] }])
  const next = reload()
  await pass(500)
  // Booking ends the count: the next mount starts with nothing counted.
  expect(next.textContent).toContain('已盘(0)')
})

it('brings nothing back that was sold during the count', async () => {
  const { tap, sentTo, stock } = await openSheet()
  await tap('扫码盘点', '确定')
  // Sold after the scan. Sending the old 9 for this uncounted spec would put two sold pieces back
  // into stock.
  stock[1] = 7
  await tap('提交盘点', '确认')
  expect(sentTo('/api/stock/count/add')).toMatchObject([{ items: [{ details: [{ num: 15 }, { num: 7 }] }] }])
})

it('tells of a counted spec whose stock has changed, before it is booked', async () => {
  const { tap, sentTo, stock, text } = await openSheet()
  await tap('扫码盘点', '确定')
  // This spec was counted against a stock of 9, so its count of 15 can no longer be taken for
  // granted.
  stock[0] = 8
  await tap('提交盘点', '确认')
  expect(text()).toContain('“洁面乳”的库存有变动')
  // The first try stops at the notice and sends nothing.
  expect(sentTo('/api/stock/count/add')).toEqual([])
  await tap('知道了', '已盘')
  // The surplus is worked out against the new stock: 15 less 8 is 7.
  expect(text()).toContain('盘盈：7')
  await tap('提交盘点', '确认')
  // Once the notice has been seen, the same count of 15 goes through.
  expect(sentTo('/api/stock/count/add')).toMatchObject([{ items: [{ details: [{ num: 15 }, { num: 9 }] }] }])
})

it('takes out of the batch what has sold out since it was chosen', async () => {
  const { tap, stock, text } = await openSheet('?action=out&stockType=local')
  await tap('选择', '增加', '确定', '提交出库')
  // Sells out both specs after one piece was chosen; the server then refuses the batch with its
  // 403.
  stock.fill(0)
  await tap('确认', '已选')
  await pass(1000)
  // After the refusal the list must show the new stock, not the one from when the goods was
  // chosen.
  expect(text()).toContain('可用：0')
  // With nothing available the entry can still be opened and deleted, so it doesn't block the rest
  // of the batch.
  await tap('出库：1', '删除')
  expect(text()).toContain('已选(0)')
})

it('lists what was chosen below each category that holds it, also on the third level', async () => {
  // The first goods lies in 111, below 11, which is below 1; the second lies directly in 2.
  const goods = [
    { goodsId: 1, goodsName: '洁面乳', catId: 111, specs: [] },
    { goodsId: 2, goodsName: '眉笔', catId: 2, specs: [] },
  ]
  // The parent ids build the tree. Category 11 tells by `thirdCatNum` that it has a third level,
  // which the server gives in a separate answer to a request with `root_parent_id`.
  const category = (catId: number, parentId: number) => ({ catId, catName: `分类${catId}`, parentId, num: 1 })
  const { element, sentTo } = openInShop(Inventory, '/pages_third/goods/inventory?action=stockTransfer', {
    purpose: 'dealer',
    stored: { stockTransfer: goods },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 }, shop: { shop_id: 9 } } },
      '/api/goods/category/list': ({ params }) => ({
        data: params.root_parent_id
          ? [category(111, 11)]
          : [category(1, 0), { ...category(11, 1), thirdCatNum: 1 }, category(2, 0)],
      }),
      '/api/shop/goods/list': { data: goods, page: { total: 2 } },
    },
  })
  await pass(500)
  for (const catId of [1, 2]) {
    await tapText(`分类${catId}`)
    await pass(500)
    // Two goods are chosen, but each category may count just the one below it. For category 1 that
    // works only if the page knows that 111 belongs to it.
    expect(element.textContent).toContain('已选(1)')
  }
  // One request for the third level is enough, as category 2 has none.
  expect(sentTo('/api/goods/category/list').filter(({ root_parent_id }) => root_parent_id)).toHaveLength(1)
})
