/*
 * Follows one goods from its creation to the last entry in the books, with seller and buyer taking
 * turns in the same app. Most steps open the app as the person they need, but some go on from the
 * page the step before left open, so their order matters. The amounts are kept in fen and derived
 * from one purchase of three pieces and the return of one. In the end the buyer's balance, the
 * shop's account, the bill, the invoice and the stock must all tell the same story.
 */
import { type App, expect, test } from './app'
import { expectFlows, toFen } from './banking'
import { priced } from './buying'
import { choose, decide, fill, leaves, press, reads, tap, toasted, typePassword } from './hands'
import { fillGoods } from './selling'
import { joining } from './watching'

const SELLER = { company: 'agent', user: 3004 } as const
const BUYER = { company: 'agent', user: 3001 } as const
const GOODS = '手作桂花糕'

// In fen. Three pieces at 39.90 are 119.70. The freight is 6.00 + 2 × 2.00, and the coupon takes off 20.00.
const PAID = 10_970
// One piece bears a third of the coupon and none of the freight: 99.70 / 3, rounded up.
const REFUNDED = 3324
/**
 * What the buyer has before the purchase, 1,286.50. Less 109.70 and plus 33.24 it comes to the
 * 1,210.04 read at the end.
 */
const BUYERS_BALANCE = 128_650

const rowOf = ({ page }: App, text: string) => page.getByRole('listitem').filter({ hasText: text })
const buttonWith = ({ page }: App, name: string | RegExp) => page.getByRole('button', { name }).first()

async function openAsSeller(app: App, entry: string | RegExp) {
  await app.open('/pages/index?name=me', SELLER)
  await buttonWith(app, entry).click()
}

async function createGoods(app: App) {
  await openAsSeller(app, '新增商品')
  await fillGoods(app, { name: GOODS, price: '39.9', stock: '10' })
  await press(app, '确认')
  await reads(app, '创建成功')
}

async function openPreSaleShelf(app: App) {
  // Both start together, as joining would otherwise begin only once the page had opened.
  await Promise.all([joining(app), app.open('/pages_sub/live/index', SELLER)])
  await tap(app, '推流成功')
  await press(app, '商品')
  await tap(app, '预售货架')
}

async function offerInLiveRoom(app: App) {
  await openPreSaleShelf(app)
  await press(app, '添加')
  await app.page.getByRole('searchbox').fill(GOODS)
  await app.page.keyboard.press('Enter')
  await app.page.getByRole('checkbox', { name: GOODS }).click()
  await press(app, '确定')
  await leaves(app, 'pages_sub/live/customize')
  await rowOf(app, GOODS).getByRole('button', { name: '推送' }).click()
  await toasted(app, '推送成功')
}

/** An agent's customers come by the link of the agent's shop. */
async function takeCouponInLiveRoom(app: App) {
  // The inner address is encoded so that it stays a single parameter of the outer one.
  await app.open(`/pages/index?shop_id=3002&url=${encodeURIComponent('/pages_sub/live/live_list')}`, BUYER)
  await Promise.all([joining(app), buttonWith(app, /直播中.*掌柜宠粉日/).click()])
  await press(app, '领券')
  await rowOf(app, '新人见面礼').getByText('立即领取').click()
  await rowOf(app, '新人见面礼').getByText('已领取').waitFor()
  // The buyer stays in the live room, where the purchase goes on. The dialog must be gone first,
  // as the next step opens the coupons again.
  await app.page.keyboard.press('Escape')
  await app.page.getByRole('dialog').waitFor({ state: 'hidden' })
}

async function buyThreeWithCoupon(app: App) {
  const { page } = app
  await press(app, '领券')
  await rowOf(app, '新人见面礼').getByText('去使用').click()
  await rowOf(app, GOODS).getByText('用券购买').click()
  await page.locator('.bottom-bar').getByRole('button', { name: '立即购买' }).click()
  await page.getByRole('dialog').getByRole('textbox', { name: '数量' }).fill('3')
  await press(app, '立即下单')
  await priced(app)
  await choose(app, '配送方式', '快递配送')
  await page.getByRole('button', { name: '新人见面礼' }).waitFor()
  // A total still being worked out is marked pending and skipped. Waiting for 109.70 makes sure
  // that three pieces, freight and coupon are all counted before the order is placed.
  await expect.poll(() => page.locator('.bar-total:not(.pending)').last().innerText()).toBe('合计：109.70')
  await tap(app, '提交订单')
  await tap(app, '立即支付')
  await typePassword(app)
  await reads(app, '您已成功下单')
}

/** A shop's own goods bear no codes to scan. */
async function ship(app: App) {
  await openAsSeller(app, /待发货/)
  await tap(app, GOODS)
  await reads(app, '订单总额')
  await press(app, '本地发货')
  // The buyer looks for this number when confirming the receipt.
  await fill(app, '快递单号', 'SF20260001')
  await choose(app, '物流公司')
  await press(app, '确定发货')
  await press(app, '发货')
  await reads(app, '发货成功')
}

/**
 * Ends on the page of the finished order, where the return begins.
 */
async function confirmReceipt(app: App) {
  await app.open('/pages/me/order_list?w=me&t=delivering', BUYER)
  await tap(app, GOODS)
  await reads(app, 'SF20260001')
  await press(app, '确认收货')
  await press(app, '已收货')
  await app.page.getByRole('heading', { name: '已完成' }).waitFor()
}

async function returnOnePiece(app: App) {
  const { page } = app
  await tap(app, '申请售后')
  await tap(app, '我要退货退款')
  // Going from three pieces to two allows 99.70 × 2 / 3 = 66.47, and going to one allows 33.24,
  // both rounded up.
  for (const left of ['66.47', '33.24']) {
    await page.getByLabel('减少').click()
    await reads(app, `最多可退¥${left}元`)
  }
  await choose(app, '退货原因')
  await tap(app, '提交申请')
  await page.locator('article', { hasText: GOODS }).getByText('查看详情').click()
  // The decisions on the return are made by this number.
  const number = await buttonWith(app, /^S\d+$/).innerText()

  await decide(app, number, '同意申请')
  // The decision is not made on this page, so a reload fetches the new state.
  await page.reload()
  await press(app, '填写单号')
  await page.getByPlaceholder('输入物流单号').fill('SF20260002')
  await choose(app, '物流公司')
  await page.getByRole('dialog', { name: '填写单号' }).getByText('确定').click()
  await reads(app, '物流运单：SF20260002')
  for (const step of ['确认收货', '退款到账']) await decide(app, number, step)
  await page.reload()
  await reads(app, '实际退款金额：33.24 元')
}

/** Neither the freight nor the refund is invoiced: 99.70 - 33.24. */
async function askForInvoice(app: App) {
  await app.open('/pages_sub/invoice/index', BUYER)
  await tap(app, '开具发票')
  await tap(app, '66.46元')
  await press(app, '下一步')
  await reads(app, '选择已保存的抬头')
  await tap(app, '提交')
  await reads(app, '申请中')
  // The amount can also stand on pages that are hidden, so only a visible one counts.
  await app.page.getByText('66.46').filter({ visible: true }).first().waitFor()
}

/** Leaves the shop's account open. */
async function readShopAccount(app: App) {
  await openAsSeller(app, '资金管理')
  await tap(app, '店铺账户')
  const read = async () => {
    const screen = await app.page.locator('[data-route$="funds_account"]').innerText()
    // Takes the figure that follows a label, thousands commas included. The labels go into the
    // pattern as they are, which works because their brackets are full-width and form no group.
    const after = (label: string) => toFen(new RegExp(`${label}\\s*([\\d,.]+)`).exec(screen)?.[1])
    return { total: after('账户总额（元）'), toCome: after('待入账') }
  }
  // The page may show before its figures do, so a total above zero is awaited before both are
  // read.
  await expect.poll(async () => (await read()).total).toBeGreaterThan(0)
  return read()
}

async function expectStock(app: App, figures: RegExp) {
  await openAsSeller(app, '商品管理')
  await expect.poll(() => buttonWith(app, GOODS).innerText()).toMatch(figures)
}

async function expectSettledBill(app: App, bill: RegExp) {
  await openAsSeller(app, '资金管理')
  await tap(app, '结算账单')
  await expect.poll(() => buttonWith(app, '订单号').innerText()).toMatch(bill)
  await buttonWith(app, '订单号').click()
  await tap(app, '查看订单')
  // The bill must lead to the order as the seller sees it.
  await app.page.waitForURL(/order_detail\?id=\d+&whose=seller$/)
}

async function expectBuyersBooks(app: App) {
  await app.open('/pages/member/balance', BUYER)
  await reads(app, '1,210.04')
  await press(app, '流水明细')
  // The latest entry comes first, each with its amount and the balance after it: 1,286.50 - 109.70
  // = 1,176.80, then 1,176.80 + 33.24 = 1,210.04.
  await expectFlows(
    app,
    ['退款', REFUNDED, BUYERS_BALANCE - PAID + REFUNDED],
    ['订单支付', -PAID, BUYERS_BALANCE - PAID],
  )
}

async function expectShopsBooks(app: App, { total, toCome }: { total: number; toCome: number }) {
  // The shop keeps 109.70 - 33.24 = 76.46, the figure the bill shows too. What is to come is back
  // where it was before the sale.
  expect(await readShopAccount(app)).toEqual({ total: total + PAID - REFUNDED, toCome })
  await press(app, '流水明细')
  await expectFlows(app, ['退款', -REFUNDED, total + PAID - REFUNDED], ['订单收入', PAID, total + PAID])
  await expectSettledBill(app, /76\.46\s+已完成/)
}

test('a new goods is sold live, shipped, partly refunded and invoiced, and the books agree', async ({
  app,
}) => {
  // Read before anything is sold, since the later figures of the shop are measured against it.
  const shop = await readShopAccount(app)
  await createGoods(app)
  await offerInLiveRoom(app)

  await takeCouponInLiveRoom(app)
  await buyThreeWithCoupon(app)
  await ship(app)
  // Ten in stock less three sold leaves seven. The returned piece later makes it eight, with two
  // sold.
  await expectStock(app, /库存:\s*7\s+销量:\s*3/)
  // Until the buyer confirms the receipt, the payment is only to come and the total stays as it
  // was.
  expect(await readShopAccount(app)).toEqual({ total: shop.total, toCome: shop.toCome + PAID })

  await confirmReceipt(app)
  await returnOnePiece(app)
  await askForInvoice(app)

  await expectBuyersBooks(app)
  await expectShopsBooks(app, shop)
  await expectStock(app, /库存:\s*8\s+销量:\s*2/)
}, 900_000)
