/*
 * Follows agents and consumers through applying, upgrading, opening and buying a membership. One
 * phone plays every part: open switches the user, by default to 2001, who also does the auditing,
 * while the applicants have numbers of their own. A form is often sent incomplete first, to see
 * its refusal, and then completed from where it stood. Uploads and lost answers are prepared
 * before the press that sets them off.
 */
import { type App, expect, test } from './app'
import { fillApplicant, makePoster } from './dealing'
import { choose, fill, loseAnswers, press, reads, sentTo, tap, typePassword } from './hands'

/**
 * Opens an agent page for the company 'dealer'. Leaving the user out means 2001, so a test that
 * has acted as someone else changes back just by calling it; 'none' stands for a visitor who isn't
 * logged in.
 */
const open = (app: App, page: string, user: number | 'none' = 2001) =>
  app.open(`/pages_sub/agent/${page}`, { company: 'dealer', user })

/**
 * Starts from the list each time, since the same application is audited twice in one test: first
 * rejected, then passed.
 */
async function openAudit(app: App) {
  await open(app, 'audit_list')
  await tap(app, '林小雅')
}

/** Neither below the screen nor behind the bar, for the seconds that it stays. */
const isAlerted = ({ page }: App, text: string) =>
  page.waitForFunction(`[...document.querySelectorAll('[role=alert]')].some((alert) => {
    const { x, y, width, height } = alert.getBoundingClientRect()
    const top = document.elementFromPoint(x + width / 2, y + height / 2)
    return alert.textContent.includes('${text}') && alert.contains(top)
  })`)

test('a newcomer joins by a poster, is rejected, fills the form again and is passed', async ({ app }) => {
  await app.open(await makePoster(app, '分销商'), { user: 2005 })
  await reads(app, '邀请您成为“分销商”')
  // Sent while the form is still empty, to see the message for the missing name. isAlerted also
  // checks that the message lies on top at its own centre, which a reading of the text wouldn't
  // show.
  await press(app, '提交')
  await isAlerted(app, '请输入姓名')
  await fillApplicant(app)
  // The double click is an impatient user's; the count below proves that two clicks still file one
  // application.
  await app.page.getByRole('button', { name: '提交' }).dblclick()
  await reads(app, '申请已提交，请等待审核')
  expect(await sentTo(app, '/api/agent/apply')).toHaveLength(1)

  await openAudit(app)
  await press(app, '拒绝')
  // A rejection needs a reason: the first confirmation only brings up the demand for one, and the
  // second goes through.
  await press(app, '确认')
  await reads(app, '请输入拒绝理由')
  await fill(app, '拒绝理由', '请补上营业执照')
  await press(app, '确认')
  await reads(app, '审核不通过')

  // Back to the applicant, who has to see the very reason that the auditor typed.
  await open(app, 'index', 2005)
  await reads(app, '原因：请补上营业执照')
  await press(app, '重新填写')
  await fillApplicant(app)
  await press(app, '提交')
  await reads(app, '申请已提交，请等待审核')

  await openAudit(app)
  await press(app, '通过')
  await press(app, '确认')
  await reads(app, '审核完成')
  await open(app, 'index', 2005)
  await reads(app, '云仓')
})

test('a poster of another level replaces an application only after a question', async ({ app }) => {
  await app.open(await makePoster(app, '分销商'), { user: 2021 })
  await reads(app, '已申请等级为市级代理，新申请等级为分销商')
  // The pending application is for another level, so the invitation shows only after this
  // confirmation.
  await press(app, '确认')
  await reads(app, '邀请您成为“分销商”')
})

test('an upgrade is refused below its threshold, and filed with a voucher', async ({ app }) => {
  await open(app, 'upgrade_apply')
  await choose(app, '选择级别')
  // Two ways to qualify are tried: the team's size, which this user doesn't reach, and a payment,
  // which asks for a voucher instead.
  await tap(app, '团队满50人')
  await press(app, '申请升级')
  await reads(app, '暂未达到升级门槛')
  await press(app, '返回首页')
  await reads(app, '云仓')

  await open(app, 'upgrade_apply')
  await choose(app, '选择级别')
  await tap(app, '线下打款50万元')
  await press(app, '申请升级')
  await press(app, '确认升级')
  await reads(app, '请上传支付凭证')
  // The listener must be there before the click, as the file chooser is announced only once.
  const chooser = app.page.waitForEvent('filechooser')
  await app.page.getByRole('button', { name: '支付凭证' }).click()
  await (await chooser).setFiles('public/static/image/me/avatar.png')
  // The delete button appears with the uploaded picture, so the reload can't come before it.
  await app.page.getByRole('button', { name: '删除' }).waitFor()
  // After the reload neither level, condition nor voucher is given again. The confirmation can
  // only succeed if the page has kept them all.
  await app.page.reload()
  await press(app, '确认升级')
  await press(app, '确定')
  await reads(app, '申请已提交，请等待审核')
})

test.for([
  ['分销商', 'agent_new_list', ''],
  ['特约经销商', 'purchase_number?id=', ''],
  ['特约经销商', 'audit_detail?id=', 'without an answer'],
] as const)('opening a %s leads to %s %s', async ([level, next, isLost], { app }) => {
  // Set before the page opens, so that the answer to the opening itself is lost. The app then has
  // to lead to audit_detail, where the payment is still on offer, instead of to the purchase.
  if (isLost) await loseAnswers(app, '/api/agent/open')
  await open(app, 'agent_new')
  await choose(app, '选择级别', level)
  await fill(app, '手机号码', '13900139000')
  await fillApplicant(app)
  await press(app, '开通')
  await press(app, '确认')
  // Only a part of the address is compared, because the id behind "id=" is given by the server.
  await expect.poll(() => app.page.url()).toContain(next)
  if (isLost) await reads(app, '去支付')
})

test('a stranger looks a certificate up with a texted code', async ({ app }) => {
  await open(app, 'book?type=1', 'none')
  await choose(app, '渠道品牌')
  // The number is typed with spaces, as people copy it, and the search has to cope with them.
  await fill(app, '查询条件', '138 0013 8004')
  await press(app, '查询')
  await fill(app, '手机号', '13900139000')
  await press(app, '获取验证码')
  await reads(app, 's后可重发')
  // The phone drops the page while the code is looked up in another app.
  await app.page.reload()
  // Only the code is typed after the reload; the brand, the query and the phone number must have
  // survived it.
  await app.page.getByPlaceholder('请输入验证码').fill('888888')
  await press(app, '查询')
  await app.page.getByAltText('授权证书').waitFor()
})

test('a consumer is confirmed, and another is made a member at once', async ({ app }) => {
  await open(app, 'invite_consumer')
  await tap(app, '待确认')
  await press(app, '通过')
  await press(app, '确认')
  await reads(app, '已通过')

  await open(app, 'open_consumer')
  await fill(app, '手机号码', '13900139000')
  await fill(app, '真实姓名', '王小明')
  await press(app, '直接开通')
  await press(app, '确定')
  await reads(app, '开通成功')
  // Read after one consumer was confirmed and another opened, so the figure reflects both.
  await open(app, 'invite_consumer')
  await reads(app, '库存：47')
})

test('a membership is opened by a purchase', async ({ app }) => {
  await open(app, 'open_consumer')
  await fill(app, '手机号码', '13900139000')
  await fill(app, '真实姓名', '王小明')
  await press(app, '购买商品开通')
  await reads(app, '购买以下')
  await tap(app, '氨基酸洁面乳')
  const chooser = app.page.getByRole('dialog')
  // An exact match, so that a longer text with 120g in it isn't clicked.
  await chooser.getByText('120g', { exact: true }).click()
  await chooser.getByRole('button', { name: '立即下单' }).click()
  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '开通成功')
  // Back on the form, the same phone number must now be refused, which shows that the payment has
  // made its owner a member.
  await app.page.goBack()
  await press(app, '购买商品开通')
  await reads(app, '该手机号已是会员')
  await open(app, 'invite_consumer')
  await reads(app, '王小明')
})

test('an unfinished purchase comes before the next opening', async ({ app }) => {
  // The login comes first: it puts the page on the site, whose localStorage is written next, and
  // its user and company are those named in the key.
  await app.logIn(2001, 'dealer')
  await app.page.evaluate(() => {
    localStorage.setItem(
      'velmora:user::velmora-dealer_2001_tran',
      JSON.stringify({ transNo: 'T1', apply_id: 200800, shiftGoods: [] }),
    )
  })
  await open(app, 'agent_new')
  await reads(app, '您还有未完成的开通记录')
  // An exact match picks the button and not a sentence that contains the word.
  await app.page.getByRole('dialog').getByText('继续', { exact: true }).click()
  await press(app, '放弃')
  await app.page.getByRole('button', { name: '选择级别' }).waitFor()
})
