/*
 * Opens the chat page over a fake chat and checks what it is handed: the phone, the visitor, the
 * goods and the function that converts links. The second test covers a phone passed on from an
 * order before the page opens.
 */
import { expect, test, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Qiyu from './qiyu.vue'

/**
 * Encodes as the page expects it: '&' becomes %26 and then %2526, so reading the query once does
 * not yet yield a bare '&'.
 */
const twice = (text: string) => encodeURIComponent(encodeURIComponent(text))

test('hands the user and the goods to the chat, and leads its goods links into the app', async () => {
  const { services, chat } = freshServices({
    token: 't',
    config: { settings: { consoleUrl: 'https://c.cn/', chatGoodsPicture: 'default.png' } as never },
    answers: { '/api/goods/detail': { data: { head: [{ pic_thumb: 'a.png' }] } } },
  })
  services.store.shop = { shop_id: 1, phone: '0571-88886666' }
  mountComponent(Qiyu, services, {
    url: `/pages_plugins/kefu/qiyu?openid=7&nickName=${twice('小明&')}&goods_id=12&note=${twice('商品名称:茶')}`,
  })
  expect(chat.open).toHaveBeenCalledOnce()
  expect(chat.setup.mock.calls[0]?.[0].phone).toBe('0571-88886666')
  // The entries are matched by position: name, mobile, picture, account. The address has no mobile
  // or picture, hence the two empty values.
  expect(chat.setVisitor.mock.calls[0]?.[0]).toMatchObject({
    userId: '7',
    data: [{ value: '小明&' }, { value: '' }, { value: '' }, { href: 'https://c.cn/#/user/detail?id=7' }],
  })
  // The goods follow later than the visitor, as their picture comes from a request. 'a.png' from
  // that answer is preferred to the configured default.
  await vi.waitFor(() => expect(chat.setGoods).toHaveBeenCalledOnce())
  expect(chat.setGoods.mock.calls[0]?.[0]).toMatchObject({
    desc: '商品名称:茶',
    picture: 'a.png',
    url: 'https://c.cn/#/goods/detail?id=12',
  })
  // Takes the function that the page registered and calls it directly: a goods link of the console
  // becomes an address in the app, and a foreign one stays as it is.
  const toAddress = chat.onLink.mock.calls[0]?.[0]
  expect(toAddress?.('https://c.cn/#/goods/detail?id=123')).toBe('/pages/goods/detail?goods_id=123')
  expect(toAddress?.('https://a.cn')).toBe('https://a.cn')
})

test("names the phone of the order's seller, which may be another shop's", () => {
  const { services, chat } = freshServices()
  services.store.homeConfig = { mine: { kefu: '/pages_plugins/kefu/qiyu' } }
  services.store.shop = { shop_id: 1, phone: '0571-88886666' }
  services.goKefuForApp(JSON.stringify({ _phone: '020-12345678' }))
  // The seller's phone holds for one opening only. The second mount, without a new call, goes back
  // to the shop's own.
  for (const phone of ['020-12345678', '0571-88886666']) {
    mountComponent(Qiyu, services, { url: '/pages_plugins/kefu/qiyu' })
    expect(chat.setup.mock.lastCall?.[0].phone).toBe(phone)
  }
})
