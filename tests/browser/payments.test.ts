/*
 * Runs a table of mishaps around paying, one test for each entry. A road walks to the point where
 * its user might pay again; the loop at the end then looks for the text that should stand there,
 * and counts the requests that took the money. Mishaps are made by swallowing an answer, by
 * reloading or reopening the app, or by letting the provider's notice come late. They have to be
 * prepared before the tap that they are to hit.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { type App, expect, test } from './app'
import { buyNow, chooseWay, priced } from './buying'
import { lineOf, typeCount } from './dealing'
import {
  decide,
  fill,
  lookAway,
  loseAnswers,
  press,
  reads,
  sentTo,
  showCode,
  tap,
  typePassword,
} from './hands'
import { scan } from './selling'

// What happens to payments on phones: an answer gets lost, the server hears late of what was paid, the phone
// ends the app. Each road ends where its user would pay again.

interface Road {
  /** The call that takes the money, or moves it. The server gets it once. */
  pays: string
  /** From the first tap, past the mishap, to where the user comes back. */
  walk(app: App): Promise<unknown>
  /** What stands there. */
  reads: string
}

/**
 * Two roads pay this order, so each has to find it unpaid at its start.
 */
const UNPAID_ORDER = '/pages/me/order_detail?id=100001'

/** The phone hears at once that it is paid, and the server doesn't. */
const LATE = '支付成功，稍后通知'

/**
 * Ends with the tap on pay. The caller goes on as the way demands: a password for the balance, an
 * outcome for WeChat.
 */
async function payBy(app: App, way: string) {
  await chooseWay(app, way)
  await tap(app, '立即支付')
}

/** A bill of one piece, at checkout. */
async function billForMember(app: App) {
  // Leaves the bill open at the button that collects the money. The scanned piece costs 19.90, the
  // sum that the roads press; on credit the button says 0.00.
  await app.open('/pages_third/pos/index', { company: 'admin', user: 5004 })
  await scan(app, '商品条码开单', '69500000')
  await reads(app, '合计：')
  await press(app, '选好了')
  // The bill starts out for a passing customer, and is given to a member here.
  await tap(app, '散客')
  await tap(app, '吴桐')
}

async function rechargeByWechat(app: App) {
  await app.open('/pages_sub/account/recharge?type=1', { company: 'dealer', user: 'main' })
  await fill(app, '充值金额', '19.99')
  await tap(app, '微信支付')
  await tap(app, '立即充值')
  // The payment has to be open before the provider can confirm it. This button shows that it is.
  await reads(app, '取消支付')
  // Confirmed at the provider and not by a tap in the app, so the caller decides how the app comes
  // to know.
  await decide(app, '微信支付', '确认付款')
}

/**
 * The key becomes the name of the test, and `pays` is matched against the requests sent. A road
 * whose money moves by another call needs that call here, or the count proves nothing.
 */
const ROADS: Record<string, Road> = {
  'a new order whose answer is lost leads to the orders': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
      // Set after the checkout has opened, and before the tap. The order itself reaches the
      // server, and just its answer is missing.
      await loseAnswers(app, '/api/order/create')
      await tap(app, '提交订单')
      await payBy(app, '余额支付')
      await typePassword(app)
      await reads(app, '没有收到下单结果')
    },
    reads: '待发货',
  },
  'the phone ends the app while an order is placed': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
      await loseAnswers(app, '/api/order/create')
      // The wait is set up before the taps, so a quick request can't slip past. It is awaited
      // after the password, since leaving earlier could cut the order off before it is sent.
      const placed = app.page.waitForRequest('**/api/order/create')
      await tap(app, '提交订单')
      await payBy(app, '余额支付')
      await typePassword(app)
      await placed
      // The same goods once more, as a user would do who believes that nothing happened.
      // Submitting must bring up the earlier order instead of placing another.
      await buyNow(app, {}, 10160, '400g×3把')
      await tap(app, '提交订单')
    },
    reads: '上一次下单没有收到结果',
  },
  'a new order is paid, and the server hears of it later': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
      await tap(app, '提交订单')
      await payBy(app, '微信支付')
      await tap(app, LATE)
      // The phone calls it paid but the server doesn't know yet, so the order may not offer to be
      // paid again.
      await tap(app, '查看订单')
    },
    reads: '支付确认中',
  },
  'a place in a group is paid, and the server hears of it later': {
    pays: '/api/order/create',
    async walk(app) {
      await app.open('/pages_third/me/group_detail?group_id=1135&og_id=11351', { user: 'main' })
      await press(app, '我要参团')
      // `exact` keeps texts that merely contain the name of the spec from matching.
      await app.page.getByRole('dialog').getByText('2个装', { exact: true }).click()
      await press(app, '拼团购买')
      await tap(app, '提交订单')
      await payBy(app, '微信支付')
      await tap(app, LATE)
    },
    reads: '支付确认中',
  },
  'a course is paid, and the server hears of it later': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { user: 1004 }, 10113)
      await tap(app, '提交订单')
      await payBy(app, '微信支付')
      await tap(app, LATE)
      await reads(app, '下单成功')
      // Leaves the checkout for the course itself, where it could be bought a second time. It has
      // to show the pending payment instead.
      await app.open('/pages_sub/dynamics/article_detail?id=101131')
    },
    reads: '支付确认中',
  },
  'an order for the cloud stock whose answer is lost leads to the orders': {
    pays: '/api/reserve/commit',
    async walk(app) {
      await app.open('/pages/goods/detail?goods_id=20120', { company: 'dealer', user: 'main' })
      await tap(app, '加入购物车')
      const chooser = app.page.getByRole('dialog')
      // The page has a button of the same name, so the tap is confined to the dialog.
      await chooser.getByRole('button', { name: '加入购物车' }).click()
      // Leaving for the cart while the dialog is still open could cut off the adding.
      await chooser.waitFor({ state: 'hidden' })
      await app.open('/pages/cart/index')
      await tap(app, '全选')
      await tap(app, '去结算')
      await priced(app)
      await loseAnswers(app, '/api/reserve/commit')
      await tap(app, '提交订单')
      await payBy(app, '余额')
      await typePassword(app)
      await reads(app, '没有收到下单结果')
    },
    reads: '待确认',
  },
  'an order that is paid later is asked after when the answer is lost': {
    pays: '/api/order/pay/new',
    async walk(app) {
      await app.open(UNPAID_ORDER, { user: 'main' })
      // The order exists already, so what gets lost is the answer to its payment. Nothing is
      // tapped after the password: the page has to ask and come to the paid state by itself.
      await loseAnswers(app, '/api/order/pay/new')
      await tap(app, '去支付')
      await payBy(app, '余额支付')
      await typePassword(app)
    },
    reads: '待发货',
  },
  'a credit sale whose answer is lost is found among the orders': {
    pays: '/api/order/create',
    async walk(app) {
      await billForMember(app)
      // On credit nothing is collected now, so the button below reads 0.00 and not 19.90.
      await app.page.getByRole('switch', { name: '赊销' }).click()
      await loseAnswers(app, '/api/order/create')
      await press(app, '收款￥0.00')
      await press(app, '知道了')
      await reads(app, '没有收到下单结果')
      await press(app, '查看结果')
      // The cashier recognises the sale among the orders, and it ends as a success without being
      // sent again.
      await press(app, '是这一单')
    },
    reads: '赊销成功',
  },
  'cash whose answer is lost is found among the orders': {
    pays: '/api/order/create',
    async walk(app) {
      await billForMember(app)
      await loseAnswers(app, '/api/order/create')
      await press(app, '收款￥19.90')
      await tap(app, '线下支付')
      await press(app, '确定')
      await press(app, '知道了')
      // Confirming again is what would charge twice. It leads to the orders found instead, where
      // the cashier picks this one.
      await press(app, '确定')
      await press(app, '是这一单')
    },
    reads: '收款成功',
  },
  "a payer's code whose answer is lost is charged once": {
    pays: '/api/order/create',
    async walk(app) {
      await billForMember(app)
      await loseAnswers(app, '/api/order/create')
      await press(app, '收款￥19.90')
      await tap(app, '扫付款码')
      // The customer's code is shown to the camera once. The second press on collect below must
      // not ask for it again, but offer the order that came of the first.
      await showCode(app, '130000000000008888')
      await press(app, '知道了')
      await press(app, '收款￥19.90')
      await press(app, '是这一单')
    },
    reads: '收款成功',
  },
  'the cashier goes back while the customer has paid by the code': {
    pays: '/api/order/create',
    async walk(app) {
      await billForMember(app)
      await press(app, '收款￥19.90')
      await tap(app, '微信扫码支付')
      await reads(app, '让客户扫一扫收款码')
      // The customer has paid, but the server isn't told. Going back now must not let the bill be
      // collected anew as if it were unpaid.
      await decide(app, '微信', '支付成功，稍后通知')
      await app.page.goBack()
    },
    reads: '收款确认中，未付款可恢复账单',
  },
  'the phone ends the app, and the order is paid in WeChat': {
    pays: '/api/order/pay/new',
    async walk(app) {
      await app.open(UNPAID_ORDER, { user: 'main' })
      await tap(app, '去支付')
      await payBy(app, '微信支付')
      await reads(app, '取消支付')
      // Opening an address anew stands for an app that was ended: what the sheet knew is gone, and
      // the order has to tell that a payment is under way.
      await app.open(UNPAID_ORDER)
      await reads(app, '支付中')
      // Confirmed while the order is on show and with no tap to follow, so the page has to notice
      // the change by itself.
      await decide(app, '微信支付', '确认付款')
    },
    reads: '待发货',
  },
  'the phone drops the app while a new order is paid in WeChat': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
      await tap(app, '提交订单')
      await payBy(app, '微信支付')
      await reads(app, '取消支付')
      // The reload happens at the checkout, with the payment still open. The new order has to be
      // found again from there, before the money is confirmed.
      await app.page.reload()
      await reads(app, '支付中')
      await decide(app, '微信支付', '确认付款')
    },
    reads: '待发货',
  },
  'a recharge whose answer is lost is looked for in the flows': {
    pays: '/api/recharge/pay',
    async walk(app) {
      // The amount comes with the address, 19.99, and turns up again in the notice and as +19.99
      // in the flows.
      await app.open('/pages_sub/account/recharge?type=1&m=19.99', { company: 'dealer', user: 'main' })
      await app.page.locator('form').getByText(/余额/).first().click()
      await loseAnswers(app, '/api/recharge/pay')
      await tap(app, '立即充值')
      await typePassword(app)
      await reads(app, '没有收到“充值 ¥19.99”的结果')
      await tap(app, '知道了')
      // The button that would recharge now carries this name. Tapping it offers a look at the
      // flows and sends nothing more.
      await tap(app, '支付确认中')
      await tap(app, '去查看')
    },
    reads: '+19.99',
  },
  'a recharge is paid in WeChat, which is left by the list of apps': {
    pays: '/api/recharge/pay',
    async walk(app) {
      await rechargeByWechat(app)
      // The user comes back without an outcome having been tapped in the app, so returning has to
      // be enough to make it ask.
      await lookAway(app)
    },
    reads: '充值金额 19.99元',
  },
  'the phone drops the page while a recharge is paid in WeChat': {
    pays: '/api/recharge/pay',
    async walk(app) {
      await rechargeByWechat(app)
      // The server answers before the page is there again.
      await app.page.route('**/recharge-*.js', async (route) => {
        // Holds back the page's script for half a second, long enough for the answer to be there
        // first.
        await sleep(500)
        await route.continue()
      })
      await app.page.reload()
      await reads(app, '充值成功')
      // The result has to outlast a second reload too. A form standing there again would invite a
      // second recharge.
      await app.page.reload()
    },
    reads: '充值金额 19.99元',
  },
  'a deposit that is paid while the app is gone is not demanded again': {
    pays: '/api/recharge/pay',
    async walk(app) {
      await app.open('/pages/index', { company: 'dealer', user: 2006 })
      await tap(app, '去缴纳')
      await tap(app, '微信支付')
      await tap(app, '立即充值')
      await reads(app, '取消支付')
      await app.open('/pages/index')
      // Until now this place demanded the deposit. The same demand would have the user pay twice.
      await reads(app, '您的保证金支付确认中')
      await tap(app, '去查看')
      // The form is reached while the payment is open, and its button says so. The provider
      // confirms only afterwards, and the page must then change by itself.
      await app.page.getByRole('button', { name: '支付确认中' }).waitFor()
      await decide(app, '微信支付', '确认付款')
    },
    reads: '充值成功',
  },
  'a shop opening whose notice is late is not paid again from its row': {
    pays: '/api/active/shop/add',
    async walk(app) {
      await app.open('/pages_third/active/open?id=6011&aid=601', { company: 'dealer', user: 'main' })
      // Waits for the number of free places, so that the opening is added to a page that has
      // loaded.
      await app.page.locator('.card', { hasText: '可用名额' }).getByText('4').waitFor()
      await press(app, '新增开店')
      await app.page.getByRole('dialog').locator('input').fill('陈掌柜')
      await app.page.keyboard.press('Enter')
      // The person found by the search has to be shown before adding, or there would be nobody to
      // add.
      await app.page.getByRole('dialog').getByText('总代理').waitFor()
      await press(app, '添加')
      await tap(app, '微信支付')
      await press(app, '确认支付')
      await press(app, LATE)
      // Here the same words are the button in the new shop's row. Pressing it gives an explanation
      // instead of a payment.
      await press(app, '支付确认中')
      await reads(app, '支付确认中，请稍后查看结果')
      // Shows that the press on the row sent nothing to this address, on top of the single `add`
      // that is counted at the end.
      expect(await sentTo(app, '/api/common/jumpUrl')).toEqual([])
      await decide(app, '微信支付', '通知到达')
    },
    reads: '已开通',
  },
  'a loan whose notice is late is not paid back again': {
    pays: '/api/order/pay/new/engine',
    async walk(app) {
      const detail = '/pages_third/form/detail?formId=1003&recordId=100301'
      await app.open(detail, { company: 'admin', user: 'main' })
      await press(app, '归还借款')
      await chooseWay(app, '微信支付')
      await press(app, '立即支付')
      await press(app, LATE)
      // The button that paid the loan back has turned into this one, and a press on it just tells
      // the user to wait.
      await press(app, '支付确认中')
      await reads(app, '支付确认中，请稍后查看结果')
      await decide(app, '微信支付', '通知到达')
      // The pending mark has to go first, so that the closing text is read from the page after the
      // notice.
      await app.page.getByText('支付确认中').first().waitFor({ state: 'detached' })
    },
    reads: '0元',
  },
  'a first purchase goes on with the part that was paid while the app was gone': {
    pays: '/api/agent/stock/create',
    async walk(app) {
      const start = '/pages_sub/warehouse/purchase_number'
      await app.open(start, { company: 'dealer', user: 2008 })
      await typeCount(lineOf(app, '洁面乳'), 60)
      // One order is paid in parts: the button for the sum, the way, then the confirmation that
      // opens the first part.
      for (const name of ['去结算', '微信支付', '确定']) await press(app, name)
      await reads(app, '取消支付')
      await decide(app, '微信支付', '确认付款')
      await app.open(start)
      // The start page takes up the purchase where it stood. From 2055 left to 555 left, the
      // second part is 1500, and the third pays the last 555. The parts add no further `create`,
      // which is counted once.
      await reads(app, '您已成功支付第 1 笔，再支付 2055元')
      await press(app, '确定')
      await press(app, LATE)
      // The next part isn't offered while the notice for this one is outstanding.
      await reads(app, '支付确认中')
      await decide(app, '微信支付', '通知到达')
      await reads(app, '您已成功支付第 2 笔，再支付 555元')
      await press(app, '确定')
      await press(app, '支付成功')
    },
    reads: '您已经是“市级代理”了',
  },
  'the phone drops the app while a first purchase is paid in WeChat': {
    pays: '/api/agent/stock/create',
    async walk(app) {
      await app.open('/pages_sub/warehouse/purchase_number', { company: 'dealer', user: 2008 })
      await typeCount(lineOf(app, '洁面乳'), 60)
      for (const name of ['去结算', '微信支付', '确定']) await press(app, name)
      await reads(app, '取消支付')
      // Paid before the reload, so the app hears of it on coming back and not from the sheet that
      // it had open.
      await decide(app, '微信支付', '确认付款')
      await app.page.reload()
    },
    reads: '您已成功支付第 1 笔，再支付 2055元',
  },
  'a roll-out whose answer is lost is looked for in the flows before the next try': {
    pays: '/api/bank/transfer',
    async walk(app) {
      await app.open('/pages_sub/account/transfer_funds?type=1&m=0.07', { company: 'dealer', user: 'main' })
      await reads(app, '货款账户')
      await loseAnswers(app, '/api/bank/transfer')
      // Two rounds of the same taps. The first sends the money and loses the answer; the second is
      // met by the question about the first and sends nothing, so the count stays at one.
      for (const next of ['没有收到“转出 ¥0.07”的结果', '上一次“转出 ¥0.07”没有收到结果']) {
        await tap(app, '确认转出')
        await press(app, '确定')
        await typePassword(app)
        await reads(app, next)
        // Just the first notice begins with these characters. The second is left open, because the
        // way to the flows is taken from it.
        if (next.startsWith('没有')) await tap(app, '知道了')
      }
      await tap(app, '去查看')
    },
    reads: '-0.07',
  },
  'a transfer whose answer is lost is looked for in the flows': {
    pays: '/api/policy/bank/transfer',
    async walk(app) {
      await app.open('/pages_sub/account/index?name=policy', { company: 'dealer', user: 'main' })
      await app.page
        .locator('.account', { hasText: '新品专项货款' })
        .getByText('转账', { exact: true })
        .click()
      await tap(app, '王海燕')
      await fill(app, '转账金额', '19.99')
      await loseAnswers(app, '/api/policy/bank/transfer*')
      await tap(app, '立即转账')
      await press(app, '确定')
      await typePassword(app)
      await reads(app, '没有收到“转账 ¥19.99”的结果')
      // Leads from the notice straight to the flows, where the amount with a minus shows that the
      // transfer did happen.
      await tap(app, '去查看')
    },
    reads: '-19.99',
  },
  "a credit whose answer is lost is looked for in the junior's account": {
    pays: '/api/policy/bank/recharge_to_sub',
    async walk(app) {
      await app.open('/pages_sub/warehouse/choose_sub?type=0&sub=2', { company: 'dealer', user: 'main' })
      await tap(app, '王海燕')
      await fill(app, '上账金额', '100')
      await loseAnswers(app, '/api/policy/bank/recharge_to_sub')
      await tap(app, '已收款，立即上账')
      await press(app, '确定')
      await typePassword(app)
      // The notice records the balance from before, 2060. With the 100 added the account has to
      // show 2,160.00, which tells the user that the credit arrived.
      await reads(app, '没有收到“上账 ¥100，此前余额 ¥2060”的结果')
      await tap(app, '去查看')
    },
    reads: '2,160.00',
  },
  'a withdrawal whose answer is lost is looked for in the flows': {
    pays: '/api/bank/new/cash_out',
    async walk(app) {
      await app.open('/pages_sub/account/withdraw?type=0&m=20', { user: 'main' })
      await reads(app, '6688')
      await loseAnswers(app, '/api/bank/new/cash_out')
      await tap(app, '立即提现')
      // This road goes on without a password, unlike the other movements of money from an account.
      await press(app, '确定')
      await reads(app, '没有收到“提现 ¥20”的结果')
      await tap(app, '去查看')
    },
    reads: '提现',
  },
  'an order whose codes are scanned gets them, though the phone ends the app when it is shipped': {
    pays: '/api/order/waybill/input',
    async walk(app) {
      const bind = '**/api/securityCode/dstribution/logistics'
      await app.open('/pages_sub/fake/scan?id=200071', { company: 'dealer', user: 'main' })
      for (const code of ['B200000N1', 'P200030N1']) await scan(app, '扫码出货', code)
      await press(app, '确认发货')
      await app.page.getByRole('switch', { name: '自行配送' }).click()
      // Cuts off the first binding of the codes, and no other. The shipping itself goes through,
      // which leaves the order shipped without its codes.
      await app.page.route(bind, (route) => route.abort(), { times: 1 })
      const binding = app.page.waitForRequest(bind)
      await press(app, '确定发货')
      await press(app, '发货')
      // The phone may end the app only once the binding has been tried; earlier the shipping might
      // not have been finished.
      await binding
      // A cut-off request has no response, so this waits for the next try. It is set up before the
      // page opens, as that try may come at once.
      const bound = app.page.waitForResponse(bind)
      await app.open('/pages/me/order_detail?id=200071&whose=seller')
      // Code 0 says that the server took the codes this time, while the shipping is still counted
      // once below.
      expect(await (await bound).json()).toMatchObject({ code: 0 })
    },
    reads: '待收货',
  },
}

// The order of the checks matters: the closing text is awaited first, so a second request that the
// app made on its way there is in the count.
test.for(Object.entries(ROADS))('%s', async ([, road], { app }) => {
  await road.walk(app)
  await reads(app, road.reads)
  expect(await sentTo(app, road.pays)).toHaveLength(1)
})
