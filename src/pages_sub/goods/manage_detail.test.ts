/*
 * Runs the goods detail page against a simulated server to pin down how typed prices and stocks
 * survive failures, reloads and sales by others. Stock is sent as a difference, so a repeated save
 * could add it twice; several tests therefore let the server change its stock or lose an answer
 * between saves. Inputs are read in page order: for each spec the price, if it may be changed,
 * then the stock.
 */
import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { openInShop } from '../../../tests/support/shopping'
import Detail from './manage_detail.vue'

const UPDATE = '/api/shop/goods/update'

it('shows a price as a text to who may not change it', async () => {
  const { element } = openInShop(Detail, '/pages_sub/goods/manage_detail?action=modify&id=3', {
    answers: {
      '/api/shop/goods/detail': { data: { goodsId: 3, specs: [{ specId: 1, price: 1000, nAvailable: 4 }] } },
    },
  })
  await vi.waitFor(() => expect(element.querySelector('form')?.textContent).toMatch(/售价\s*10/))
  // The only input is the stock; the price of 1000 fen is shown as 10 in the text.
  expect([...element.querySelectorAll('input')].map(({ value }) => value)).toEqual(['4'])
  expect(element.textContent).not.toContain('批量设置利润')
})

it('adds a stock once when the answer is lost, and keeps the price that was typed', async () => {
  let held = 10
  let isLost = true
  const { element, services, sentTo } = openInShop(
    Detail,
    '/pages_sub/goods/manage_detail?action=modify&id=3',
    {
      answers: {
        '/api/shop/goods/detail': () => ({
          data: { goodsId: 3, specs: [{ specId: 1, price: 1000, nAvailable: held }] },
        }),
        [UPDATE]: ({ params }) => {
          const [spec] = params.specs as { nStock?: number }[]
          // The stock is added before the answer fails, so the server has booked what the page
          // believes may be lost.
          held += spec?.nStock ?? 0
          const answer = isLost ? new HttpFailure('timeout') : {}
          isLost = false
          return answer
        },
      },
    },
  )
  // `modify_price` is what turns the price into an input, hence two inputs for one spec.
  services.store.shop = { shop_id: 9, my_shop: { shop_id: 9, config: { modify_price: 1 } } }
  const inputs = () => [...element.querySelectorAll('input')]
  await vi.waitFor(() => expect(inputs().map(({ value }) => value)).toEqual(['10', '10']))
  // Price 12 and stock 15; over a stock of 10 that is a difference of 5.
  for (const [at, text] of ['12', '15'].entries()) {
    const input = inputs()[at] ?? expect.unreachable()
    input.value = text
    input.dispatchEvent(new Event('input'))
  }
  tapIn(element, '保存')
  // Held stock reaches 15 exactly once, and by then the detail has been requested three times.
  await vi.waitFor(() => expect([held, sentTo('/api/shop/goods/detail').length]).toEqual([15, 3]))
  await vi.waitFor(() => expect(inputs().map(({ value }) => value)).toEqual(['12', '15']))
  // Taps again on each try until a second update goes out.
  await vi.waitFor(() => {
    tapIn(element, '保存')
    expect(sentTo(UPDATE)).toHaveLength(2)
  })
  // The second update repeats the price of 1200 but adds no stock: the typed 15 now equals what
  // the server holds.
  expect([held, sentTo(UPDATE)[1]]).toMatchObject([15, { specs: [{ price: 1200 }] }])
})

it('saves a price that was put back after an answer was lost, and shows the stock that was saved', async () => {
  // `isCutOff` makes the detail request fail too, so the page can't learn what became of its save.
  const server = { price: 1000, nAvailable: 10, isCutOff: false }
  const url = '/pages_sub/goods/manage_detail?action=modify&id=3'
  const { element, services, feedback } = openInShop(Detail, url, {
    answers: {
      '/api/shop/goods/detail': () =>
        server.isCutOff
          ? new HttpFailure('network')
          : { data: { goodsId: 3, specs: [{ specId: 1, ...server }] } },
      [UPDATE]: ({ params }) => {
        const [spec] = params.specs as { price: number; nStock?: number }[]
        server.price = spec?.price ?? 0
        server.nAvailable += spec?.nStock ?? 0
        // The first save sends 1200 and cuts the connection; a later one that sends 1000 goes
        // through.
        server.isCutOff = server.price !== 1000
        return server.isCutOff ? new HttpFailure('timeout') : {}
      },
    },
  })
  services.store.shop = { shop_id: 9, my_shop: { shop_id: 9, config: { modify_price: 1 } } }
  const inputs = () => [...element.querySelectorAll('input')]
  const shows = (...texts: string[]) =>
    vi.waitFor(() => expect(inputs().map(({ value }) => value)).toEqual(texts))
  // Fills every input in order; one without a text is emptied.
  const type = (...texts: string[]) =>
    inputs().forEach((input, at) => {
      input.value = texts[at] ?? ''
      input.dispatchEvent(new Event('input'))
    })
  await shows('10', '10')
  type('12', '15')
  tapIn(element, '保存')
  // The modal shows that the failed save has been handled before the fields are changed again.
  await vi.waitFor(() => expect(feedback.modal).toHaveBeenCalled())
  // Puts back both values as they were first loaded, though the server now holds 1200 and 15.
  type('10', '10')
  server.isCutOff = false
  // With the connection back, saving first shows the current stock and asks for a check.
  await vi.waitFor(() => {
    tapIn(element, '保存')
    expect(feedback.toast.mock.calls.at(-1)?.[0]).toBe('已显示当前库存，请核对后再保存')
  })
  // The price that was put back stays, while the typed stock gives way to the saved 15.
  await shows('10', '15')
  tapIn(element, '保存')
  // The price must be sent although it equals the one first loaded; otherwise the server would
  // stay at 1200. The stock stays at 15, so no difference was added.
  await vi.waitFor(() => expect(server).toMatchObject({ price: 1000, nAvailable: 15 }))
})

it('saves the stock that was typed, or shows the one of by now', async () => {
  let [price, nAvailable] = [1000, 10]
  // While set, it is the answer to the detail request in place of the goods.
  let failure: object | undefined
  const { element, page, pages, services, sentTo, feedback } = openInShop(
    Detail,
    '/pages_sub/goods/manage_detail?action=modify&id=3',
    {
      answers: {
        '/api/shop/goods/detail': () =>
          failure ?? { data: { goodsId: 3, specs: [1, 2].map((specId) => ({ specId, price, nAvailable })) } },
        [UPDATE]: {},
      },
    },
  )
  // Without `modify_price` the two inputs are the stocks of the two specs.
  services.store.shop = { shop_id: 9, my_shop: { shop_id: 9 } }
  const inputs = () => [...element.querySelectorAll('input')]
  const shows = (...texts: string[]) =>
    vi.waitFor(() => expect(inputs().map(({ value }) => value)).toEqual(texts))
  // Types into the first input only, saves, and waits for the last toast.
  async function saveAs(text: string, toast: string) {
    const [input = expect.unreachable()] = inputs()
    input.value = text
    input.dispatchEvent(new Event('input'))
    tapIn(element, '保存')
    await vi.waitFor(() => expect(feedback.toast.mock.calls.at(-1)?.[0]).toBe(toast))
  }

  await shows('10', '10')
  // A save fails when the detail can't be read, and the typed 12 stays.
  failure = { code: 500, msg: '系统繁忙' }
  await saveAs('12', '系统繁忙')
  await shows('12', '10')
  // This code leads to the login prompt and to another page.
  failure = { code: -23 }
  await saveAs('12', '请先登录')
  await vi.waitFor(() => expect(pages.navigateTo).toHaveBeenCalledOnce())
  failure = undefined
  // A new token and the page's return to view let it load again, still with 12 typed.
  services.token.set('next')
  emit(page, 'onShow')
  await vi.waitFor(() => expect(element.textContent).not.toContain('更新失败'))
  await shows('12', '10')
  // Others have taken 3, so 12 is no longer based on the real stock: both inputs go to 7 and
  // nothing is sent.
  nAvailable = 7
  await saveAs('12', '已显示当前库存，请核对后再保存')
  await shows('7', '7')
  expect(sentTo(UPDATE)).toEqual([])
  ;[price, nAvailable] = [1100, 4]
  // The typed 4 is what the server holds by now, so no `nStock` goes out for it, nor for the
  // untouched second spec. The price sent is the current 1100, not the 1000 from the first load.
  await saveAs('4', '已保存')
  expect(sentTo(UPDATE)).toMatchObject([{ specs: [1, 2].map((specId) => ({ specId, price: 1100 })) }])
  expect(JSON.stringify(sentTo(UPDATE))).not.toContain('nStock')
})

it('shows owners the goods of their own shop, while they are in another one', async () => {
  const { services, sentTo } = openInShop(Detail, '/pages_sub/goods/manage_detail?action=modify&id=3', {
    answers: { '/api/shop/goods/detail': { data: { goodsId: 3, specs: [] } } },
  })
  // The user is visiting shop 9, but the request must name their own shop, 5.
  services.store.shop = { shop_id: 9, my_shop: { shop_id: 5 } }
  await vi.waitFor(() => expect(sentTo('/api/shop/goods/detail')).toMatchObject([{ shopId: '5' }]))
})

it('keeps what was typed over a reload, but for a stock from which others have sold', async () => {
  let nAvailable = 10
  const url = '/pages_sub/goods/manage_detail?action=modify&id=3'
  const { element, services } = openInShop(Detail, url, {
    answers: {
      '/api/shop/goods/detail': () => ({
        data: { goodsId: 3, specs: [1, 2].map((specId) => ({ specId, price: 1000, nAvailable })) },
      }),
    },
  })
  services.store.shop = { shop_id: 9, my_shop: { shop_id: 9, config: { modify_price: 1 } } }
  // Mounts the page anew with the same services, so whatever reappears was kept outside the
  // component.
  const reload = () => mountComponent(Detail, services, { url }).element
  const inputs = (page: Element) => [...page.querySelectorAll('input')]
  const shows = (page: Element, ...texts: string[]) =>
    vi.waitFor(() => expect(inputs(page).map(({ value }) => value)).toEqual(texts))

  await shows(element, '10', '10', '10', '10')
  async function type(page: Element, ...texts: string[]) {
    for (const [at, text] of texts.entries()) {
      const input = inputs(page)[at] ?? expect.unreachable()
      input.value = text
      input.dispatchEvent(new Event('input'))
    }
    await shows(page, ...texts)
  }
  // Changes the price of the first spec and the stock of the second.
  await type(element, '12', '10', '10', '15')
  await shows(reload(), '12', '10', '10', '15')
  // The typed 15 was meant over a stock of 10; with 8 left it is dropped, while the price of 12 is
  // kept.
  nAvailable = 8
  const page = reload()
  await shows(page, '12', '8', '10', '8')
  await type(page, '12', '8', '10', '15')
  // Once something has begun under this subject, a typed stock isn't restored even though the
  // server's is still 8; the price is.
  services.payments.begin({ subject: 'stock:modify:3' })
  await shows(reload(), '12', '8', '10', '8')
})
