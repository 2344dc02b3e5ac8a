import { expect, it, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Prices from './price.vue'

const LIST = '/api/agent/goods/level_price_list'

const open = (showWaterPrint: boolean) =>
  openInShop(Prices, '/pages_sub/goods/price?shop_id=7', {
    mine: { warehouse: { showWaterPrint } },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 8, name: '林', phone: '13800001234' } },
      '/api/goods/agent/cat_list': { data: [{ catId: 3, catName: '洗护' }] },
      [LIST]: ({ params }) => ({
        data: [{ goodsId: 1, goodsName: `${params.shopId}店${params.catId ?? '全部'}` }],
      }),
    },
  })

it('returns to all categories on a pull-down, with the bar and with the list', async () => {
  const { page, element } = open(false)
  await vi.waitFor(() => expect(textsOf('[role=tab]')).toEqual(['全部', '洗护']))
  element.querySelectorAll<HTMLElement>('[role=tab]')[1]?.click()
  await vi.waitFor(() => expect(textsOf('article h3')).toEqual(['7店3']))
  emit(page, 'onPullDownRefresh')
  await vi.waitFor(() => expect(textsOf('article h3')).toEqual(['7店全部']))
  expect(textsOf('[aria-selected=true]')).toEqual(['全部'])
})

it("shows the viewer's own shop under a watermark, whichever the link names", async () => {
  open(true)
  await vi.waitFor(() => expect(textsOf('article h3')).toEqual(['8店全部']))
  expect(textsOf('.waterprint span')).toEqual(Array(12).fill('林 1234'))
})
