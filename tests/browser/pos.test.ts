/*
 * Plays a cashier who makes bills from scanned codes and takes payment for them, on a phone and at
 * a desk with a mouse. Codes go in through the dialog for typed input or, at the desk, through a
 * scanner's input, and the tests then follow the bill through customer, payment and records.
 * Reloads, steps back and a second window come in between, because a bill has to outlive them.
 * Totals are worked out from two goods, at 19.90 and 32.00.
 */
import { type App, expect, test } from './app'
import { fill, press, reads, sentTo, shoot, tap, toasted } from './hands'

const BILL = '/pages_third/pos/index'
/**
 * The codes are built on this number: 69500000 is the bar code of the goods at 19.90, and ten
 * more, 69500010, that of the goods at 32.00.
 */
const SPEC = 500_000

/** Returns once the server has read the text and the bill takes the next. */
async function scan(app: App, button: string, text: string) {
  await app.page.getByRole('button', { name: button }).click()
  await fill(app, '手动输入编码', text)
  // Waiting begins before Enter, or a quick answer could slip by. Either of two addresses may
  // answer, depending on the code.
  const answered = app.page.waitForResponse(/securityCode\/scan|override\/spec\/detail/)
  await app.page.keyboard.press('Enter')
  const answer = await (await answered).json()
  await app.page.locator('button.scan[aria-busy=false]').waitFor()
  return answer
}

/**
 * Waits for the button without pressing it. The name must match in full, where press by part of a
 * name could settle for a longer one.
 */
const sees = ({ page }: App, button: string) =>
  page.getByRole('button', { name: button, exact: true }).waitFor()

test('a bill by bar code is paid in cash with change, and is among the records', async ({ app }) => {
  await app.open(BILL, { company: 'admin', user: 5004 })
  await scan(app, '商品条码开单', `69${SPEC}`)
  await press(app, '选好了')
  await sees(app, '收款￥19.90')
  // Rounding drops the 0.90 from 19.90, which leaves 19.00 to pay and 81.00 of change from 100.
  // The order carries the same 0.90 as 90, in hundredths.
  await app.page.getByRole('switch', { name: '抹零' }).click()
  await press(app, '收款￥19.00')
  await tap(app, '线下支付')
  await fill(app, '实收金额', '100')
  await app.page.locator('.change', { hasText: /^81\.00$/ }).waitFor()
  await press(app, '确定')
  await press(app, '继续开单')
  await reads(app, '暂无开单商品')
  await expect
    .poll(() => sentTo(app, '/api/order/create'))
    .toMatchObject([{ type: 'shop_pos', payment_detail: 'cash', small_change_discount: 90 }])

  await app.open('/pages_third/funds/collection_record')
  const newest = app.page.locator('.record').first()
  // The text runs over several lines, so \s and the s flag let the pattern cross them, and $ wants
  // the amount at the very end. Polling covers a list that is still loading.
  await expect.poll(() => newest.innerText()).toMatch(/陈掌柜\s+现金.*\s19\.00$/s)
  await newest.click()
  await reads(app, '收款人/时间')
})

test('a bill that is parked is sold as it was, whatever a second window sells meanwhile', async ({ app }) => {
  await app.open(BILL, { company: 'admin', user: 5004 })
  await scan(app, '商品条码开单', `69${SPEC}`)
  // A page of the same context shares its cookies and local storage, so the second window has the
  // same login and server, as a second tab would.
  const second = { ...app, page: await app.page.context().newPage() }
  await second.page.goto(app.page.url())
  await scan(second, '商品条码开单', `69${SPEC + 10}`)
  // The reload drops what the first window held in memory, after the second has made its own bill.
  // Each must still show its own total, not the other's or their sum of 51.90.
  await app.page.reload()
  for (const [window, total] of [
    [app, '19.90'],
    [second, '32.00'],
  ] as const) {
    await press(window, '选好了')
    await sees(window, `收款￥${total}`)
  }
})

test('whoever would rather pay cash than scan the code pays the same bill, and only once', async ({
  app,
}) => {
  await app.open(BILL, { company: 'admin', user: 5004 })
  await scan(app, '商品条码开单', `69${SPEC}`)
  await press(app, '选好了')
  await tap(app, '散客')
  // The reload falls in the middle of choosing a customer, and the choice has to go on from there.
  await app.page.reload()
  await tap(app, '吴桐')
  await press(app, '收款￥19.90')
  await tap(app, '微信扫码支付')
  await reads(app, '让客户扫一扫收款码')
  await app.page.goBack()
  await press(app, '恢复账单')
  await app.page.locator('.bill-line').waitFor()
  await press(app, '选好了')
  await reads(app, '吴桐')
  await press(app, '收款￥19.90')
  await tap(app, '线下支付')
  await press(app, '确定')
  await reads(app, '收款成功')
  // After a reload the paid bill must say so instead of offering payment again.
  await app.page.reload()
  await reads(app, '已收款')

  await app.open('/pages/me/order_list?w=seller&tc=1&t=all')
  // The cash order was paid, so the cancelled one should be the order first made for the scan
  // code.
  await reads(app, '已取消')
})

test('the security codes that stay on the bill are bound to the order', async ({ app }) => {
  await app.open(BILL, { company: 'admin', user: 5004 })
  await scan(app, '商品二维码开单', `P${SPEC}N1`)
  await scan(app, '扫码', `B${SPEC}N2`)
  await press(app, '调整')
  await reads(app, '已扫总数量:7')
  // The two codes count seven pieces together. Deleting the first row leaves six, so that row was
  // a single piece and the other a box of six, and 6 × 19.90 gives the 119.40 below.
  await app.page
    .getByRole('button', { name: /^删除 / })
    .first()
    .click()
  await reads(app, '已扫总数量:6')
  await app.page.goBack()
  await app.page.locator('.bill-line', { hasText: /6\s*调整/ }).waitFor()
  await press(app, '选好了')
  await sees(app, '收款￥119.40')
  await app.page.reload()
  await sees(app, '收款￥119.40')
  await app.page.goBack()
  await app.page.locator('.bill-line', { hasText: /6\s*调整/ }).waitFor()
  await press(app, '选好了')
  await tap(app, '散客')
  await tap(app, '吴桐')
  // On credit nothing is collected now, which turns the button's amount to 0.00.
  await app.page.getByRole('switch', { name: '赊销' }).click()
  const bound = app.page.waitForResponse(/dstribution\/logistics/)
  await press(app, '收款￥0.00')
  expect(await (await bound).json()).toMatchObject({ code: 0 })
  await press(app, '继续开单')
  await reads(app, '暂无开单商品')
  // Scanning the box once more shows that the server has bound it: it is refused as already
  // shipped.
  expect(await scan(app, '商品二维码开单', `B${SPEC}N2`)).toMatchObject({ msg: '该箱或箱内单品已出货' })
})

test.extend({ hasMouse: true })(
  'at a desk, each code of a scanner is one more of its goods, and presses no button',
  async ({ app }) => {
    const { page } = app
    // The quantities in the order of the bill's lines, as the strings that the boxes hold.
    const counts = () =>
      page
        .locator('.bill-line input')
        .evaluateAll((boxes: HTMLInputElement[]) => boxes.map(({ value }) => value))
    await app.open(BILL, { company: 'admin', user: 5004 })
    await reads(app, '暂无开单商品')
    await shoot(app, `69${SPEC}`)
    await page.locator('.bill-line').waitFor()
    await page.getByRole('button', { name: '增加' }).click()
    // The second comes while the first is looked up.
    await Promise.all([shoot(app, `69${SPEC + 10}`), shoot(app, `69${SPEC + 10}`)])
    await expect.poll(counts).toEqual(['2', '2'])

    // The last of these waits until the cashier has read why the one before isn't on the bill.
    for (const code of ['6901', `69${SPEC}`]) await shoot(app, code)
    await reads(app, '6901：未找到该条码的商品')
    // The second code is known, yet it isn't counted while the message is open. Closing that lets
    // it in, and the first line goes from 2 to 3.
    expect(await counts()).toEqual(['2', '2'])
    await press(app, '知道了')
    await expect.poll(counts).toEqual(['3', '2'])

    const camera = page.getByRole('dialog', { name: '扫一扫' })
    await press(app, '扫码')
    await camera.waitFor()
    await shoot(app, `69${SPEC}`)
    await expect.poll(counts).toEqual(['4', '2'])
    await press(app, '扫码')
    await camera.waitFor()
    await shoot(app, '6902')
    await reads(app, '6902：未找到该条码的商品')
    await press(app, '知道了')
    await press(app, '扫码')
    await camera.waitFor()
    // With the camera closed by hand, the scanner must still be heard.
    await press(app, '关闭')
    await shoot(app, `69${SPEC}`)
    await expect.poll(counts).toEqual(['5', '2'])

    await press(app, '选好了')
    // Five at 19.90 and two at 32.00: 99.50 + 64.00.
    await sees(app, '收款￥163.50')
    await shoot(app, `69${SPEC}`)
    await toasted(app, '添加商品请返回开单')
  },
)

test.extend({ hasMouse: true })(
  'at a desk, what is scanned while a goods is chosen joins the bill, which one step back keeps',
  async ({ app }) => {
    const { page } = app
    await app.open(BILL, { company: 'admin', user: 5004 })
    await reads(app, '暂无开单商品')
    await page.getByRole('button', { name: '输入' }).click()
    // Between two pages, none hears what comes within a few milliseconds.
    await page.locator('h1:focus', { hasText: '选择商品' }).waitFor()
    await shoot(app, `69${SPEC}`)
    await toasted(app, '返回开单后加入账单')
    await page.reload()
    await page.getByRole('button', { name: '添加' }).first().click()
    await shoot(app, `69${SPEC + 10}`)
    await tap(app, '12支 黑色')
    await tap(app, '完成')
    // Both scanned goods and the chosen one: 2 × 19.90 + 32.00. The chosen one is the goods
    // scanned first, so it raises that line and the bill has two lines, not three.
    await page.locator('.bar-total', { hasText: '71.80' }).waitFor()
    await press(app, '首页')
    await reads(app, '确定离开吗')
    await press(app, '取消')
    expect(await page.locator('.bill-line').count()).toBe(2)
  },
)
