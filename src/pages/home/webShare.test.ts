import { expect, test } from 'vitest'
import type { UserProfile } from '@/common/api/account'
import type { ShopRecord } from '@/common/api/shop'
import { parse_url } from '@/common/method/url'
import { OPEN_ID } from '@/common/navigator/placeholders'
import { freshServices } from '../../../tests/support/services'
import { readMessage, toShareCard } from './webShare'

function share(address: string, texts: string[] = []) {
  const { services } = freshServices()
  const shop: ShopRecord = { shop_id: 5, cover: 'cover.png', share_title: '好店' }
  services.store.setVal({ key: 'shop', val: shop })
  services.store.changUserInfo({ info: { user_id: 1, invite_code: 'AB12' } } as UserProfile)
  const card = toShareCard(services, address, readMessage(texts))
  const { url, ...sharer } = parse_url(card.path)
  return { ...card, path: parse_url(url).src, sharer }
}

test('a page that says nothing is shared as the shop shares', () => {
  expect(share('https://a.cn/?x=1&y=2', ['no record'])).toEqual({
    title: '好店',
    imageUrl: 'cover.png',
    path: 'https://a.cn/?x=1&y=2',
    sharer: { shop_id: '5', invite_code: 'AB12', header: 'test' },
  })
})

test("a page's own card carries no id of the sharer", () => {
  const obj = { title: '测一测', path: 'https://a.cn/result?uid=sharer&r=9' }
  const card = share(`https://a.cn/?uid=${OPEN_ID}`, ['{}', JSON.stringify({ type: 'share', obj })])
  expect(card).toMatchObject({ title: '测一测', imageUrl: 'cover.png' })
  expect(card.path).toBe(`https://a.cn/result?r=9&uid=${OPEN_ID}`)
})
