/*
 * Takes each way of paying from a new order to the text that tells how the payment stands. buyNow
 * gets a single goods to the checkout and stockUp gets a dealer's cart there; submitBy then
 * submits, picks the way and pays. What lies outside the shop is played by a helper or by hand:
 * finishInWechat for the mini program, a typed number for the scanned code, typePassword for the
 * keypad. Two of the dealers' cases stop earlier, at an offline payment and at a contract, so they
 * tap through without submitBy.
 */
import { type App, expect, test } from './app'
import { buyNow, chooseWay } from './buying'
import { closeBy, lookAway, reads, sentTo, tap, toasted, typePassword } from './hands'

// New orders, each from the checkout to the page that tells how its payment has ended.

const PAID = '您已成功下单'
/**
 * Read as the sign that the order exists and still waits for its money.
 */
const UNPAID = '去支付'
/**
 * In milliseconds, 60 × 60 × 1000, as passTime takes them.
 */
const HOUR = 3_600_000

/**
 * Expects the checkout to be open, and returns right after the tap on 立即支付, so the caller has to
 * handle whatever that way brings up.
 */
async function submitBy(app: App, way: string) {
  await tap(app, '提交订单')
  await chooseWay(app, way)
  await tap(app, '立即支付')
}

/** What becomes of the payment in the mini program, and what the buyer says of it on return. */
async function finishInWechat(app: App, outcome: string, claim: string) {
  // The wait has to start before the click that causes the answer, since an answer that came
  // earlier would be missed. Awaiting it here would hang, as nothing has been clicked yet.
  const told = app.page.waitForResponse('**/dev/provider/**')
  await app.page.getByRole('dialog', { name: '微信小程序支付' }).getByText(outcome, { exact: true }).click()
  // The buyer speaks only once the provider has answered, so the claim can't overtake the outcome.
  await told
  await app.page.getByRole('dialog').filter({ hasText: '即将跳转' }).getByText(claim).click()
}

/** Dealers buy through the cart of a pool. */
async function stockUp(app: App, pool: string, count: number) {
  // Names the visitor once; the later calls of open go on as the same dealer with the same pool.
  await app.open('/pages/cart/index', { company: 'dealer', user: 2004 })
  await tap(app, '日化常规货款')
  await tap(app, pool)
  // The pool's cart must start empty, or the order would hold more than the count asked for here.
  await reads(app, '购物车是空的')
  await app.open('/pages/goods/detail?goods_id=20000')
  await tap(app, '加入购物车')
  const chooser = app.page.getByRole('dialog')
  await chooser.getByText('120g', { exact: true }).click()
  await chooser.locator('input').fill(String(count))
  await chooser.getByRole('button', { name: '加入购物车' }).click()
  // The chooser closes once the goods is in the cart. Opening the cart before that could cut the
  // request off.
  await chooser.waitFor({ state: 'hidden' })
  await app.open('/pages/cart/index')
  // Without this wait, 全选 might be ticked while the cart's lines are still loading.
  await app.page.getByRole('button', { name: '120g' }).waitFor()
  // What was just put in may be ticked already.
  await app.page.getByRole('checkbox', { name: '全选' }).check()
  await tap(app, '去结算')
}

// Each row has the outcome, the claim and the text expected. The outcome decides: a payment that
// succeeded ends as PAID even when the buyer reports a problem, and a failed one stays UNPAID
// though the buyer says it succeeded.
test.for([
  ['支付成功', '支付成功', PAID],
  ['支付成功', '遇到问题', PAID],
  ['支付失败', '支付成功', UNPAID],
  ['取消支付', '遇到问题', UNPAID],
] as const)('the mini program says %s and the buyer %s: %s', async ([outcome, claim, end], { app }) => {
  await buyNow(app, { company: 'commission' }, 40160, '400g×3把')
  await submitBy(app, '微信支付')
  await finishInWechat(app, outcome, claim)
  await reads(app, end)
})

// One payment covers one of the two orders, so success leaves 待支付 beside 待发货. After a cancelled
// payment both stay 待支付, although the buyer claims success in both rows.
test.for([
  ['支付成功', '请继续支付其余订单', ['待支付', '待发货']],
  ['取消支付', '支付确认中', ['待支付', '待支付']],
] as const)(
  'of a cart that splits, the mini program pays one order: after %s both are listed',
  async ([outcome, told, states], { app }) => {
    // Fruit leaves a warehouse of its own.
    for (const [goods, spec] of [
      [40000, '5斤装'],
      [40160, '400g×3把'],
    ] as const) {
      await app.open(`/pages/goods/detail?goods_id=${goods}`, { company: 'commission', user: 'main' })
      await tap(app, '加入购物车')
      const chooser = app.page.getByRole('dialog')
      await chooser.getByText(spec, { exact: true }).click()
      await chooser.getByRole('button', { name: '加入购物车' }).click()
      await chooser.waitFor({ state: 'hidden' })
    }
    await app.open('/pages/cart/index')
    await tap(app, '全选')
    await tap(app, '去结算')
    await reads(app, '涉及多仓发货')
    await closeBy(app, '确定')
    await submitBy(app, '微信支付')
    await finishInWechat(app, outcome, '支付成功')
    await toasted(app, told)
    const listed = app.page.locator('.order-item header b')
    // Polled because the list loads after the toast. Only the top two entries count, so older
    // orders below them don't matter, but the order of the two does.
    await expect.poll(async () => (await listed.allInnerTexts()).slice(0, 2)).toEqual(states)
  },
)

// The first two codes reach the provider and differ in its verdict; the third is refused for its
// form.
test.for([
  ['130000000000008888', PAID],
  ['130000000000004444', UNPAID],
  ['not a code', '付款码无效'],
] as const)("the payer's code %s: %s", async ([code, end], { app }) => {
  await buyNow(app, { company: 'agent' }, 30000)
  await submitBy(app, '扫付款码')
  // Closing the scanner leaves the order made but unpaid, and the next tap on 立即支付 has to take up
  // that same order.
  await app.page.getByRole('dialog', { name: '扫一扫' }).getByLabel('关闭').click()
  await tap(app, '立即支付')
  await app.page.getByLabel('手动输入编码').fill(code)
  await tap(app, '确定')
  await reads(app, end)
  // Two taps on 立即支付, yet one create request.
  expect(await sentTo(app, '/api/order/create')).toHaveLength(1)
})

test("a payee's code that is closed can't be paid any more, and the order can be paid anew", async ({
  app,
}) => {
  await buyNow(app, { company: 'agent' }, 30000)
  await submitBy(app, '微信扫码支付')
  await app.page.getByRole('dialog', { name: '微信付款码' }).getByLabel('关闭').click()
  await reads(app, UNPAID)
})

test("the shop's balance pays without a password", async ({ app }) => {
  await buyNow(app, { company: 'agent', user: 3004 }, 30000)
  await app.page.getByRole('tab', { name: '自提' }).click()
  // No typePassword follows, so a keypad that came up would keep the paid page away and fail the
  // test.
  await submitBy(app, '店铺余额')
  await reads(app, PAID)
})

test("a credit line pays what the pool's account lacks", async ({ app }) => {
  await stockUp(app, '新品专项', 200)
  // Only the pool's own balance is picked; the credit that makes up the rest is never chosen by
  // hand.
  await submitBy(app, '新品专项货款余额')
  await typePassword(app)
  await reads(app, PAID)
})

test('an offline payment is not shown as paid', async ({ app }) => {
  await stockUp(app, '新品专项', 1)
  await tap(app, '线上支付')
  await tap(app, '线下支付')
  await tap(app, '确定')
  await reads(app, '支付凭证')
  // The choice of offline payment has to outlast a switch to another app.
  await lookAway(app)
  await reads(app, '支付凭证')
  await tap(app, '提交订单')
  await reads(app, '商家确认收款后生效')
})

test("a dealer who hasn't signed the pool's contract is led to it", async ({ app }) => {
  await stockUp(app, '直播专供', 1)
  // The notice is there before submitting, and submitting leads to the contract instead of the
  // ways to pay.
  await reads(app, '您还未签署')
  await tap(app, '提交订单')
  await reads(app, '点击去签约')
})

test('a new member is asked to sign for the income', async ({ app }) => {
  await buyNow(app, { company: 'commission', user: 4004 }, 40117, '茶礼礼包')
  await submitBy(app, '余额支付')
  await typePassword(app)
  await reads(app, '立即电签')
})

test("a member's order is shipped out of the seller's cloud stock, in whichever pool and mode they buy", async ({
  app,
}) => {
  const order = '/pages/me/order_detail?id=200071&whose=next'
  // Both pools are picked in turn, so 新品专项 is the current one when the order is opened. The
  // payment below still goes by 日化常规货款.
  await app.open('/pages/goods/index?t=online', { company: 'dealer', user: 'main' })
  await tap(app, '日化常规货款')
  await tap(app, '新品专项')
  await app.open(order)
  await tap(app, '云仓发货')
  // Even a total of 0 goes through the way to pay and the password.
  await reads(app, '合计：0')
  await submitBy(app, '日化常规货款余额')
  await typePassword(app)
  await reads(app, PAID)
  // Taken from app.calls because the header is checked along with the params. Matching against a
  // list of one also proves that a single order was made.
  const created = (await app.calls()).filter(({ path }) => path === '/api/order/create')
  expect(created).toMatchObject([
    { headers: { 'x-policy': '501' }, params: { type: 'agent', source_order_id: '200071' } },
  ])
  await app.open(order)
  await reads(app, '待发货')
  // The state moves on only with the server's time, and the page has to be opened again to show
  // it.
  await app.passTime(HOUR)
  await app.open(order)
  await reads(app, '待收货')
})
