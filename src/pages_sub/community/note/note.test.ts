/*
 * Covers what the pages of a note do around its text: folding it, vanishing after a deletion
 * elsewhere, sharing it and selling its goods. Pages and components are mounted on fresh services
 * with canned answers, and the share card is built directly from a note.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { platform } from '@/platform'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { openInShop, textsOf } from '../../../../tests/support/shopping'
import Detail from '../detail_image.vue'
import LinkedGoods from './component/linkedGoods.vue'
import { foldText } from './fold'
import { getShareInfo } from './sharing'

it.each([
  ['一\n二\n三', '一\n二...'],
  ['一\n二', '一\n二'],
  ['字'.repeat(36), '字'.repeat(36)],
  ['字'.repeat(37), `${'字'.repeat(36)}...`],
])('folds the text %j', (text, folded) => expect(foldText(text)).toBe(folded))

it('a note that is deleted on another page is gone', async () => {
  openInShop(Detail, '/pages_sub/community/detail_image?id=7&t=image&c=zone', {
    answers: { '/api/moment/note/detail': { data: { id: 7, type: 'image', title: '开箱' } } },
  })
  await vi.waitFor(() => expect(textsOf('h1')).toEqual(['开箱']))
  // Another note's id must leave this page alone.
  platform.events.emit('noteDeleted', 8)
  await nextTick()
  expect(textsOf('h1')).toEqual(['开箱'])
  // The id arrives as text while the note was loaded with a number, and both must count as the
  // same.
  platform.events.emit('noteDeleted', '7')
  await nextTick()
  expect(textsOf('h1')).toEqual([])
})

it.each([
  ['detail_image', 'image', 'first'],
  ['detail_image', 'article', 'head'],
  ['detail_video', 'video', 'poster'],
] as const)('shares a link to %s for a note of the type %s', (page, type, imageUrl) => {
  const { services } = freshServices()
  // All three candidates for the cover are present, so each row shows which one wins: the first
  // picture, the head image for an article, or the poster of a video.
  const note = { id: 7, type, image: [{ originUrl: 'first' }], imageUrl: 'head', cover: 'poster' }
  const share = () => getShareInfo(services, { page, note, link: { id: 7, type, category: 'zone' } })
  // The store has no shop yet, and without one there is no card.
  expect(share()).toBeUndefined()

  Object.assign(services.store, { shop: { shop_id: 9 } })
  expect(share()).toMatchObject({ title: '分享了一篇超赞的笔记，快点来看！', imageUrl })
  // The note's address travels as one parameter of the index page, so its own `?` and `&` have to
  // be encoded.
  const url = encodeURIComponent(`/pages_sub/community/${page}?id=7&t=${type}&c=zone`)
  // The share time differs from run to run and is replaced by a fixed letter before comparing.
  expect(share()?.path?.replace(/time=\d+/, 'time=T')).toBe(
    `/pages/index?shop_id=9&share_time=T&invite_code=&url=${url}&header=test`,
  )
})

it("sells a note's goods in the shop of its reader, and not in that of its author", async () => {
  const { services, pages, sentTo } = freshServices({ token: 'token' })
  // The goods name shop 4, and neither the address nor the request below may carry it.
  const list = [{ goodsId: 5, shopId: 4, title: '茶' }]
  const { element } = mountComponent(LinkedGoods, services, { props: { list } })
  element.querySelector<HTMLElement>('.about')?.click()
  expect(pages.navigateTo.mock.calls).toEqual([['/pages/goods/detail?goods_id=5']])
  element.querySelector<HTMLElement>('.cart')?.click()
  await vi.waitFor(() => expect(sentTo('/api/goods/detail')).toEqual([{ goods_id: '5' }]))
})
