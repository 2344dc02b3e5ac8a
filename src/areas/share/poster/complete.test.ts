/*
 * Checks that completeData lends the page's picture and title only to a poster with nothing of its
 * own to show, while the link is added in these three cases alike.
 */
import { expect, it } from 'vitest'
import { completeData } from './complete'

const info = { title: '小满的店', imageUrl: 'shop', path: '/pages/index?shop_id=1' }

it.each([
  ['a poster that shows nothing', { bgimg: [{ url: '' }] }, { cover: 'shop', title: '小满的店' }],
  ['one with a cover', { cover: 'goods' }, { cover: 'goods' }],
  ['one with a background', { bgimg: [{ url: 'ground' }] }, {}],
])('%s', (_, data, shown) => {
  const link = 'https://m.example/#/pages/index?shop_id=1'
  expect(completeData(data, info, 'https://m.example/')).toEqual({ ...data, ...shown, link })
})
