/*
 * Follows orders through their states on the detail page, as buyer, seller, dealer or deliverer.
 * `detail` builds the address, whose `whose` part sets the side from which the order is seen;
 * `button` finds what can be tapped now, and `reaches` waits for the heading that names the state.
 * A test that changes an order waits for the new state before it goes on, because the buttons
 * depend on it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from './app'
import { toasted } from './hands'
import type { Visitor } from './phone'

/**
 * `more` brings its own `&`: `detail(100022, '&whose=seller')` ends in `?id=100022&whose=seller`.
 */
const detail = (id: number, more = '') => `/pages/me/order_detail?id=${id}${more}`
/** One that is still busy takes no tap. */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).and(page.locator(':not([aria-busy=true])')).last()
const reaches = (page: Page, name: string) => page.getByRole('heading', { name }).waitFor()

test('each role sees its own buttons', async ({ app }) => {
  const { page } = app
  // Orders 100022 and 200061 are each seen from two sides, so a difference in buttons comes from
  // the role and not from the order. An empty list means that this viewer may do nothing.
  const views: [address: string, Visitor, state: string, buttons: string[]][] = [
    [detail(100022), { user: 1001 }, '待发货', ['取消订单', '联系客服']],
    [detail(100022, '&whose=seller'), { user: 1004 }, '待发货', ['取消订单', '确认配送']],
    [detail(100050, '&whose=other&m_id=1007'), { user: 1001 }, '待发货', []],
    [detail(200061), { company: 'dealer', user: 2001 }, '待确认', ['联系导师', '取消订单']],
    [detail(200061, '&whose=next'), { user: 2004 }, '待确认', ['联系成员', '取消订单', '确认订单']],
  ]
  for (const [address, visitor, state, buttons] of views) {
    await app.open(address, visitor)
    await reaches(page, state)
    // Compares the order of the buttons as well as their names, and polls since they may come
    // after the heading.
    await expect.poll(() => page.locator('.order .bottom-bar button').allInnerTexts()).toEqual(buttons)
  }
})

test('cancelling and receipt change the order', async ({ app }) => {
  const { page } = app
  await app.open(detail(100002), { user: 'main' })
  await button(page, '取消订单').click()
  await button(page, '确定').click()
  await reaches(page, '已取消')
  await button(page, '退款进度').waitFor()

  await app.open(detail(100003))
  await button(page, '确认收货').click()
  await button(page, '已收货').click()
  await reaches(page, '已完成')
  await page.getByText('您的快件已签收').waitFor()
})

test('a payment that was cancelled is paid again from the order', async ({ app }) => {
  const { page } = app
  await app.open(detail(100001), { user: 'main' })
  // Alipay is ticked in the first round only. The order ends as paid by Alipay, so the second try
  // has to keep the choice.
  for (const outcome of ['取消支付', '支付成功']) {
    await button(page, /^去支付/).click()
    if (outcome === '取消支付') await page.getByRole('checkbox', { name: '支付宝' }).click()
    await button(page, '立即支付').click()
    await button(page, outcome).click()
  }
  await reaches(page, '待发货')
  await page.getByText('支付宝支付').waitFor()
})

test('a pick-up is written off by the seller, with the code that the buyer shows', async ({ app }) => {
  const { page } = app
  await app.open(detail(100020), { user: 'main' })
  await button(page, '二维码').click()
  await page.getByAltText('核销二维码').waitFor()
  // The first run of digits on the ticket is the code. Without one it becomes an empty string, and
  // the seller's last confirmation can't succeed.
  const [code = ''] = (await page.locator('.ticket').innerText()).match(/\d+/) ?? []

  // The address brings a wrong code, which is confirmed untouched to see it refused. `fill` later
  // replaces it with the buyer's.
  await app.open(detail(100020, '&whose=seller&code=123'), { user: 1004 })
  await button(page, '核销出库').click()
  await button(page, '确认').click()
  await toasted(app, '自提码不正确')
  await button(page, '核销出库').click()
  await page.getByPlaceholder('请输入自提码').fill(code)
  await button(page, '确认').click()
  await reaches(page, '已完成')
})

test('a delivery in the city goes to the delivery service and arrives', async ({ app }) => {
  const { page } = app
  await app.open(detail(300022, '&whose=delivery'), { company: 'agent', user: 3004 })
  await button(page, '确认配送').click()
  await button(page, '确定').click()
  await button(page, '选择配送').click()
  await page.getByRole('dialog', { name: '选择配送' }).getByText('确定').click()
  // The dialog's title also contains 确定, so without `exact` the title would match as well as the
  // button.
  await page.getByRole('dialog', { name: '确定选择"达达配送"？' }).getByText('确定', { exact: true }).click()
  await page.getByText('接单时间').waitFor()
  await button(page, '确认送达').click()
  await button(page, '已送达').click()
  await reaches(page, '已完成')
})
