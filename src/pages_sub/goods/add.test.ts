import { expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Add from './add.vue'

test("a new goods' form keeps what was filled in while another goods is edited above it", async () => {
  const specList = [{ specId: 7, specName: '大瓶', price: 9900, stockList: [{ stockType: 'local', num: 3 }] }]
  const { services } = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': { data: { goodsId: 5, catId: 2, catName: '酒水', specList } },
    },
  })
  const { goods } = services
  const form = mountComponent(Add, services, { url: '/pages_sub/goods/add' })
  const reads = (element: Element, text: string) =>
    vi.waitFor(() => expect(element.textContent).toContain(text))
  const priceOf = (element: Element) => element.querySelector<HTMLInputElement>('[aria-label=价格]')
  const price = await vi.waitUntil(() => priceOf(form.element))
  Object.assign(price, { value: '19.9' }).dispatchEvent(new Event('input'))

  form.element.querySelector<HTMLElement>('[aria-label^=商品分类]')?.click()
  expect(goods.createGoods.specList).toMatchObject([{ price: 1990 }])
  goods.setCombinedGoods({ catId: 1, catName: '水果' })
  emit(form.page, 'onShow')
  await reads(form.element, '水果')

  const other = mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' })
  await reads(other.element, '酒水')
  emit(form.page, 'onShow')
  await reads(form.element, '水果')
  expect([priceOf(form.element)?.value, priceOf(other.element)?.value]).toEqual(['19.9', '99'])
})
