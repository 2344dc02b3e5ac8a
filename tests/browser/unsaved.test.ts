/*
 * Checks in a browser that leaving a form with unsent entries asks first, and that a save which
 * hangs can still be abandoned. The table of pages drives one test. Each page is first opened and
 * left untouched, which must raise no question, then opened again, filled through its own `enter`
 * and left by the back key. Staying must keep the entries through a reload, and leaving must close
 * the page.
 */
import { type App, expect, test } from './app'
import { backKey, fill, glimpses, leaves, press, push, reads, sentTo, tap } from './hands'
import type { Visitor } from './phone'

const manager = { company: 'agent', user: 3004 } as const
const isAsked = `document.body.innerText.includes('本页内容尚未提交')`

interface Work {
  address: string
  visitor: Visitor
  ready: string
  enter(app: App): Promise<unknown>
  /** What stands there still after a reload. */
  left: string
}

/**
 * Returns the step instead of doing it, so that the table can hold it and the test can run it
 * later with its own app.
 */
const typed = (name: string) => (app: App) => app.page.getByRole('textbox', { name }).first().fill('桂花糕')

const work: Work[] = [
  {
    address: '/pages_third/freight/add?id=100201&ltype=EXPRESS',
    visitor: { company: 'mall', user: 1004 },
    ready: '运费规则1',
    // The awaited text says that the fee counts only once the template is saved, so this 保存 still
    // leaves the page with something unsent.
    async enter(app) {
      await app.page
        .getByRole('button', { name: /^运费设置/ })
        .first()
        .click()
      await fill(app, '运费金额', '3')
      await press(app, '保存')
      await reads(app, '保存模板后生效')
    },
    left: '内3元',
  },
  {
    address: '/pages_sub/goods/add?id=30000',
    visitor: manager,
    ready: '商品形态',
    enter: typed('商品名称'),
    left: '桂花糕',
  },
  {
    address: '/pages_third/goods/stock_transfer_add',
    visitor: manager,
    ready: '出库门店',
    async enter(app) {
      await tap(app, '请选择')
      await tap(app, '滨江店')
      await press(app, '确定')
      await press(app, '选择商品')
      await app.page.locator('.sheet-row').first().click()
      await app.page.locator('.spec-table input').first().fill('2')
      await press(app, '确定')
      await press(app, '提交')
      // The chooser has to be gone first, or the back step could meet it instead of the form.
      await app.page.locator('.category-frame').waitFor({ state: 'detached' })
    },
    left: '共 2 件',
  },
  {
    address: '/pages_sub/comment/writing?order_id=100004&remark_state=0',
    visitor: { company: 'mall', user: 'main' },
    ready: '商品评分',
    enter: typed('评价内容'),
    left: '桂花糕',
  },
]

test.for(work)(
  '$address asks before back loses what was entered, and nothing else',
  async (given, { app }) => {
    const { address, visitor, ready, enter, left } = given
    // '/pages_sub/goods/add?id=30000' becomes 'pages_sub/goods/add'.
    const route = address.replace(/^\/|\?.*/g, '')
    // `innerText` leaves out what a textarea holds, so values are compared as well.
    const shown = `[...document.querySelectorAll('textarea')].some(({ value }) => value === '${left}') ||
    document.body.innerText.includes('${left}')`
    async function open() {
      await push(app, address)
      await reads(app, ready)
    }
    await app.open('/pages/index?name=me', visitor)
    await reads(app, '我的')
    await open()
    await press(app, '返回')
    await leaves(app, route)

    await open()
    await enter(app)
    await backKey(app)
    await glimpses(app, isAsked)
    await press(app, '取消')
    await app.page.reload()
    // Going back before the entries are restored could find nothing to lose, and no question would
    // come.
    await app.page.waitForFunction(shown)
    await press(app, '返回')
    await reads(app, '本页内容尚未提交')
    await press(app, '离开')
    await leaves(app, route)
  },
)

test('whoever saves on a line that hangs can still leave, and nothing is sent', async ({ app }) => {
  await app.open('/pages_sub/live/notice?id=3', { company: 'live', user: 6004 })
  await press(app, '编辑')
  await fill(app, '直播间名称', '今晚上新')
  // A handler that neither answers nor continues keeps the request pending for good.
  await app.page.route('**/api/live/preacquaint/detail*', () => {})
  await press(app, '保存')
  await app.page.locator('.system.mask').waitFor()
  await backKey(app)
  const top = `document.elementFromPoint(innerWidth / 2, innerHeight / 2)`
  // The mask is still in the document, so its presence alone proves little. The question must also
  // be on top in the middle of the screen, where it can be tapped.
  await glimpses(app, `!!document.querySelector('.system.mask') && !!${top}.closest('.phone-layer')`)
  await press(app, '离开')
  await leaves(app, 'pages_sub/live/start_play')
  expect(await sentTo(app, '/api/live/preacquaint/update')).toEqual([])
})
