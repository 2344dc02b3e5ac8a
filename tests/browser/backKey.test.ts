/*
 * Checks what the back key leaves on the screen, one touch after another. Each road walks to some
 * place in the app and lists what must show after every touch; the loop at the end makes one test
 * of each. SHOWN boils the screen down to a line, such as 'pages/goods/detail kept', that is
 * compared with the list. A touch is made only after the line for the one before has been seen.
 */
import { type App, test } from './app'
import { buyShown, chooseWay } from './buying'
import { backKey, glimpses, press, push, reads, showCode, tap, uploadTo } from './hands'
import { logInByCode } from './loggingIn'

/**
 * The page on top, with a plus for each dialog over it, and "kept" once the app has brought the browser back to its
 * newest entry. Until then, another touch of the key would be taken for the same one.
 */
const SHOWN = `(() => {
  const top = [...document.querySelectorAll('[data-route]:not(.covered)')].at(-1)
  const dialogs = [...document.querySelectorAll('[aria-modal=true]')].filter((one) => one.checkVisibility())
  const isKept = history.state?.place === history.length
  return top && top.dataset.route + '+'.repeat(dialogs.length) + (isKept ? ' kept' : '')
})()`

/**
 * Opens home with another page to go on to, so that home lies below it and is what the last touch
 * uncovers. The address is encoded whole: its own ? and = would otherwise mix with those of the
 * outer query.
 */
const overHome = (address: string) => `/pages/index?url=${encodeURIComponent(address)}`

interface Road {
  /**
   * Has to end with the last layer really on the screen, which is why each walk closes with a
   * wait; a touch that came too early would meet a different stack.
   */
  walk(app: App): Promise<unknown>
  /** What each touch of the back key then leaves on the screen. */
  shows: string[]
}

const ROADS: Record<string, Road> = {
  'a sheet, and then its page': {
    // The first touch takes away just the sheet, so the goods' page is expected without a plus;
    // the second leads home.
    async walk(app) {
      await app.open(overHome('/pages/goods/detail?goods_id=10100'), { user: 'main' })
      await press(app, '加入购物车')
      await reads(app, '选择规格')
    },
    shows: ['pages/goods/detail kept', 'pages/index'],
  },
  'a picture, and then its page, which was loaded anew': {
    // The reload wipes the app's memory but not the browser's history, and the picture opened
    // afterwards must still close before its page does.
    async walk(app) {
      await app.open(overHome('/pages/goods/detail?goods_id=10160'), { user: 'main' })
      await reads(app, '立即购买')
      await app.page.reload()
      await press(app, '查看大图')
      await app.page.getByLabel('查看图片').waitFor()
    },
    shows: ['pages/goods/detail kept', 'pages/index'],
  },
  'a question over scanned codes, and never the codes': {
    // Ten touches are expected: each odd one raises the question and each even one puts it away.
    // The page with the scanned codes is never left, and the record list below it never shows.
    async walk(app) {
      await app.open('/pages_sub/goods/inventory_record', { company: 'agent', user: 3004 })
      await press(app, '新建盘点')
      await press(app, '扫码盘点')
      await showCode(app, 'B300000N1')
      await reads(app, '盘盈：6')
      await press(app, '确定')
      await reads(app, '已盘(1)')
    },
    shows: Array(5).fill(['pages_third/goods/inventory+ kept', 'pages_third/goods/inventory kept']).flat(),
  },
  'an attachment, but not its form, with which the app has opened': {
    // The form is opened directly, with nothing of the app below. The first touch leaves the
    // attachment page; the next three raise, close and raise the question over the form, which
    // stays.
    async walk(app) {
      const claim = '/pages_third/form/layout?formId=1003&recordId=100302'
      await app.open(claim, { company: 'admin', user: 'main' })
      await app.page.locator('[data-field="invoices"]').getByText('上传附件').click()
      await press(app, '添加')
      await uploadTo(app, '上传图片')
      await app.page.locator('[data-route$=attach]').getByRole('listitem').waitFor()
    },
    shows: ['', '+', '', '+'].map((dialog) => `pages_third/form/layout${dialog} kept`),
  },
  'a payment, its order, and its goods': {
    // The checkout isn't among the pages expected: from the order the next touch goes straight to
    // the goods, so an order that was already sent can't be sent again from there.
    async walk(app) {
      await app.open(overHome('/pages/goods/detail?goods_id=10160'), { user: 'main' })
      await buyShown(app, '400g×3把')
      await tap(app, '提交订单')
      await chooseWay(app, '微信支付')
      await tap(app, '立即支付')
      await reads(app, '取消支付')
    },
    shows: ['pages/me/order_detail kept', 'pages/goods/detail', 'pages/index'],
  },
  'a page for one whose login has lapsed, and then the next login': {
    // The login is reset while the address list is on top. The first touch must then show the
    // login page, and the next one goes below it without asking for another login.
    async walk(app) {
      await app.open(overHome('/pages/message/index'))
      await logInByCode(app.page)
      await reads(app, '全部已读')
      await push(app, '/pages/me/address_list')
      await reads(app, '添加地址')
      await app.reset()
    },
    shows: ['pages/login/index kept', 'pages/message/index', 'pages/index'],
  },
  'a web page, and then the page below': {
    // The address is made absolute with the site's own origin. A heading inside the frame is
    // awaited, so the touch comes after the frame has loaded and must still leave the web page at
    // once.
    async walk(app) {
      await app.open(overHome('/pages/goods/detail?goods_id=10160'), { user: 'main' })
      await reads(app, '立即购买')
      const site = new URL('/dev/provider', app.page.url()).href
      await push(app, `/pages/home/webview?src=${encodeURIComponent(site)}`)
      await app.page.frameLocator('iframe').getByRole('heading').first().waitFor()
    },
    shows: ['pages/goods/detail', 'pages/index'],
  },
}

for (const [name, { walk, shows }] of Object.entries(ROADS))
  test(`the back key leaves ${name}`, async ({ app }) => {
    await walk(app)
    // In order and one by one, since each expected screen is the starting point of the next touch.
    for (const shown of shows) {
      await backKey(app)
      await glimpses(app, SHOWN, shown)
    }
  })
