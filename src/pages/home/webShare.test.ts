import { expect, test } from 'vitest'
import type { UserProfile } from '@/common/api/account'
import type { ShopRecord } from '@/common/api/shop'
import { OPEN_ID } from '@/common/navigator/placeholders'
import { freshServices } from '../../../tests/support/services'
import { readMessage, toShareCard } from './webShare'

function share(address: string, texts: string[] = []) {
  const { services } = freshServices()
  services.store.setVal({ key: 'shop', val: { cover: 'cover.png', share_title: '好店' } as ShopRecord })
  services.store.changUserInfo({ info: { user_id: 1, invite_code: 'AB12' } } as UserProfile)
  const card = toShareCard(services, address, readMessage(texts))
  const [, url = '', code] = /^\/pages\/index\?url=(.*)&invite_code=(.*)$/.exec(card.path ?? '') ?? []
  const [, src = ''] = /^\/pages\/home\/webview\?src=(.*)$/.exec(decodeURIComponent(url)) ?? []
  return { ...card, path: decodeURIComponent(src), code }
}

test('a page that says nothing is shared as the shop shares', () => {
  expect(share('https://a.cn/?x=1&y=2', ['no record'])).toEqual({
    title: '好店',
    imageUrl: 'cover.png',
    path: 'https://a.cn/?x=1&y=2',
    code: 'AB12',
  })
})

test("a page's own card carries no id of the sharer", () => {
  const obj = { title: '测一测', path: 'https://a.cn/result?uid=sharer&r=9' }
  const card = share(`https://a.cn/?uid=${OPEN_ID}`, ['{}', JSON.stringify({ type: 'share', obj })])
  expect(card).toMatchObject({ title: '测一测', imageUrl: 'cover.png' })
  expect(card.path).toBe(`https://a.cn/result?r=9&uid=${OPEN_ID}`)
})
