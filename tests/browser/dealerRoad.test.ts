/*
 * One long run through a dealer's life: invitation, approval, first purchase, a junior of their
 * own, a shift of stock, and money moved between accounts and withdrawn. Three people take turns
 * in it, and each helper opens the app as the one who acts. The helpers share no variables but
 * build on what the earlier ones left on the server, so their order in the test matters, and a
 * changed amount has to be carried through to `expectBooks`.
 */
import { type App, expect, test } from './app'
import { CARD, enterCode, expectFlows } from './banking'
import { fillApplicant, lineOf, makePoster, typeCount } from './dealing'
import { choose, fill, fillAll, leaves, press, reads, tap, typePassword, uploadTo } from './hands'
import { logInByCode } from './loggingIn'

const SUPERIOR = { company: 'dealer', user: 2001 } as const
const NEWCOMER = { company: 'dealer', user: 2005 } as const
/**
 * The newcomer opens the junior's account with this number and the junior logs in with it, so both
 * have to use the same one.
 */
const JUNIORS_PHONE = '13900139000'
const GOODS = '洁面乳'

const commonAccount = ({ page }: App) => page.locator('.account', { hasText: '普通账户' })

async function applyByPoster(app: App) {
  // The poster is made first, as the company's main user; its link is then opened as the newcomer.
  await app.open(await makePoster(app, '市级代理', '首次进货60件'), NEWCOMER)
  await reads(app, '邀请您成为“市级代理”')
  await fillApplicant(app, '林小雅')
  await press(app, '提交')
  await reads(app, '申请已提交，请等待审核')
}

async function passApplication(app: App, name: string, auditor: typeof SUPERIOR | typeof NEWCOMER) {
  await app.open('/pages_sub/agent/audit_list', auditor)
  await tap(app, name)
  await press(app, '通过')
  await press(app, '确认')
  await reads(app, '审核完成')
}

/** The app opens on it. Sixty pieces at 75% of 79 yuan are 3555, of which WeChat takes 1500 at a time. */
async function makeFirstPurchase(app: App) {
  await app.open('', NEWCOMER)
  await reads(app, '首次进货需选满 60 件')
  await typeCount(lineOf(app, GOODS), 60)
  await press(app, '去结算')
  await press(app, '微信支付')
  // Each text shows what is open before a payment: 3555, then 3555 - 1500 = 2055, then 2055 - 1500
  // = 555.
  for (const told of ['本次订单金额3555元', '再支付 2055元', '再支付 555元']) {
    await reads(app, told)
    await press(app, '确定')
    await press(app, '支付成功')
  }
  await reads(app, '开通成功')
}

async function openJunior(app: App) {
  await app.open('/pages_sub/agent/agent_new', NEWCOMER)
  await choose(app, '选择级别', '分销商')
  await fill(app, '手机号码', JUNIORS_PHONE)
  await fillApplicant(app, '王小明')
  await press(app, '开通')
  await press(app, '确认')
  await reads(app, '审核中')
}

/**
 * The `\b` ends the number, so that 7 doesn't match a stock of 70.
 */
const expectStock = (app: App, count: number) =>
  expect.poll(() => lineOf(app, GOODS).innerText()).toMatch(new RegExp(`库存：${count}\\b`))

async function shiftToJunior(app: App, count: number) {
  await press(app, '我要移仓')
  await tap(app, '王小明')
  await reads(app, '更换成员')
  // A line without a quantity field can't be typed into, so it is left out.
  await typeCount(lineOf(app, GOODS).filter({ has: app.page.getByLabel('数量') }), count)
  await press(app, '确认移仓')
  await typePassword(app)
  await reads(app, '您已移仓成功')
}

const openCloudStock = (app: App) => app.open('/pages/warehouse/index', NEWCOMER)

async function openCloudStockAsJunior(app: App) {
  await app.open('/pages/warehouse/index', { user: 'none' })
  await logInByCode(app.page, JUNIORS_PHONE)
  await leaves(app, 'pages/login/index')
  // Opened again without naming a visitor, so that the login just made stays in force.
  await app.open('/pages/warehouse/index')
}

async function transferToNewcomer(app: App, yuan: string) {
  await app.open('/pages_sub/account/index', SUPERIOR)
  await commonAccount(app).getByText('转账', { exact: true }).click()
  await tap(app, '林小雅')
  await app.page.getByPlaceholder('请输入金额').fill(yuan)
  await tap(app, '立即转账')
  await press(app, '确定')
  await typePassword(app)
  await reads(app, '转账成功')
}

async function bindCardAndWithdraw(app: App, yuan: string) {
  await app.open('/pages_sub/account/index', NEWCOMER)
  await press(app, '提现')
  await press(app, '绑定卡号')
  await fillAll(app, { ...CARD, 真实姓名: '林小雅', 开户行: '中国农业银行' })
  await enterCode(app)
  await tap(app, '确认绑定')
  await press(app, '确定')
  // The applicant sees the card number masked, while the one who pays out is shown it in full.
  await reads(app, '6228 **** **** 0001')
  await fill(app, '本次提现金额', yuan)
  await tap(app, '立即提现')
  await press(app, '确定')
  await reads(app, '申请成功')
}

async function payWithdrawalOut(app: App, yuan: string) {
  await app.open('/pages_sub/account/record?type=1', SUPERIOR)
  await tap(app, yuan)
  await reads(app, CARD.银行卡号)
  await uploadTo(app, '添加图片')
  // The picture's button is enabled only later, and approving waits for that.
  await app.page.getByRole('button', { name: '查看图片', disabled: false }).waitFor()
  await press(app, '通过申请')
  await press(app, '通过')
  await reads(app, '审核通过')
}

async function expectBooks(app: App) {
  await app.open('/pages_sub/account/index', NEWCOMER)
  await commonAccount(app).getByText('182.03').click()
  // Amounts are in hundredths of a yuan, newest first. The account stood at 1.88: 1.88 + 300.50 =
  // 302.38, and 302.38 - 120.35 = 182.03.
  await expectFlows(app, ['提现', -12_035, 18_203], ['转账（林晓晴）', 30_050, 30_238])

  // The superior began with 1286.50, and gets back what she has paid out of her own pocket.
  await app.open('/pages_sub/account/index', SUPERIOR)
  await commonAccount(app).getByText('余额').click()
  // 1286.50 - 300.50 = 986.00 after the transfer, and 986.00 + 120.35 = 1106.35 after the
  // withdrawal.
  await expectFlows(app, ['下级提现（新朋友小雅）', 12_035, 110_635], ['转账（新朋友小雅）', -30_050, 98_600])
}

test('a newcomer becomes a dealer, buys stock, shifts some and withdraws', async ({ app }) => {
  await applyByPoster(app)
  await passApplication(app, '林小雅', SUPERIOR)
  await makeFirstPurchase(app)

  await openJunior(app)
  await passApplication(app, '王小明', NEWCOMER)
  await openCloudStock(app)
  await expectStock(app, 60)
  await shiftToJunior(app, 7)
  await openCloudStock(app)
  // Of the 60 pieces 7 have gone, which leaves 53 here and 7 with the junior.
  await expectStock(app, 53)
  await openCloudStockAsJunior(app)
  await expectStock(app, 7)

  await transferToNewcomer(app, '300.5')
  await bindCardAndWithdraw(app, '120.35')
  await payWithdrawalOut(app, '120.35')
  await expectBooks(app)
}, 900_000)
