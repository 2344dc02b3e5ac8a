/*
 * Walks through a dealer's stock: a first purchase paid in parts, the records, a shift to a
 * member, a pick-up and a conversion between shades. Several tests go back, reload or reopen the
 * app midway, since counts and unfinished payments must survive that. User 2008 stands before a
 * first purchase with a minimum of 60 pieces, and the other dealer tests start from existing
 * stock.
 */
import { expect, test } from './app'
import { lineOf, typeCount } from './dealing'
import { leaves, lookAway, reads, tap, toasted, typePassword } from './hands'
import type { App } from './phone'

const dealer = { company: 'dealer', user: 'main' } as const

/**
 * There is no choice among several matches here: Playwright refuses to click when two buttons
 * carry the name.
 */
const press = ({ page }: App, name: string) => page.getByRole('button', { name, exact: true }).click()

test('a first purchase in three payments is left after the first and resumed', async ({ app }) => {
  const start = '/pages_sub/warehouse/purchase_number'
  await app.open(start, { ...dealer, user: 2008 })
  // One short of the 60 that are required. The single tap on 增加 below makes it complete.
  await typeCount(lineOf(app, '洁面乳'), 59)
  await press(app, '去结算')
  await toasted(app, '数量未选购完整，暂不支持下单')
  await lineOf(app, '洁面乳').getByLabel('增加').click()
  await press(app, '去结算')
  await reads(app, '数量：60')
  await app.page.goBack()
  await leaves(app, 'pages_sub/warehouse/confirm_purchase')
  await lookAway(app)
  await press(app, '去结算')
  await press(app, '微信支付')
  // With at most 1500 a payment, 3555 is split into 1500, 1500 and 555.
  await reads(app, '本次订单金额3555元，超过支付额度限制1500元/笔，需分成3次支付哦。')
  await press(app, '确定')
  await press(app, '取消支付')
  await press(app, '微信支付')
  // The cancelled payment counted for nothing, so the full sum is asked for again.
  await app.page.getByText(/^支付 3555元/).waitFor()
  await press(app, '确定')
  await press(app, '支付成功')
  // 3555 less the first 1500 leaves 2055.
  await reads(app, '您已成功支付第 1 笔，再支付 2055元')
  // The first closes the question.
  await app.page.goBack()
  // A second step back while the question is still closing might not reach the page below.
  await app.page.getByRole('dialog', { name: '您已成功支付' }).waitFor({ state: 'hidden' })
  await app.page.goBack()
  await reads(app, '您还有未完成的支付')
  expect(await app.page.getByText('还差').count()).toBe(0)

  await app.open(start, { ...dealer, user: 2008 })
  // The purchase resumes with one payment made. Each round confirms the next one, so the second
  // round pays the third and last part.
  for (const done of [1, 2]) {
    await reads(app, `您已成功支付第 ${done} 笔`)
    await press(app, '确定')
    await press(app, '支付成功')
  }
  // Since the restart nothing has loaded the agent record.
  await reads(app, '您已经是“市级代理”了')
  // Unfinished purchases are kept under a key that ends in `_tran`, and a completed one must leave
  // none behind.
  expect(await app.page.evaluate(() => Object.keys(localStorage).join())).not.toContain('_tran')
  await app.open('/pages/warehouse/index', { ...dealer, user: 2008 })
  await reads(app, '库存：60')
})

test('of two unfinished purchases that the server refuses, only the one in hand is dropped', async ({
  app,
}) => {
  await app.logIn(2008, 'dealer')
  await app.page.evaluate(() => {
    // The purchase in hand is stored as an object under the key, and those that wait as an array
    // under `_later`. Here `first` is lost1 and `later` holds only lost2.
    const [first, ...later] = ['lost1', 'lost2'].map((transNo) => ({ transNo, shiftGoods: [] }))
    const key = 'velmora:user::velmora-dealer_2008_tran'
    localStorage.setItem(key, JSON.stringify(first))
    localStorage.setItem(`${key}_later`, JSON.stringify(later))
  })
  await app.open('/pages_sub/warehouse/purchase_number')
  await reads(app, '交易号 lost1')
  await press(app, '放弃')
  await press(app, '继续支付')
  // lost2 coming up shows that giving up lost1 didn't drop it too. Once both are gone, the page
  // falls back to the usual minimum.
  await reads(app, '交易号 lost2')
  await press(app, '放弃')
  await reads(app, '首次进货需选满 60 件')
})

test('without a threshold any quantity can be bought, and an address is asked for where needed', async ({
  app,
}) => {
  // This answer names no minimum, so a single piece passes where user 2008 otherwise needs 60. It
  // must be in place before the page asks.
  const data = { apply_id: 200800, need_addr: true }
  await app.page.route('**/agent/apply_detail*', (route) => route.fulfill({ json: { code: 0, data } }))
  await app.open('/pages_sub/warehouse/purchase_number', { ...dealer, user: 2008 })
  await lineOf(app, '洁面乳').getByLabel('增加').click()
  await press(app, '去结算')
  await reads(app, '数量：1')
  await press(app, '微信支付')
  await app.page.locator('.bottom-bar').getByText('请选择收货地址').waitFor()
})

test('the records are narrowed by the filter, which a change of tab clears', async ({ app }) => {
  await app.open('/pages_sub/warehouse/goods_record?t=1', dealer)
  await reads(app, '移仓时间')
  await tap(app, '筛选')
  await app.page.getByText('售后', { exact: true }).click()
  await press(app, '确认')
  // The old rows have to go first, or the next check could pass while the filter isn't applied
  // yet.
  await app.page.getByText('移仓时间').first().waitFor({ state: 'detached' })
  await reads(app, '售后单号')
  await tap(app, '出仓记录')
  await reads(app, '移仓给：')
})

test('a shift arrives in the stock of the member', async ({ app }) => {
  await app.open('/pages/warehouse/index', dealer)
  await press(app, '我要移仓')
  await tap(app, '李志强')
  await reads(app, '更换成员')
  // The row may lie beyond the rows loaded so far, so each try scrolls to the end of the list
  // before it counts. Exactly one is expected: a row listed twice fails as well.
  await expect
    .poll(async () => {
      await app.page.locator('.pager').filter({ visible: true }).last().scrollIntoViewIfNeeded()
      return lineOf(app, '豆沙红').count()
    })
    .toBe(1)
  await typeCount(lineOf(app, '豆沙红'), 7)
  await app.page.reload()
  await reads(app, '已选择商品7件')
  await reads(app, '更换成员')
  await press(app, '确认移仓')
  await typePassword(app)
  await reads(app, '您已移仓成功')
  await press(app, '查看记录')
  // The same 7 pieces must leave here and arrive as +7 in the records of the member below.
  await reads(app, '库存：-7')

  await app.open('/pages_sub/warehouse/goods_record?t=1', { ...dealer, user: 2012 })
  await reads(app, '库存：+7')
})

test('a pick-up keeps to the multiple, and goes to the checkout', async ({ app }) => {
  await app.open('/pages_sub/warehouse/pickup_number', dealer)
  // 8 is no multiple of 6 and is refused, while 12 is accepted.
  await typeCount(lineOf(app, '起购倍数:6'), 8)
  await press(app, '立即提货')
  await reads(app, '【30ml】购买数量倍数为6')
  await typeCount(lineOf(app, '起购倍数:6'), 12)
  await app.page.reload()
  await reads(app, '已选择商品12件')
  // The wait begins before the press, so that a quick answer isn't missed.
  const previewed = app.page.waitForResponse(/order\/preview/)
  await press(app, '立即提货')
  const answer = await previewed
  expect(answer.request().postDataJSON()).toMatchObject({ type: 'agent', items: [{ num: 12 }] })
  expect(await answer.json()).toMatchObject({ code: 0 })
  await app.page.goBack()
  await expect.poll(() => lineOf(app, '起购倍数:6').getByLabel('数量').first().inputValue()).toBe('12')
})

test('a conversion is refused until it is balanced', async ({ app }) => {
  await app.open('/pages_sub/warehouse/change_spec', dealer)
  const shade = (hasText: string) => app.page.locator('.row', { hasText })
  // Taking one away without adding one elsewhere leaves the conversion at -1. The reload must keep
  // that, so that the one added to the other shade brings it to 0.
  await shade('豆沙红').getByLabel('减少').click()
  await press(app, '确认转换')
  await toasted(app, '输入的库存数未满，请调整添加')
  await app.page.reload()
  await shade('枫叶棕').getByLabel('增加').click()
  await press(app, '确认转换')
  await press(app, '确定')
  await reads(app, '库存记录')
  await app.open('/pages_sub/warehouse/goods_record?type=transfer', dealer)
  await reads(app, '数量：-1')
})
