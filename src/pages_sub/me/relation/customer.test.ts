/*
 * Plays through the customer page and its label page with faked answers and fake timers. `open`
 * mounts one of them, and `buildAnew` mounts it again on the same services, as after the phone has
 * dropped it. The tests cover late and failed answers, lapsed logins and paging, and above all
 * saves: answers held in variables are changed between load and save, so that the requests show
 * how the user's changes are merged with what the server holds by then.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { type Answers, freshServices } from '../../../../tests/support/services'
import CustomerPage from './customer.vue'
import TagPage from './tag.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The three ids differ, so a request that takes the wrong one shows. The nickname holds "&" and
 * "=", which would add a parameter to an address if they weren't encoded.
 */
const customer = { id: 1, customer_id: 2, customer_user_id: 3, belong_type: 1, nickname: 'a&cardId=9' }
const shown = () => document.body.textContent

async function open(page: 'customer' | 'tag', query: string, answers: Answers, isWxwork = false) {
  // A test's own answers come last and so replace the common ones for the same path.
  const all: Answers = {
    '/api/customer/detail': { data: customer },
    '/api/customer/label/user/list': { data: [] },
    '/api/customer/label/enterprise/user/list': { data: [] },
    '/api/customer/label/user/recommend/list': { data: [] },
    '/api/shop/user/permissions': { data: [{ list: [{ code: 'depositStoreCard', state: 1 }] }] },
    ...answers,
  }
  const fresh = freshServices({ token: 'token', answers: all, config: { isWxwork } })
  const url = `/pages_sub/me/relation/${page}?id=7&${query}`
  const build = () => mountComponent(page === 'tag' ? TagPage : CustomerPage, fresh.services, { url })
  const { page: entry } = build()
  await pass()
  // The first page stays in the document beside the new one, so queries over the document can find
  // both.
  async function buildAnew() {
    build()
    await pass()
  }
  return { ...fresh, entry, buildAnew }
}

async function type(label: string, value: string) {
  // The last match belongs to the page that was built last, since earlier ones stay in the
  // document.
  const input = [...document.querySelectorAll<HTMLInputElement>(`input[aria-label="${label}"]`)].at(-1)
  Object.assign(input ?? {}, { value })
  input?.dispatchEvent(new Event('input'))
  await pass()
}

test('a nickname cannot name another card to deposit on', async () => {
  const { pages } = await open('customer', 'tab=storeCard', {
    '/api/store/card/user/cards': { data: [{ cardId: 5 }] },
  })
  await tapText('储值')
  await pass(1000)
  // The user is 3, the customer's customer_user_id, and the card is 5 from the list. The
  // nickname's "&" and "=" arrive as %26 and %3D, so cardId stands in the address once.
  expect(vi.mocked(pages.navigateTo).mock.calls.map(([url]) => url)).toEqual([
    '/pages_sub/storeCard/deposit?userId=3&cardId=5&whose=seller&nickname=a%26cardId%3D9',
  ])
})

test('a late answer fills no other tab', async () => {
  const late = { data: [{ act_id: 1, desc: '来过' }] }
  // The visits take 3000 ms to come. The tab is changed before that, and the wait of 4000 ms below
  // lets them arrive while the records are shown.
  await open('customer', 'tab=leida', {
    '/api/radar/action/list': () => new Promise<typeof late>((resolve) => setTimeout(resolve, 3000, late)),
    '/api/customer/interaction/list': { data: [{ content: '回访' }] },
  })
  await tapText('记录')
  await pass(4000)
  expect(shown()).toContain('回访')
  expect(shown()).not.toContain('来过')
})

test('in enterprise chat the paths differ, tasks and fans are gone, and a lapsed login is dropped', async () => {
  // Only the paths for enterprise chat are given for these loads, with the page's id 7 sent as
  // external_user_id. Code -33 from the rfm path stands for the lapsed login.
  const answers: Answers = {
    '/api/customer/detail_external': { data: customer },
    '/api/customer/label/user/list_external': { data: [] },
    '/api/customer/label/enterprise/user/list_external': { data: [] },
    '/api/customer/interaction/list_external': { data: [] },
    '/api/customer/rfm_external': { code: -33 },
    '/api/customer/order/list_external': { data: [] },
  }
  const { sent, services } = await open('customer', 'tab=record', answers, true)
  expect(shown()).not.toMatch(/任务|TA的粉丝/)
  expect(sent.find(({ path }) => path.includes('interaction'))?.params).toMatchObject({
    external_user_id: '7',
  })
  // The orders tab asks for the rfm figures, whose code -33 has to clear the token.
  await tapText('订单')
  await pass()
  expect(services.token.token).toBeFalsy()
})

test('labels that have not come cannot be saved away', async () => {
  await open('tag', 'customer_id=2', { '/api/customer/label/user/list': { code: 1, msg: '繁忙' } })
  expect(shown()).toContain('繁忙')
  // A save sends the whole label list, so one made before the customer's labels are known would
  // leave them out.
  expect(shown()).not.toContain('保存')
})

test('a customer without an account has no store cards, and is never taken for the user of that number', async () => {
  const cards = { '/api/store/card/user/cards': { data: [{ cardId: 5 }] } }
  // With customer_user_id 0 there is no user to ask for. Falling back to customer_id 2 would bring
  // the cards of whichever user has that number.
  const customerOnly = { '/api/customer/detail': { data: { ...customer, customer_user_id: 0 } } }
  const { sent } = await open('customer', 'tab=storeCard', { ...cards, ...customerOnly })
  await pass(1000)
  expect(sent.filter(({ path }) => path.includes('store/card'))).toEqual([])
})

test('a return brings the visits seen up to date, and keeps their number', async () => {
  const path = '/api/radar/action/list'
  const { entry, sentTo } = await open('customer', 'tab=leida', {
    // Answers with as many rows as are asked for, out of 40, so there is a next page to reach.
    [path]: ({ params: { page, num } }) => ({
      data: Array.from({ length: Number(num) }, (_, at) => ({ act_id: at, desc: `第${page}页` })),
      page: { total: 40 },
    }),
  })
  for (const hook of ['onReachBottom', 'onShow'] as const) {
    emit(entry, hook)
    await pass()
  }
  // After two pages of 8, the return asks once for page 1 with 16 rows. Asking for 8 would cut the
  // list the user has scrolled through.
  expect(sentTo(path).map(({ page, num }) => [page, num])).toEqual([
    ['1', '8'],
    ['2', '8'],
    ['1', '16'],
  ])
})

test('what is being written to a customer outlasts a look at another tab, and a tap on the open one loads it anew', async () => {
  const list = '/api/customer/interaction/list'
  const { sentTo } = await open('customer', 'tab=record', {
    [list]: { data: [] },
    '/api/customer/order/list': { data: [] },
    '/api/customer/rfm': {},
  })
  async function turnTo(name: string) {
    const tabs = [...document.querySelectorAll<HTMLElement>('[role=tab]')]
    tabs.find(({ textContent }) => textContent?.includes(name))?.click()
    await pass()
  }
  const text = () => document.querySelector<HTMLTextAreaElement>('textarea')
  await tapText('添加记录')
  Object.assign(text() ?? {}, { value: '下周送样品' })
  text()?.dispatchEvent(new Event('input'))
  // Three loads come about: the first on opening, one on the return from the orders, and one on
  // the tap on the tab that is already open.
  for (const name of ['订单', '记录', '记录']) await turnTo(name)
  expect(sentTo(list)).toHaveLength(3)
  await tapText('添加记录')
  expect(text()?.value).toBe('下周送样品')
})

/**
 * Builds a customer whose phone and county can vary. The region comes as three rows, titled 省, 市
 * and 区 by their place.
 */
const withFields = (phone: string, county: string) => ({
  data: {
    ...customer,
    other_field_list: [
      { title: '职业', editable: 1 },
      { title: '备用电话', editable: 1, value: phone },
      ...['浙江省', '杭州市', county].map((value, at) => {
        const title = '省市区'.charAt(at)
        return { title, value, format: 'region' }
      }),
    ],
  },
})

test('a changed field leaves the others as they are by now, also after the phone has dropped the page', async () => {
  let held = withFields('13800000001', '西湖区')
  const { buildAnew, sentTo } = await open('customer', '', {
    '/api/customer/detail': () => held,
    '/api/customer/update': {},
  })
  await tapText('编辑其它信息')
  await type('职业', '设计师')
  // Someone else changes the phone and the county while 职业 is being edited. The save must send
  // these new values beside the typed one, not those the page first loaded.
  held = withFields('13900000002', '滨江区')
  await buildAnew()
  await tapText('提交')
  expect(sentTo('/api/customer/update')).toMatchObject([
    {
      customerId: 1,
      param: [
        { title: '职业', value: '设计师' },
        { title: '备用电话', value: '13900000002' },
        { title: '省', value: '浙江省' },
        { title: '市', value: '杭州市' },
        { title: '区', value: '滨江区' },
      ],
    },
  ])
  const countDialogs = () => document.querySelectorAll('[role=dialog]').length
  await pass(1000)
  // Dialogs of the earlier builds may still be in the document, so the number is compared before
  // and after. An unchanged number shows that the saved edit isn't opened again.
  const before = countDialogs()
  await buildAnew()
  expect(countDialogs()).toBe(before)
})

test('a field that is put back to its first text after a lost answer is saved so', async () => {
  let held = withFields('13800000001', '西湖区')
  // The update fails with code -1, yet `held` then takes the new phone, as if the server had saved
  // it and only the answer was lost.
  const { sentTo } = await open('customer', '', {
    '/api/customer/detail': () => held,
    '/api/customer/update': { code: -1 },
  })
  await tapText('编辑其它信息')
  // The second phone equals the one first loaded. Compared with that alone it would pass for
  // unchanged, and the server would keep 13900000002.
  for (const phone of ['13900000002', '13800000001']) {
    await type('备用电话', phone)
    await tapText('提交')
    held = withFields(phone, '西湖区')
  }
  const phones = ['13900000002', '13800000001'].map((value) => ({ title: '备用电话', value }))
  expect(sentTo('/api/customer/update')).toMatchObject(
    phones.map((phone) => ({ param: expect.arrayContaining([expect.objectContaining(phone)]) })),
  )
})

test('saved labels keep those that the customer has got meanwhile, each once', async () => {
  const label = (label_id: number, label_name: string) => ({ label_id, label_name })
  const [old, fresh, ticked] = [label(1, '老客户'), label(2, '宝妈'), label(3, '送礼')]
  const borne = { data: [old, label(4, '待回访')] }
  const { buildAnew, sentTo } = await open('tag', 'customer_id=2', {
    '/api/customer/label/user/list': () => borne,
    '/api/customer/label/user/recommend/list': { data: [ticked] },
    '/api/customer/tag/save': {},
  })
  await tapText('移除待回访')
  await tapText('送礼')
  // 宝妈 is typed as a new name here, but gets id 2 from the server before the save. It must then go
  // out once, with that id.
  for (const name of ['宝妈', '爱喝茶']) {
    await type('添加标签', name)
    document.querySelector('input')?.dispatchEvent(new Event('blur'))
  }
  await pass()
  await buildAnew()
  // Both builds stand in the document, so the count covers the two of them.
  expect(document.querySelectorAll('[aria-pressed=true]')).toHaveLength(2)
  borne.data = [...borne.data, fresh]
  // The server now bears 1, 4 and 2. Removing 待回访 takes out 4, the tick adds 3, and 爱喝茶 goes
  // without an id because the server doesn't know it.
  await tapText('保存')
  expect(sentTo('/api/customer/tag/save')).toMatchObject([
    {
      label_list: [
        { name: '老客户', id: 1 },
        { name: '宝妈', id: 2 },
        { name: '送礼', id: 3 },
        { name: '爱喝茶' },
      ],
    },
  ])
})

test.each([1, 2])('a new label that is taken out after %i lost answers is not saved', async (tries) => {
  const borne = { data: [{ label_id: 1, label_name: '老客户' }] }
  const { sentTo } = await open('tag', 'customer_id=2', {
    '/api/customer/label/user/list': () => borne,
    '/api/customer/tag/save': { code: -1 },
  })
  await type('添加标签', '难缠')
  await tapText('保存')
  // The save did reach the server although its answer was an error, so the new label now also
  // comes back with an id.
  borne.data = [...borne.data, { label_id: 2, label_name: '难缠' }]
  if (tries > 1) await tapText('保存')
  // Two pieces after the split mean that the name is shown exactly once, not both as typed and as
  // loaded.
  expect(shown()?.split('难缠')).toHaveLength(2)
  await tapText('移除难缠')
  await tapText('保存')
  // An array in toMatchObject must have the same length, so a 难缠 left in the list would fail here.
  expect(sentTo('/api/customer/tag/save').at(-1)).toMatchObject({ label_list: [{ name: '老客户' }] })
})
