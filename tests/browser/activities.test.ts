/*
 * Plays through the shop's activities in a browser: the entry popup, the unread count, sharing,
 * joining a team and a promotion's cart bar. Each test opens its page through the app fixture and
 * then taps by visible text or role, as a visitor would. Where a request or an answer matters, the
 * wait for it is set up before the tap or reload that causes it and awaited afterwards; set up
 * later, it could miss a quick one.
 */
import { expect, test } from './app'

const team = (query: string) => `/pages_third/me/group_detail?${query}`

test('the entry popup stays away once it is ticked off', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { company: 'commission', user: 4008 })
  await page.getByText('不再提示').click()
  // Beside the picture: the mask doesn't close it.
  await page.mouse.click(4, 400)
  // The answer to closing is awaited before the reload, so that the popup is asked for again only
  // when the server has dealt with the tick. The second answer must then carry null as its data.
  const told = page.waitForResponse(/close_popup/)
  await page.getByRole('button', { name: '关闭' }).click()
  await told
  const asked = page.waitForResponse(/user\/popup/)
  await page.reload()
  expect((await (await asked).json()).data).toBeNull()
})

test('the unread count is the same in the corner and in the message centre', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { company: 'commission', user: 'main' })
  const corner = page.locator('.float-corner').getByRole('button', { name: '消息' })
  await corner.getByText('6').waitFor()
  await corner.click()
  await page.getByText('6条未读消息').waitFor()
  await page.getByRole('button', { name: /系统公告/ }).click()
  await page.locator('article').getByText('春节期间发货安排').click()
  // Opening the notice has to clear its unread mark before the test steps back; the centre then
  // counts 5 instead of 6.
  await page.getByRole('img', { name: '未读' }).waitFor({ state: 'detached' })
  await page.goBack()
  await page.getByText('5条未读消息').waitFor()
  await page.getByRole('button', { name: '全部已读' }).click()
  await page.getByText('没有未读消息').waitFor()
})

test('a corner button shares the page', async ({ app }) => {
  const { page } = app
  await app.open('/pages/index', { user: 'main' })
  await page.locator('.float-corner').getByRole('button', { name: '分享' }).click()
  // Only the query of the request is checked here, so there is no need to wait for the answer.
  const asked = page.waitForRequest(/poster\/list/)
  await page.getByText('海报').click()
  expect(new URL((await asked).url()).searchParams.get('type')).toBe('0')
})

test.for([
  ['group_id=1135&og_id=11351', '11351', ['2个装', '拼团购买']],
  ['market_id=1138&og_id=11381', '11381', ['一键拼团']],
] as const)(
  'joining the team of %s takes its place into the checkout',
  async ([query, teamId, taps], { app }) => {
    const { page } = app
    await app.open(team(query), { user: 'main' })
    await page.getByRole('button', { name: '我要参团' }).click()
    // One case needs two taps in the dialog and the other a single one. The wait therefore starts
    // before the loop and is read after it.
    const previewed = page.waitForResponse(/order\/preview/)
    for (const text of taps) await page.getByRole('dialog').getByText(text, { exact: true }).click()
    const answer = await previewed
    expect(answer.request().postData()).toContain(teamId)
    expect((await answer.json()).code).toBe(0)
  },
)

test("a promotion's sum and tip follow the cart", async ({ app }) => {
  const { page } = app
  await app.open('/pages_sub/goods/common_market?id=1160', { user: 'main' })
  const total = page.locator('.bar-total')
  await total.getByText('再买100元').waitFor()
  await page.locator('.goods-cell').first().getByRole('button').last().click()
  const sheet = page.getByRole('dialog')
  await sheet.locator('[aria-pressed]').first().click()
  await sheet.getByRole('button', { name: '加入购物车' }).click()
  // The added goods cost 32.00, so of the 100 the tip first asks for, 100 - 32 = 68 is left.
  await total.getByText('再买68元').waitFor()
  await expect.poll(() => total.locator('.price').innerText()).toBe('32.00')
})
