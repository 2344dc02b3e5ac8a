/*
 * Works the lists of visits, customers and claims: their filters, views and search, and the
 * buttons on their records. Counts of cards show what a query gave, while the recorded calls show
 * what was asked and how often. Several tests reload with a chooser or dialog open, or leave the
 * list and return, to see that entries and results are kept. Payments run through the same
 * buttons, with a password or through WeChat, and the amount owed is checked afterwards.
 */
import { expect, test } from './app'
import { chooseWay } from './buying'
import { fill, press, reads, sentTo, tap, typePassword } from './hands'
import { logInByPassword } from './loggingIn'
import { pullDown } from './visit'

const LIST = '/pages_third/form/list'

test('visits are filtered by a customer from its chooser, keep that entry across views, and are searched', async ({
  app,
}) => {
  const { page } = app
  const cards = page.locator('article.record')
  await app.logIn('main', 'admin')
  await app.open(`${LIST}?id=1002`)
  await expect.poll(() => cards.count()).toBe(8)

  await press(app, '筛选')
  await press(app, '查询')
  await reads(app, '请填入筛选条件')
  await press(app, '客户 请选择')
  // The chooser lies over an open filter here. After the reload, its choice must still reach that
  // filter.
  await page.reload()
  await page.locator('[data-route="pages_third/form/relation"]').getByText('绍兴水乡人家民宿').click()
  await press(app, '确认')
  await page.getByRole('button', { name: '客户 绍兴水乡人家民宿' }).waitFor()
  await press(app, '查询')
  await expect.poll(() => cards.count()).toBe(2)

  await page.getByRole('tab', { name: '待跟进' }).click()
  // The other view starts unfiltered with 6 visits, yet the customer is still entered in its
  // filter. Querying without choosing again brings them down to 1.
  await expect.poll(() => cards.count()).toBe(6)
  await press(app, '筛选')
  await press(app, '查询')
  await expect.poll(() => cards.count()).toBe(1)

  await page.getByRole('searchbox').fill('陈列')
  await page.keyboard.press('Enter')
  const found = () => cards.locator('h3').allTextContents()
  await expect.poll(found).toEqual(['端架陈列检查', '端架陈列检查'])
  const asked = await sentTo(app, '/api/form/record/list')
  await cards.first().click()
  await page.locator('[data-route="pages_third/form/detail"]').waitFor()
  await page.goBack()
  // Coming back from a detail asks for the list exactly once more, and the search still applies.
  await expect.poll(() => sentTo(app, '/api/form/record/list')).toHaveLength(asked.length + 1)
  expect(await found()).toEqual(['端架陈列检查', '端架陈列检查'])
})

test('a removed customer leaves the list at once, and the next page passes nobody over', async ({ app }) => {
  const { page } = app
  const cards = page.locator('article.record')
  await app.logIn('main', 'admin')
  await app.open(`${LIST}?id=1001`)
  await cards.first().getByRole('button', { name: '调整等级' }).waitFor()
  await cards.first().getByRole('button', { name: '更多' }).click()
  await press(app, '删除')
  await press(app, '确定')
  await expect.poll(() => cards.count()).toBe(7)
  // Once to look again.
  expect(await sentTo(app, '/api/form/record/list')).toHaveLength(2)

  await page.getByText('加载下一页').scrollIntoViewIfNeeded()
  // A page holds 8. The 7 cards left and a second page of 8 would make 15, missing the customer
  // who moved up into the first page when the other was deleted. 16 means that nobody was passed
  // over.
  await expect.poll(() => cards.count()).toBe(16)
})

test('a loan is paid back and its claim approved by their buttons; then it cannot be removed', async ({
  app,
}) => {
  const { page } = app
  const claim = page.locator('article.record').first()
  await app.logIn('main', 'admin')
  await app.open(`${LIST}?id=1003`)

  await press(app, '归还借款')
  await page.getByRole('dialog').getByText('200').first().waitFor()
  await chooseWay(app, '余额')
  await press(app, '立即支付')
  await typePassword(app)
  // The match is exact because "200.50元" also contains "0元", so a loose one would succeed before
  // the payment.
  await claim.getByText('0元', { exact: true }).waitFor()
  // The amount is sent in hundredths: 20,050 stands for 200.50元.
  expect(await sentTo(app, '/api/order/pay/new/engine')).toMatchObject([{ amountTotal: 20_050 }])

  await press(app, '审批')
  await press(app, '确认')
  await reads(app, '审批结论不能为空')
  await page.getByRole('dialog').getByText('通过').click()
  await fill(app, '审批意见', '票据齐全')
  // The dialog must return with both the verdict and the note, as it is confirmed next without
  // entering either again.
  await page.reload()
  await page.getByRole('dialog').getByLabel('审批意见').waitFor()
  await press(app, '确认')
  await reads(app, '已提交')

  await claim.getByText('杭州重点客户秋季走访').click()
  const detail = page.locator('[data-route="pages_third/form/detail"]')
  for (const text of ['已通过', '票据齐全', '1,280.00']) await detail.getByText(text).waitFor()
  await press(app, '更多')
  await press(app, '删除')
  await press(app, '确定')
  await reads(app, '已通过的报销单不能修改或删除')
})

test('customers are filtered by an option, a region and a trade, until a pull-down forgets it all', async ({
  app,
}) => {
  const { page } = app
  const cards = page.locator('article.record')
  await app.open(`${LIST}?id=1001`, { company: 'admin', user: 'main' })
  await page.getByRole('searchbox').fill('家居')
  await press(app, '筛选')
  await press(app, '所属行业 请选择')
  await page.locator('[data-route="pages_third/form/cascader"]').getByText('企业团购').click()
  for (const name of ['客户等级', '所在地区']) {
    await press(app, `${name} 请选择`)
    // Confirms the entry at which the wheel stands, which is why the request below holds 'a' and
    // the first region.
    await press(app, '确定')
  }
  await press(app, '查询')
  await reads(app, '暂无数据')
  // The last call counts, since earlier ones went out before the query. Its conditions don't
  // follow the order of the taps: the trade was chosen first and stands second. A region goes as a
  // list of names, with 北京市 as both province and city.
  expect((await sentTo(app, '/api/form/record/list')).at(-1)).toMatchObject({
    keyWords: '家居',
    queryFieldsFilter: {
      queryConditions: [{ values: 'a' }, { values: '企业团购' }, { values: ['北京市', '北京市', '东城区'] }],
    },
  })

  // Pulling down clears the search and the filter together. The refusal at the end proves that the
  // filter is empty, which 8 cards alone would not.
  await page.evaluate(pullDown)
  await expect.poll(() => cards.count()).toBe(8)
  expect(await page.getByRole('searchbox').inputValue()).toBe('')
  await press(app, '筛选')
  await press(app, '查询')
  await reads(app, '请填入筛选条件')
})

test('a loan is paid by WeChat at the second try, and its button takes no more money', async ({ app }) => {
  async function payByWechat() {
    await press(app, '归还借款')
    await chooseWay(app, '微信支付')
    await press(app, '立即支付')
  }
  // Anchored at the start of the item's text, so that another item mentioning the loan isn't taken
  // for it.
  const loan = app.page.locator('.detail-item', { hasText: /^待还借款/ })
  await app.open('/pages_third/form/detail?formId=1003&recordId=100301', { company: 'admin', user: 'main' })
  await payByWechat()
  await tap(app, '取消支付')
  await reads(app, '支付失败')
  expect(await loan.textContent()).toContain('200.50元')

  await payByWechat()
  await tap(app, '支付成功')
  // Polled, because the amount shown may change some time after the payment succeeds.
  await expect.poll(() => loan.textContent()).not.toContain('200.50元')

  await app.page.getByRole('button', { name: '归还借款' }).waitFor({ state: 'detached' })
  // A cancelled try isn't taken up again: the second one places its own payment call.
  expect(await sentTo(app, '/api/order/pay/new/engine')).toHaveLength(2)
})

test('a visitor logs in from the list, and adds a visit by a customer’s button', async ({ app }) => {
  const { page } = app
  await app.open(`${LIST}?id=1001`, { company: 'admin', user: 'none' })
  await reads(app, '请先登录')
  expect(await page.getByRole('button', { name: '新增' }).count()).toBe(0)
  await press(app, '登录')
  await logInByPassword(page)

  await page.getByRole('button', { name: '新增拜访' }).first().click()
  await fill(app, '拜访主题', '冬季回访')
  const form = page.locator('[data-route="pages_third/form/layout"]')
  await form.locator('[data-field=customer]').getByText('请选择').click()
  await page.locator('[data-route="pages_third/form/relation"]').getByText('绍兴水乡人家民宿').click()
  await press(app, '确认')
  await form.locator('[data-field=visitedOn]').getByText('请选择').click()
  await press(app, '确定')
  await press(app, '提交')
  // Waits for the form to go, so that the tap below lands on the list and not on a page that is
  // closing.
  await form.waitFor({ state: 'detached' })

  await page.locator('article.record').getByText('绍兴水乡人家民宿').click()
  await reads(app, '冬季回访')
})
