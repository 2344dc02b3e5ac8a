/*
 * Walks through what follows an order: refund, return, exchange, and a review with its follow-up.
 * The tests act on the screen as the buyer or seller, while answerAsMerchant plays the other side
 * by a direct request to the site. Ids and sums that only the server knows are taken from its
 * responses and then looked for on later pages. Each wait for a response is set up before the
 * click that causes it, or a quick answer would be missed.
 */
import { type App, expect, test } from './app'
import { choose, leaves, reads, tap } from './hands'

const HOUR = 3_600_000

/**
 * Posts the outcome as a form to the provider page of the site that is open, so the app must have
 * been opened before. The status is checked here, so that a refused answer fails at once and not
 * in a later reading of the screen.
 */
async function answerAsMerchant({ page }: App, id: number, outcome: string) {
  const answer = await page.request.post(new URL(`/dev/provider/${id}`, page.url()).href, {
    form: { outcome },
  })
  expect(answer.status()).toBe(200)
}

test('a refund goes from its application to the money’s return', async ({ app }) => {
  const { page } = app
  await app.open('/pages/me/order_detail?id=100003', { user: 'main' })
  await tap(app, '申请售后')
  await tap(app, '我要退款')
  // The last stepper is awaited so that the rows are drawn before the first one is clicked.
  await page.getByLabel('减少').last().waitFor()
  const previewed = page.waitForResponse(/after-sale\/preview/)
  await page.getByLabel('减少').first().click()
  // The sum comes in fen from the last entry of the preview. It is written in two ways below: 1990
  // fen reads 19.90 in the form, with toFixed, but 19.9 in the final message, without it.
  const fen = (await (await previewed).json()).data.at(-1).totalPrice
  await reads(app, `最多可退¥${(fen / 100).toFixed(2)}元`)
  await choose(app, '货物状态')
  await choose(app, '退款原因')
  const created = page.waitForResponse(/after-sale\/create/)
  await tap(app, '提交申请')
  // The id exists only once the server has created the after-sale; both the merchant's answer and
  // the address opened later need it.
  const { id } = (await (await created).json()).data
  await page.getByText('查看详情').first().click()
  await reads(app, '您已经成功发起退款申请')

  await answerAsMerchant(app, id, 'approve')
  // The refund is read as done only after the merchant's approval and an hour on the app's clock,
  // in that order.
  await app.passTime(HOUR)
  await app.open(`/pages_sub/order/order_after?id=${id}`)
  await reads(app, `退款成功，实际退款金额：${fen / 100} 元`)
})

test('a return gets its tracking number, and the merchant takes it from there', async ({ app }) => {
  const { page } = app
  const confirm = page.getByRole('dialog', { name: '填写单号' }).getByText('确定')
  await app.open('/pages_sub/order/order_after?id=100091', { user: 'main' })
  await reads(app, '退货地址：')
  await page.getByRole('button', { name: '填写单号' }).click()
  // The number goes in with a space at either end; the text expected after the confirmation has
  // neither.
  await page.getByPlaceholder('输入物流单号').fill(' SF20260001 ')
  // The first confirmation lacks a carrier and must be refused. The dialog stays open with its
  // number, so the second needs only the carrier.
  await confirm.click()
  await reads(app, '请选择物流公司并填写物流单号')
  await choose(app, '物流公司')
  await confirm.click()
  await reads(app, '物流运单：SF20260001')
  // Once the tracking number is in, the button that withdraws the application has to disappear;
  // poll gives the page time to redraw.
  await expect.poll(() => page.getByText('撤销申请').count()).toBe(0)
  await tap(app, '物流运单')
  await reads(app, '顺丰速运已收取快件')

  await answerAsMerchant(app, 100091, 'accept')
  await app.open('/pages_sub/order/order_after?id=100091')
  await reads(app, '正在退款中')
})

test('a seller who looks at an after-sale finds the way back to the order as its seller', async ({ app }) => {
  const order = '/pages/me/order_detail?id=100091&whose=seller'
  await app.open(order, { user: 1004 })
  for (const name of ['售后详情', '查看详情', '售后单号：']) await tap(app, name)
  // The address has to come back with whose=seller; without it the order would open as a buyer's.
  await app.page.waitForURL(`**/#${order}`)
})

test('an exchange is asked for with its new spec', async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/order/order_apply?id=100003&type=exchange&launchType=common', { user: 'main' })
  await page.getByLabel('减少').first().click()
  await page.getByText('新规格').first().click()
  await reads(app, '请输入换货数量')
  await tap(app, '新规格')
  // An option that isn't pressed yet is taken, so that the new spec differs from the one already
  // chosen.
  await page.locator('.chooser-options [aria-pressed=false]').last().click()
  await page.getByRole('dialog').getByRole('button', { name: '完成' }).click()
  // The button's name carries both the spec and the number, so this wait proves that the choice
  // has reached the form.
  await page.getByRole('button', { name: /^新规格 .* x 2$/ }).waitFor()
  await choose(app, '换货原因')
  await tap(app, '提交申请')
  await leaves(app, 'pages_sub/order/order_apply')
})

test('a review, then its follow-up, show with the goods', async ({ app }) => {
  const { page } = app
  // The login stands before the loop, and open names no user in it, so both rounds write as the
  // same visitor.
  await app.logIn()
  for (const [button, words] of [
    ['去评价', '很新鲜'],
    ['去追评', '放了一周还是很好'],
  ] as const) {
    await app.open('/pages/me/order_detail?id=100004')
    await tap(app, button)
    await page.getByLabel('评价内容').first().fill(words)
    // Stars are given in the first round only; the follow-up sends words alone.
    if (button === '去评价') await page.getByLabel('3星').first().click()
    await tap(app, '提交评价')
    // The second round opens the order again, so the first review must have been sent and its page
    // left by then.
    await leaves(app, 'pages_sub/comment/writing')
  }

  const sent = (await app.calls()).find(({ path }) => path === '/api/goods/remark/create')
  // The goods' id is searched for in the text of the recorded request, so it's found however
  // deeply it is nested.
  const goodsId = /"goodsId":(\d+)/.exec(JSON.stringify(sent?.params))?.[1]
  await app.open(`/pages_sub/comment/list?goodsId=${goodsId}`)
  const review = page.locator('article', { hasText: '很新鲜' })
  await review.getByLabel('3星').waitFor()
  // Both texts are written within one test, hence 0 days between them. The follow-up may be drawn
  // after the stars, so the text is polled.
  await expect.poll(() => review.textContent()).toMatch(/用户0天后追评\s*放了一周还是很好/)
})
