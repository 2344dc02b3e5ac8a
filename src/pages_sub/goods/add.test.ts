/*
 * Mounts the form for goods, and once the one for commissions, on imitated services, and checks
 * what becomes of entries that meet another form, a reload, a colleague's change or a lost answer.
 * A reload is played by mounting the page again, on the same services or on new ones that start
 * with the storage of the old. Pages opened above the form are mostly played by writing to
 * services.goods and then emitting onShow, upon which the form takes the change up. Answers given
 * as functions read variables of the test, so changing a variable changes what the server tells
 * from then on.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { GoodsToUpdate, SpecRow } from '@/common/api/shelf/own'
import type { Services } from '@/common/services'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Add from './add.vue'
import AddCommission from './add_commission.vue'
import { copyRow, emptyRow, settleRows } from './own/specRows'

/**
 * Prices are held in hundredths: 9900 here is read as 99 in the field.
 */
const specList = [{ specId: 7, specName: '大瓶', price: 9900, stockList: [{ stockType: 'local', num: 3 }] }]
/**
 * What is passed as stored is in the phone's storage from the start, so the kept entries of one
 * start can be handed to the next.
 */
const start = (stored?: Record<string, unknown>) =>
  freshServices({
    token: 'test',
    stored,
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': { data: { goodsId: 5, catId: 2, catName: '酒水', specList } },
    },
  })
const reads = (element: Element, text: string) =>
  vi.waitFor(() => expect(element.textContent).toContain(text))
const priceOf = (element: Element) => element.querySelector<HTMLInputElement>('[aria-label=价格]')

/** With a price, and on the way to the choice of a category. */
async function fillIn(services: Services) {
  const form = mountComponent(Add, services, { url: '/pages_sub/goods/add' })
  const price = await vi.waitUntil(() => priceOf(form.element))
  // Setting the value alone tells Vue nothing; the input event does. Object.assign returns the
  // field itself, which is why the event can be sent from its result.
  Object.assign(price, { value: '19.9' }).dispatchEvent(new Event('input'))
  form.element.querySelector<HTMLElement>('[aria-label^=商品分类]')?.click()
  // The typed 19.9 has to be in the shared goods as 1990 before the tests go on, since what they
  // check later rests on it.
  expect(services.goods.createGoods.specList).toMatchObject([{ price: 1990 }])
  return form
}

// Both forms work on the one services.goods. The second has a page id of its own, and once the
// first is shown again it must bring back its own category and price, 19.9, while the other keeps
// its 99.
test("a new goods' form keeps what was filled in while another goods is edited above it", async () => {
  const { services } = start()
  const { goods } = services
  const form = await fillIn(services)
  // Plays the choice of a category on the page above; the form shows it once it is told that it is
  // visible again.
  goods.setCombinedGoods({ catId: 1, catName: '水果' })
  emit(form.page, 'onShow')
  await reads(form.element, '水果')

  const other = mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5', id: 2 })
  await reads(other.element, '酒水')
  emit(form.page, 'onShow')
  await reads(form.element, '水果')
  expect([priceOf(form.element)?.value, priceOf(other.element)?.value]).toEqual(['19.9', '99'])
})

test('a form that the phone had dropped has its entries, and the part that was filled in above it', async () => {
  const { services, kept } = start()
  await fillIn(services)
  // New services with the old storage: nothing in memory survives, as when the phone has ended the
  // app. The category is set before the form is mounted, so the form has to join it with its kept
  // price.
  const { services: next } = start(Object.fromEntries(kept))
  next.goods.setCombinedGoods({ catId: 1, catName: '水果' })
  const { element } = mountComponent(Add, next, { url: '/pages_sub/goods/add' })
  await reads(element, '水果')
  expect(priceOf(element)?.value).toBe('19.9')
})

// The server tells 3 throughout. Adding 5 gives 8, and a form opened anew must still show 8, as
// the change is kept apart from the page that was left.
test('a change of the stock outlasts a reload, unless it may have been saved', async () => {
  const { services } = start()
  const open = () => mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' }).element
  const stockOf = (element: Element) =>
    vi.waitUntil(() => element.querySelector<HTMLElement>('[aria-label^=修改库存]'))
  const form = open()
  const stock = await stockOf(form)
  stock.click()
  const amount = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('[aria-label=数量]'))
  Object.assign(amount, { value: '5' }).dispatchEvent(new Event('input'))
  tapIn(document.body, '确定')
  await reads(stock, '8')
  await reads(await stockOf(open()), '8')
  // Marks a save of this goods' stock as begun and without a known end. The 5 may then be in the
  // server's number already, and adding it again could count it twice, so the reopened form shows
  // the plain 3.
  services.payments.begin({ subject: 'stock:own:5' })
  await reads(await stockOf(open()), '3')
})

// The first form is opened and left without an entry. Had it kept the 3 as if typed, the second
// would hide the sale that brought the stock down to 2, and would hold the page back on leaving.
test('an untouched form that the phone had dropped tells what was sold meanwhile, and closes unasked', async () => {
  let num = 3
  const stockList = () => [{ stockType: 'local', num }]
  const { services, pages } = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': () => ({
        data: { goodsId: 5, specList: [{ specId: 7, price: 9900, stockList: stockList() }] },
      }),
    },
  })
  const open = () => mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' }).element
  await reads(open(), '3')
  await nextTick()
  num = 2
  const form = open()
  await vi.waitUntil(() => form.querySelector('[aria-label="修改库存 2"]'))
  expect(pages.hold).not.toHaveBeenCalled()
})

// Both cases save the same changes: one from the form still open, the other from a form mounted
// after the colleague's changes, which has to find the own ones in what was kept.
test.each(['at once', 'after a reload'])(
  'a save leaves what others have changed as it is: %s',
  async (when) => {
    const spec = (specId: number, price: number, num: number): SpecRow => ({
      specId,
      specName: `第${specId}种`,
      price,
      imageList: [],
      propertyTagList: [],
      stockList: [{ stockType: 'local', num }],
    })
    // The server's record. It is answered as a clone, so that nothing the form does to its copy
    // can reach it, and it is replaced further down to play the colleague's save.
    let held: GoodsToUpdate = {
      goodsId: 5,
      goodsName: '桂花糕',
      catId: 2,
      headImage: [{ img: 'old', type: 'HEAD' }],
      logisticsSelfTake: 1,
      specList: [spec(1, 1000, 10), spec(2, 2000, 20), spec(3, 3000, 30), spec(4, 4000, 40)],
    }
    const { services, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/user/profile': { data: { info: { user_id: 1 } } },
        '/api/home/conf': { data: { shop: { shop_id: 1 } } },
        '/api/shop/goods/getDetailToUpdate': () => ({ data: structuredClone(held) }),
        '/api/shop/goods/updateShopGoods': {},
      },
    })
    const { goods } = services
    const open = () => mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' })
    const first = open()
    const toSpecs = await vi.waitUntil(() =>
      first.element.querySelector<HTMLElement>('[aria-label^=商品规格]'),
    )
    toSpecs.click()
    // The gap skips the second spec, which is how this user deletes it. The rows are copied, so
    // that changing them leaves the shared goods alone until they are set.
    const [one, , three, four] = (goods.createGoods.specList ?? []).map(copyRow)
    if (!one || !three || !four) throw new Error('too few')
    const added = {
      ...emptyRow(),
      specName: '新品',
      _price: '5',
      stockList: [{ stockType: 'local', num: '6' }],
    }
    // In a row num is the stock as it was read and _num the change to it: three pieces fewer than
    // 30.
    three.stockList[0] = { stockType: 'local', num: 30, _num: -3 }
    goods.setCombinedGoods({
      specList: settleRows([{ ...one, _price: '11' }, three, four, added] as SpecRow[]),
    })
    // Adds an own picture behind those the form has, which lets the test see that a colleague's
    // new head picture and this addition both get through.
    goods.setCombinedGoods({
      detailImage: [...(goods.createGoods.detailImage ?? []), { img: 'mine', type: 'DETAIL' }],
    })
    emit(first.page, 'onShow')
    await nextTick()

    // The colleague changes the price, stock and commission of spec 1 and the price and stock of
    // spec 3, deletes spec 4 and adds spec 5. Spec 2 stays as it was, so this user's deletion of
    // it can stand.
    const theirs = { profitType: 1, profitValue: 300 } as const
    held = {
      ...held,
      goodsName: '桂花糕（新）',
      headImage: [{ img: 'new', type: 'HEAD' }],
      logisticsStore: 1,
      shopTplId: 8,
      specList: [{ ...spec(1, 1500, 9), ...theirs }, spec(2, 2000, 20), spec(3, 3500, 28), spec(5, 5000, 50)],
    }
    const { element } = when === 'at once' ? first : open()
    await vi.waitUntil(() => element.querySelector('[aria-label^=商品规格]'))
    tapIn(element, '确认')
    await vi.waitUntil(() => sentTo('/api/shop/goods/updateShopGoods').length)
    // What this user touched wins, the rest is the colleague's. Spec 1 takes the own price of 1100
    // over 1500, but the new commission. In the request num is the change and _num the outcome:
    // for spec 3 that is 28 - 3 = 25, not 30 - 3. Specs 2 and 4 must be absent, as toMatchObject
    // compares the length of arrays too.
    expect(sentTo('/api/shop/goods/updateShopGoods')).toMatchObject([
      {
        goodsName: '桂花糕（新）',
        detailImage: [{ img: 'new' }, { img: 'mine' }],
        logisticsStore: 1,
        shopTplId: 8,
        specList: [
          { specId: 1, price: 1100, ...theirs, stockList: [{ num: 0, _num: 9 }] },
          { specId: 3, price: 3500, stockList: [{ num: -3, _num: 25 }] },
          { specName: '新品', price: 500, stockList: [{ num: 6 }] },
          { specId: 5, price: 5000, stockList: [{ num: 0, _num: 50 }] },
        ],
      },
    ])
  },
)

// The price is raised to 129 and the answer is lost, then it is typed back to 99. That equals what
// the form first read, so a form comparing with its first reading would see nothing to save, while
// the server holds 129.
test.each(['at once', 'after a reload'])(
  'a price that is put back after an answer was lost is saved so: %s',
  async (when) => {
    const server = { price: 9900, isCutOff: false }
    const { services, pages } = freshServices({
      token: 'test',
      answers: {
        '/api/user/profile': { data: { info: { user_id: 1 } } },
        '/api/home/conf': { data: { shop: { shop_id: 1 } } },
        '/api/shop/goods/getDetailToUpdate': () =>
          server.isCutOff
            ? new HttpFailure('network')
            : {
                data: {
                  goodsId: 5,
                  goodsName: '桂花糕',
                  catId: 2,
                  headImage: [{ img: 'a', type: 'HEAD' }],
                  logisticsSelfTake: 1,
                  specList: specList.map((spec) => ({ ...spec, price: server.price })),
                },
              },
        '/api/shop/goods/updateShopGoods': ({ params }) => {
          server.price = (params.specList as SpecRow[])[0]?.price as number
          // A save of any price but 9900 arrives, yet its answer is lost and reading fails from
          // then on, so the form can't find out what became of it. The save that puts 9900 back is
          // answered normally.
          server.isCutOff = server.price !== 9900
          return server.isCutOff ? new HttpFailure('timeout') : {}
        },
      },
    })
    async function open() {
      const { element } = mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' })
      await vi.waitUntil(() => priceOf(element))
      return element
    }
    let element = await open()
    const type = (value: string) =>
      Object.assign(priceOf(element) as HTMLInputElement, { value }).dispatchEvent(new Event('input'))
    type('129')
    tapIn(element, '确认')
    await vi.waitUntil(() => server.isCutOff)
    type('99')
    server.isCutOff = false
    await nextTick()
    if (when === 'after a reload') element = await open()
    // Confirms again at each poll until the page is left, as a single tap may come while the form
    // isn't ready to save.
    await vi.waitUntil(() => {
      tapIn(element, '确认')
      return pages.navigateBack.mock.calls.length
    })
    expect(server.price).toBe(9900)
  },
)

// The server may hold the goods under the first name already. As the corrected name makes a
// different request, sending it could put a second goods on sale, so the owner has to be asked
// before.
test.each(['at once', 'after a reload'])(
  'a new goods whose name is corrected after its answer was lost is put on sale twice only if its owner says so: %s',
  async (when) => {
    const { services, feedback, sentTo } = freshServices({
      token: 'test',
      answers: {
        '/api/user/profile': { data: { info: { user_id: 1 } } },
        '/api/home/conf': { data: { shop: { shop_id: 1 } } },
        '/api/shop/goods/add': () => new HttpFailure('timeout'),
      },
    })
    // The dialogue closes without a confirmation, so a question put to the owner counts as not
    // agreed to.
    feedback.modal.mockResolvedValue(undefined)
    const first = await fillIn(services)
    // Fills in at once what the form needs besides a name, so that nothing but the lost answer can
    // stop the save.
    services.goods.setCombinedGoods({
      catId: 1,
      detailImage: [{ img: 'a', type: 'HEAD' }],
      logisticsSelfTake: 1,
      specList: settleRows([
        { ...emptyRow(), specName: '六块装', _price: '19.9', stockList: [{ stockType: 'local', num: '6' }] },
      ]),
    })
    emit(first.page, 'onShow')
    let { element } = first
    // The form is looked up through the variable at each call, so after a reload the name goes
    // into the new form and not into the one left behind.
    async function saveAs(value: string) {
      const name = await vi.waitUntil(() => element.querySelector('textarea'))
      Object.assign(name, { value }).dispatchEvent(new Event('input'))
      await nextTick()
      tapIn(element, '确认')
    }
    await saveAs('桂花榚')
    await vi.waitFor(() => expect(feedback.modal).toHaveBeenCalledTimes(1))
    await nextTick()
    if (when === 'after a reload')
      element = mountComponent(Add, services, { url: '/pages_sub/goods/add' }).element
    await vi.waitUntil(async () => {
      await saveAs('桂花糕')
      return feedback.modal.mock.calls.length === 2
    })
    // The second dialogue has to speak of the save without a result, and one request in all shows
    // that the corrected goods wasn't sent without consent.
    expect(feedback.modal.mock.lastCall?.[0].content).toContain('上一次“保存商品”没有收到结果')
    expect(sentTo('/api/shop/goods/add')).toHaveLength(1)
  },
)

test('a save whose login has lapsed leads to the next one', async () => {
  let code = 0
  const { services, pages, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': () => ({
        code,
        data: {
          goodsId: 5,
          goodsName: '桂花糕',
          catId: 2,
          headImage: [{ img: 'a', type: 'HEAD' }],
          logisticsSelfTake: 1,
          specList,
        },
      }),
    },
  })
  const { element } = mountComponent(Add, services, { url: '/pages_sub/goods/add?id=5' })
  await vi.waitUntil(() => priceOf(element))
  // The form has loaded by now, so this answer meets the reading that precedes a save. It must end
  // in the login page, with no update sent.
  code = -23
  tapIn(element, '确认')
  await vi.waitFor(() =>
    expect(pages.navigateTo).toHaveBeenCalledWith(expect.stringContaining('pages/login/index')),
  )
  expect(sentTo('/api/shop/goods/updateShopGoods')).toEqual([])
})

// Just the typed commission may be kept. Keeping the whole spec would send the price of 9900 along
// and undo the colleague's 12900.
test('a commission that was typed outlasts a reload, and brings no older price back', async () => {
  let price = 9900
  const { services, sentTo } = freshServices({
    token: 'test',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/goods/getDetailToUpdate': () => ({
        data: {
          goodsId: 5,
          specList: [{ specId: 7, specName: '大瓶', price, profitType: 0, profitValue: 500 }],
        },
      }),
      '/api/shop/goods/updateGoodsSet': {},
    },
  })
  async function open() {
    const { element } = mountComponent(AddCommission, services, {
      url: '/pages_sub/goods/add_commission?id=5',
    })
    const ratio = await vi.waitUntil(() => element.querySelector('input'))
    return { element, ratio }
  }
  const { ratio } = await open()
  Object.assign(ratio, { value: '12.5' }).dispatchEvent(new Event('input'))
  await nextTick()
  price = 12_900
  const after = await open()
  expect(after.ratio.value).toBe('12.5')
  tapIn(after.element, '确认')
  await vi.waitFor(() => expect(sentTo('/api/shop/goods/updateGoodsSet')).toHaveLength(1))
  // The ratio is sent in hundredths, 12.5 as 1250, next to the price read last.
  expect(sentTo('/api/shop/goods/updateGoodsSet')).toMatchObject([
    { specSet: [{ specId: 7, price: 12_900, profitValue: 1250 }] },
  ])
})
