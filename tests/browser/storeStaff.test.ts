/*
 * Tests what managers and guides do with a store: read its chart and member ranking, remove a
 * guide, accept an invitation and change stores. Each test opens its page as a company and user
 * that fit the task, and checks the result on the page, in the requests sent or in the address it
 * ends at.
 */
import { expect, test } from './app'
import { closeBy, press, reads, sentTo, swipe, tap } from './hands'

const PAGES = '/pages_third/shop'

test('the chart follows the period, scrolls, and tells the touched day, whatever the language tag', async ({
  app,
}) => {
  // This isn't a valid language tag, and Intl throws a RangeError on such a tag. A chart that
  // formatted its dates with the browser's language as it is would fail here.
  await app.page.addInitScript(() =>
    Object.defineProperty(Navigator.prototype, 'language', { value: 'en-US@posix' }),
  )
  await app.open(`${PAGES}/overview?current=1`, { company: 'admin', user: 'main' })
  const chart = app.page.getByRole('img', { name: /趋势/ })
  const choose = (name: string) => app.page.getByRole('tab', { name, exact: true }).last().click()
  const asked = () => sentTo(app, '/api/shop/data/business/history')
  const tooltip = app.page.getByRole('tooltip')
  await chart.waitFor()

  await choose('近30天')
  await app.page.locator('.scroll-bar').waitFor()
  // The first request belongs to the period the page opens with, the second to the 30 days. The
  // chart's name and the tooltip are held against the dates of the second.
  const { beginDate, endDate } = (await asked())[1] ?? {}
  // Neither choosing the same period again nor changing the measure may ask anew, which the count
  // of two at the end confirms.
  await choose('近30天')
  await choose('订单数')
  await app.page.getByRole('img', { name: `订单数趋势，${beginDate}至${endDate}` }).waitFor()
  // Close to the right edge, where the last day lies, so the tooltip has to begin with endDate.
  await chart.click({ position: { x: 330, y: 100 } })
  await expect.poll(() => tooltip.textContent()).toMatch(new RegExp(`^${endDate} 订单数:\\d+$`))

  await swipe(chart, 150)
  await expect.poll(() => tooltip.textContent()).not.toContain(endDate)
  expect(await asked()).toHaveLength(2)
})

test("the member ranking is narrowed to one guide's members", async ({ app }) => {
  await app.open(`${PAGES}/overview?current=2`, { company: 'agent', user: 3004 })
  const guide = app.page.getByRole('group', { name: '导购团队' }).getByRole('button')
  const asked = async () => (await sentTo(app, '/api/shop/data/vip')).map(({ guideId }) => guideId)
  await expect.poll(asked).toEqual([undefined])
  await guide.click()
  await app.page.getByRole('dialog').getByText('陈掌柜').click()
  await app.page.getByRole('option', { name: '陈掌柜', selected: true }).waitFor()
  await closeBy(app, '确定')
  // The whole list is compared, so this also shows that the choice led to a single further
  // request.
  await expect.poll(asked).toEqual([undefined, '3004'])
  await expect.poll(() => guide.textContent()).toContain('陈掌柜')
})

test("a manager switches a guide's right off and removes the guide", async ({ app }) => {
  await app.open(`${PAGES}/shoppers_list`, { company: 'agent', user: 3004 })
  await reads(app, '共3人')
  await tap(app, '赵敏')
  await app.page.getByRole('switch', { name: '开单收款' }).click()
  // Waits until the switch shows its new state, so that the change is through before the guide is
  // removed.
  await app.page.getByRole('switch', { name: '开单收款', checked: false }).waitFor()
  await press(app, '删除导购')
  await reads(app, '将导购「赵敏」删除')
  await press(app, '确定')
  await reads(app, '共2人')
})

test('an invited user becomes a guide of the store', async ({ app }) => {
  await app.open(`${PAGES}/shoppers_invite?sid=3001&shop_id=3002&invite_code=YX3004&ddl=4102444800`, {
    company: 'agent',
    user: 3008,
  })
  await reads(app, '邀请你成为「陈掌柜的小店」的导购')
  await press(app, '接受邀请')
  await expect.poll(() => app.page.url()).toContain('/pages/index?shop_id=3002')
})

test('a guide changes to another of the stores', async ({ app }) => {
  await app.open(`${PAGES}/shoppers_change`, { company: 'admin', user: 'main' })
  await tap(app, '陈掌柜的小店')
  await expect.poll(() => app.page.url()).toContain('/pages/index?name=home&shop_id=5002&company_id=5000')
})
