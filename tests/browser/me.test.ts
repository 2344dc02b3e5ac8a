/*
 * Opens the user's own page as different companies lay it out and checks that the texts fit, the
 * entries lead on and visitors get either the page or the login. centre builds the address from
 * the company's name; entries are then found by their text or role. Some answers are altered or
 * listened to in the browser, which has to be arranged before the page asks for them.
 */
import { getSum } from '@/common/filters/money'
import { expect, test } from './app'
import { tapEntry } from './hands'

const centre = (company: string) => `/pages/index?name=me&header=velmora-${company}`

/** Texts of the layouts that lie over each other. */
const findOverlaps = `(() => {
  const texts = [...document.querySelectorAll('.pelto span')].filter((text) => text.textContent.trim())
  const places = texts.map((text) => ({ text: text.textContent.trim(), place: text.getBoundingClientRect() }))
  const meet = (a, b) => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom
  return places.flatMap(({ text, place }, index) =>
    places
      .slice(index + 1)
      .filter((other) => other.text !== text && meet(place, other.place))
      .map((other) => text + ' and ' + other.text),
  )
})()`

test.for([
  ['mall', ['12,345,678.90', '2680', '36'], '优惠券', '/pages_third/me/coupon'],
  ['dealer', ['66,045.00', '日化常规货款'], '邀请代理', '/pages_sub/agent/invite'],
  ['agent', ['我要开店'], '我的主页', '/pages_sub/community/homepage'],
  ['commission', ['12,345,678.90', '36.80'], '去提现>', '/pages/member/balance'],
  ['admin', ['已完成 2', '共 9 项'], '门店数据', '/pages_third/shop/overview'],
  ['live', ['12,345,678.90', '2680'], '直播预告', '/pages_sub/live/pre_list'],
] as const)(
  'the centre of the %s company has room for long names and large sums, and leads on',
  async ([company, shown, entry, address], { app }) => {
    const { page } = app
    // The server's own answer is fetched, and only a long name, a level and large sums are put
    // into it. Sums are in hundredths: 1,234,567,890 has to show as 12,345,678.90, and the profit
    // of 3680 below as 36.80.
    await page.route('**/api/user/profile', async (route) => {
      const answer = await (await route.fetch()).json()
      Object.assign(answer.data.info, { nickname: '欧阳晓晓的幸福生活馆', level_name: '钻石尊享终身会员' })
      Object.assign(answer.data.account, { amt_balance: 1_234_567_890, amt_available: 1_234_567_890 })
      await route.fulfill({ json: answer })
    })
    const answerWith = (path: string, data: object) =>
      page.route(`**${path}*`, (route) => route.fulfill({ json: { code: 0, data } }))
    await answerWith('/api/vip/index', { team: { member_total: 36 } })
    await answerWith('/api/vip/sale/statistics', { today: { profit: 3680 } })
    await app.logIn()
    await app.open(centre(company))
    // The name has ten characters: it may stand in full or be cut after the eighth, but nothing
    // shorter passes.
    await page.getByText(/^欧阳晓晓的幸福生(\.\.\.|活馆)$/).waitFor()
    for (const text of shown) await page.getByText(text, { exact: true }).waitFor()
    // The texts are compared in pairs. Boxes that merely touch don't meet, since the comparisons
    // are strict, and two equal texts are let through.
    expect(await page.evaluate(findOverlaps)).toEqual([])

    await tapEntry(app, entry)
    await page.waitForURL(`**/#${address}`)
    // The next page may be asking for the profile just now.
    await page.unrouteAll({ behavior: 'wait' })
  },
)

test('an entry has its name for who hears the centre, and a key opens it', async ({ app }) => {
  await app.open(centre('mall'), { user: 'main' })
  await app.page.getByRole('button', { name: /^待付款 \d+$/ }).press('Enter')
  await app.page.waitForURL('**/#/pages/me/order_list?w=me&t=to_pay')
})

test('the owner of a shop sees it as a buyer does, and goes back to its management', async ({ app }) => {
  const { page } = app
  // Listens from before the login, as the answer may come long before it is read at the end.
  const profile = page.waitForResponse(/seller\/profile/)
  await app.logIn(3004)
  await app.open(centre('agent'))
  // The invitation code leaves room for the name.
  await page.locator('.who').getByText('陈掌柜').waitFor()
  await page.getByText('个人中心').click()
  await tapEntry(app, '去看看')
  // 我的 is clicked in both menus, so a text that tells them apart, 购物车 for the buyer and 选品 for the
  // seller, is awaited first. Otherwise the click could still hit the old menu.
  await page.locator('#J_menu').getByText('购物车').waitFor()
  await page.locator('#J_menu').getByText('我的').click()
  await page.getByRole('button', { name: '切换到卖家' }).click()
  await page.locator('#J_menu').getByText('选品').waitFor()
  await page.locator('#J_menu').getByText('我的').click()
  await page.getByText('卖家管理').click()
  const { data } = await (await profile).json()
  await page.getByText(`¥${getSum(data.account.amt_total)}`).waitFor()
})

test('visitors see the centre of a mall, and log in to see that of a dealer', async ({ app }) => {
  const { page } = app
  await app.open(centre('mall'))
  await page.getByText('登录 / 注册').waitFor()
  await app.open(centre('dealer'))
  await page.waitForURL('**/#/pages/login/index?*')
})
