import { type App, expect, test } from './app'
import { fill, press, reads, sentTo, tap } from './hands'

const BILL = '/pages_third/pos/index'
const SPEC = 500_000

async function scan(app: App, button: string, text: string) {
  await app.page.getByRole('button', { name: button }).click()
  await fill(app, '码内容', text)
  await app.page.keyboard.press('Enter')
}

test('a bill by bar code is paid in cash with change, and is among the records', async ({ app }) => {
  await app.open(BILL, { company: 'admin', user: 'main' })
  await scan(app, '商品条码开单', `69${SPEC}`)
  await reads(app, '已添加')
  await press(app, '选好了')
  await app.page.getByRole('switch', { name: '抹零' }).click()
  await tap(app, '收款￥')
  await tap(app, '线下支付')
  await fill(app, '实收金额', '1000')
  await app.page.locator('.change').waitFor()
  await tap(app, '现金收款')
  await press(app, '确定')
  await app.page.getByText('选择标记收款方式').waitFor({ state: 'hidden' })
  await press(app, '确定')
  await press(app, '继续开单')
  await reads(app, '暂无开单商品')
  expect(await sentTo(app, '/api/order/create')).toMatchObject([{ type: 'shop_pos', payment_detail: 'cash' }])

  await app.open('/pages_third/funds/collection_record')
  await tap(app, '林晓晴')
  await reads(app, '顾客与导购')
})

test('the security codes that stay on the bill are bound to the order', async ({ app }) => {
  await app.open(BILL, { company: 'admin', user: 5004 })
  await scan(app, '商品二维码开单', `P${SPEC}N1`)
  await reads(app, '调整')
  await scan(app, '扫码', `B${SPEC}N2`)
  await app.page
    .locator('.bill-line')
    .getByText(/^\s*7\s*调整/)
    .waitFor()
  await press(app, '调整')
  await app.page
    .getByRole('button', { name: /^删除 / })
    .first()
    .click()
  await reads(app, '已扫总数量:6')
  await app.page.goBack()
  await press(app, '选好了')
  await tap(app, '散客')
  await tap(app, '吴桐')
  await app.page.getByRole('switch', { name: '赊销' }).click()
  const bound = app.page.waitForResponse(/dstribution\/logistics/)
  await tap(app, '收款￥0')
  expect(await (await bound).json()).toMatchObject({ code: 0 })
  await press(app, '继续开单')
  await scan(app, '扫码', `B${SPEC}N2`)
  await reads(app, '该箱或箱内单品已出货')
})
