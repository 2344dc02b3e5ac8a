import { expect, it } from 'vitest'
import { freshServices } from '../../../../tests/support/services'
import { foldText } from './fold'
import { getShareInfo } from './sharing'

it.each([
  ['一\n二\n三', '一\n二...'],
  ['一\n二', '一\n二'],
  ['字'.repeat(36), '字'.repeat(36)],
  ['字'.repeat(37), `${'字'.repeat(36)}...`],
])('folds the text %j', (text, folded) => expect(foldText(text)).toBe(folded))

it.each([
  ['detail_image', 'image', 'first'],
  ['detail_image', 'article', 'head'],
  ['detail_video', 'video', 'poster'],
] as const)('shares a link to %s for a note of the type %s', (page, type, imageUrl) => {
  const { services } = freshServices()
  const note = { id: 7, type, image: [{ originUrl: 'first' }], imageUrl: 'head', cover: 'poster' }
  const share = () => getShareInfo(services, { page, note, link: { id: 7, type, category: 'zone' } })
  expect(share()).toBeUndefined()

  Object.assign(services.store, { shop: { shop_id: 9 } })
  expect(share()).toMatchObject({ title: '分享了一篇超赞的笔记，快点来看！', imageUrl })
  const url = encodeURIComponent(`/pages_sub/community/${page}?id=7&t=${type}&c=zone`)
  expect(share()?.path?.replace(/time=\d+/, 'time=T')).toBe(
    `/pages/index?shop_id=9&share_time=T&invite_code=&url=${url}&header=test`,
  )
})
