/*
 * Mounts the address list over prepared answers, works it by tapping rows and buttons, and checks
 * the store, the requests and the navigation. openList returns only when two rows are drawn, so a
 * test starts from a loaded list, and its own answers must give two rows as well.
 */
import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, type FreshOptions, freshServices } from '../../../tests/support/services'
import AddressList from './address_list.vue'

const place = { province: '浙江省', city: '杭州市', county: '西湖区', detail: '文三路478号' }
const home = { addr_id: 1, name: '林晓晴', phone: '13800138001', ...place, default: 1 }
/**
 * It isn't marked as the default in the list, yet the path for the default address answers with
 * it; so id 2 in the store shows that the default was asked for.
 */
const work = { addr_id: 2, name: '陈掌柜', phone: '13800138004', ...place, default: 0 }

async function openList(
  query = '',
  config: FreshOptions['config'] = {},
  answers: Answers = {},
  hasWechat = true,
) {
  const fresh = freshServices({
    token: 'test',
    config,
    answers: {
      '/api/user/address/create': { data: { addr_id: 9 } },
      '/api/user/address/list': { data: [home, work], page: { total: 2 } },
      '/api/user/address/default/info': { data: work },
      '/api/user/address/set_default': {},
      '/api/user/address/remove': {},
      ...answers,
    },
  })
  // Set before mounting, so that the list already finds the right answer when it is first drawn.
  fresh.device.hasApp.mockReturnValue(hasWechat)
  const { element } = mountComponent(AddressList, fresh.services, { url: `/pages/me/address_list?${query}` })
  await vi.waitUntil(() => element.querySelectorAll('.address-row').length === 2)
  // The whole trimmed text must match. Without such a button nothing happens, so a tap can be
  // repeated until the button is there.
  const tap = (text: string) =>
    [...element.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === text)?.click()
  // Plays a long press: the pointer stays down for 500 ms and the actions get 10 ms to appear.
  // Only the timeouts are faked, and real ones return before the test goes on.
  async function openActions(row: number) {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    element.querySelectorAll('.address-row')[row]?.dispatchEvent(new Event('pointerdown'))
    await vi.advanceTimersByTimeAsync(500)
    window.dispatchEvent(new Event('pointerup'))
    await vi.advanceTimersByTimeAsync(10)
    vi.useRealTimers()
  }
  return { ...fresh, store: fresh.services.store, element, tap, openActions }
}

// The addr_id=9 already in the address of the web page must be replaced, not doubled:
// "?addr_id=9&x=1" becomes "?x=1&addr_id=2".
it('hands the chosen address back, also to the web page that asked for it', async () => {
  const url = encodeURIComponent('https://a.cn/pay?addr_id=9&x=1')
  const { element, store, pages } = await openList(`c=1&url=${url}`)
  element.querySelectorAll<HTMLElement>('.address-row')[1]?.click()
  expect(store.address).toEqual(work)
  const src = encodeURIComponent('https://a.cn/pay?x=1&addr_id=2')
  expect(pages.redirectTo).toHaveBeenCalledWith(`/pages/home/webview?src=${src}`)
})

it('copies, marks and removes an address from the actions over its row', async () => {
  const { store, device, sent, tap, openActions } = await openList()
  await openActions(1)
  tap('复制地址')
  expect(device.copy).toHaveBeenCalledWith(
    '姓名：陈掌柜\r\n手机号：13800138004\r\n收货地址：浙江省杭州市西湖区 \r\n详细地址：文三路478号',
  )
  await openActions(1)
  tap('设为默认')
  await vi.waitUntil(() => store.address)
  expect(store.address).toMatchObject({ addr_id: 2, default: true })

  // The store must hold the address that is about to be removed; then the default one, id 2, has
  // to take its place.
  store.setAddress({ ...home, default: 1 })
  await openActions(0)
  tap('删除地址')
  // The confirmation may not be drawn yet, so the tap is repeated until the request is out.
  await vi.waitUntil(() => {
    tap('确认')
    return sent.some(({ path }) => path.endsWith('remove'))
  })
  await vi.waitUntil(() => store.address?.addr_id === 2)
})

// With c=1 the imported address, id 9 from create, becomes the held one; elsewhere the default, id
// 2, stays.
it.each([
  ['on the way to an order', 'c=1', 9],
  ['elsewhere', '', 2],
])('imports an address %s', async (_, query, held) => {
  const { store, pickers, sentTo, tap } = await openList(query, { isWeChat: true })
  await store.getAddress()
  pickers.postalAddress.mockResolvedValue({ name: '李雷', phone: '13900000001', ...place })
  tap('微信导入')
  await vi.waitFor(() => expect(sentTo('/api/user/address/create')).toHaveLength(1))
  await vi.waitFor(() => expect(store.address?.addr_id).toBe(held))
})

it("offers no import where WeChat can't be asked", async () => {
  const { element } = await openList('', { isWeChat: true }, {}, false)
  expect(element.textContent).not.toContain('微信导入')
})

// The create stores the row and then times out. The import must find it in the list by its
// contents and not send a second create.
it('finds an imported address whose answer was lost, and imports it once', async () => {
  const rows = [home, { ...home, addr_id: 3 }]
  const lost = {
    '/api/user/address/create'() {
      rows.unshift(work)
      return new HttpFailure('timeout')
    },
    '/api/user/address/list': () => ({ data: [...rows] }),
  }
  const { store, pickers, sentTo, tap } = await openList('c=1', { isWeChat: true }, lost)
  pickers.postalAddress.mockResolvedValue({ name: work.name, phone: work.phone, ...place })
  tap('微信导入')
  await vi.waitFor(() => expect(store.address?.addr_id).toBe(work.addr_id))
  expect(sentTo('/api/user/address/create')).toHaveLength(1)
})
