/*
 * Picks one goods for a live room, lets the server refuse it with one of two codes, and checks
 * which way the page then goes.
 */
import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { tapIn } from '../../../tests/support/hands'
import { openInShop } from '../../../tests/support/shopping'
import Customize from './customize.vue'

it.each([
  ['goes back, which shows what was added', 7, 'navigateBack'],
  ['stays with the choice for the login', -23, 'navigateTo'],
] as const)('after a refusal it %s', async (_, code, way) => {
  const { element } = openInShop(Customize, '/pages_sub/live/customize?roomId=5', {
    answers: {
      '/api/goods/list/search': { data: [{ goods_id: 1, goods_name: '茶' }] },
      '/api/live/addRoomGoodsBatch': { code, msg: '' },
    },
  })
  await vi.waitFor(() => expect(element.textContent).toContain('茶'))
  element.querySelector<HTMLElement>('.goods')?.click()
  tapIn(element, '确定')
  await vi.waitFor(() => expect(platform.pages[way]).toHaveBeenCalledOnce())
  // The comparison gives 1 for code 7 and 0 for code -23, so the login case also proves that the
  // page with its choice was not left.
  expect(platform.pages.navigateBack).toHaveBeenCalledTimes(Number(way === 'navigateBack'))
})
