/*
 * Mounts a shop's price list with prepared answers and checks which shop and category it asks for,
 * what a pull-down resets, the watermark and the path that is shared. The list's answer repeats
 * the shop and category of its request in the goods name, so the headings on the page show what
 * was asked.
 */
import { expect, it, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import type { FreshOptions } from '../../../tests/support/services'
import { openInShop, textsOf } from '../../../tests/support/shopping'
import Prices from './price.vue'

const LIST = '/api/agent/goods/level_price_list'

const open = (showWaterPrint: boolean, more?: FreshOptions) =>
  openInShop(Prices, '/pages_sub/goods/price?shop_id=7', {
    ...more,
    mine: { warehouse: { showWaterPrint }, share: { shareId: 'gh_1' } },
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, invite_code: 'DL1' } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 8, name: '林', phone: '13800001234' } },
      '/api/goods/agent/cat_list': { data: [{ catId: 3, catName: '洗护' }] },
      // A heading of 7店3 stands for shop 7 and category 3; a request without a category gives
      // 7店全部.
      [LIST]: ({ params }) => ({
        data: [{ goodsId: 1, img: 'a.jpg', goodsName: `${params.shopId}店${params.catId ?? '全部'}` }],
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
  // The list could be reset while the bar still marked 洗护, so the selected tab is checked as well.
  expect(textsOf('[aria-selected=true]')).toEqual(['全部'])
})

it("shows the viewer's own shop under a watermark, whichever the link names", async () => {
  open(true)
  await vi.waitFor(() => expect(textsOf('article h3')).toEqual(['8店全部']))
  // Each mark joins the dealer's name with the last four digits of the phone number in the
  // dealer's record, which also names the shop 8 that replaces the 7 of the address.
  expect(textsOf('.waterprint span')).toEqual(Array(12).fill('林 1234'))
})

it('names whoever shares it as the inviter', async () => {
  const { services, element, sharing } = open(false)
  // The invite code DL1 comes with the profile, so that is awaited before anything is shared.
  await services.store.getProfile()
  await vi.waitFor(() => expect(textsOf('article h3')).toEqual(['7店全部']))
  tapIn(element, '分享')
  await vi.waitFor(() => expect(textsOf('.send')).toHaveLength(1))
  tapIn(element, '分享给微信好友')
  await vi.waitFor(() => expect(sharing.share).toHaveBeenCalled())
  expect(sharing.share.mock.lastCall?.[0].miniProgram?.path).toContain('shop_id=7&invite_code=DL1')
})

it('leads a dealer whose login has lapsed to the next one', async () => {
  const { element } = open(true, { token: undefined })
  await vi.waitFor(() => expect(element.textContent).toContain('请先登录'))
})
