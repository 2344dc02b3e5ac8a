/*
 * Checks how an assembly remark is parsed and judged, and how its page writes one to the goods
 * lines. The first table feeds `readRemark` straight into `findFault`. The others mount the page
 * over fresh services, seed the store or the warehouse before mounting, and then tap options as a
 * user would. Results are read from the store, the rendered text or the mocked page stack.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { platform } from '@/platform'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices, malformed } from '../../../tests/support/services'
import { findFault, readRemark } from './assembly'
import OrderRemark from './order_remark.vue'

// A method without a count stands for one, so `X*2;Y` makes exactly 3. With one to a method, X and
// Y can cover no more than two of 3 units: `X*1;Y*1` passes there, and is too few only where
// several are allowed.
test.each([
  ['X*2;Y', 3, true, undefined],
  ['X*3', 2, true, 'tooMany'],
  ['Z*1', 1, false, 'none'],
  [malformed(null), 1, false, 'none'],
  ['X*1', 3, false, 'tooFew'],
  ['X*1;Y*1', 3, false, undefined],
  ['X*1;Y*1', 3, true, 'tooFew'],
])('%s for %i units, several to a method: %s', (remark, limit, isMultiple, fault) => {
  expect(findFault(readRemark(['X', 'Y'], remark), { limit, isMultiple })).toBe(fault)
})

test.each([
  ['spec_id=11', [undefined, '自装*1', undefined, undefined]],
  ['spec_id=11&unit_id=5', [undefined, undefined, '自装*1', undefined]],
  // Some of its pieces were bought, and some come from the cloud stock.
  ['spec_id=11&unit_id=5&at=3', [undefined, undefined, undefined, '自装*1']],
])('of the lines of one goods, that with %s gets the remark', async (choice, remarks) => {
  const { services } = freshServices()
  const { store } = services
  store.homeConfig = { mine: { order: { assemblyMethods: { arr: ['上门', '自装'] } } } }
  const line = (spec_id: number, unit_id?: number) => ({
    goods_id: 1,
    num: 1,
    spec: { spec_id, price: 1 },
    buy_unit: { unit_id },
  })
  // The last two lines share spec and unit, so without `at` the first of them is taken; `at` is an
  // index into this list.
  store.setNowList([line(10), line(11), line(11, 5), line(11, 5)])
  const { element } = mountComponent(OrderRemark, services, {
    url: `/pages_sub/order/order_remark?id=1&${choice}`,
  })
  const option = await vi.waitUntil(() => element.querySelectorAll<HTMLElement>('[role=checkbox]')[1])
  option.click()
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  expect(store.nowList.map(({ remark }) => remark)).toEqual(remarks)
})

test.each([
  [5, ['自装 x1', '修改数量']],
  [1, ['自装', undefined]],
])('of %i sets of the stock, a second tap on a method shows %j', async (_num, shown) => {
  const { services } = freshServices()
  services.store.homeConfig = { mine: { order: { assemblyMethods: { arr: ['自装'] } } } }
  services.warehouse.setGoods([{ goods_id: 1, spec_id: 11, _num }])
  const { element } = mountComponent(OrderRemark, services, {
    url: '/pages_sub/order/order_remark?type=warehouse&id=1&spec_id=11',
  })
  const option = await vi.waitUntil(() => element.querySelector<HTMLElement>('[role=checkbox]'))
  // With 5 sets the taps end in the quantity heading; with 1 there is no amount to choose, and no
  // `h3`.
  for (const _tap of [1, 2]) {
    option.click()
    await nextTick()
  }
  const texts = () => [option, element.querySelector('h3')].map((one) => one?.textContent?.trim())
  await vi.waitFor(() => expect(texts()).toEqual(shown))
})

test('without its lines, which a reload takes away, it leads back to the page that has them', async () => {
  const { services, pages } = freshServices()
  services.store.homeConfig = {}
  const { page } = mountComponent(OrderRemark, services, { url: '/pages_sub/order/order_remark?id=1' })
  // The page needs another beneath it to go back to.
  Object.assign(platform.pages, { entries: [{}, page] })
  await vi.waitFor(() => expect(pages.navigateBack).toHaveBeenCalledOnce())
})
