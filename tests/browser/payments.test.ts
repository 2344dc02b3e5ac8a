import { type App, expect, test } from './app'
import { buyNow, chooseWay } from './buying'
import { decide, loseAnswers, reads, sentTo, tap, typePassword } from './hands'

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

const UNPAID_ORDER = '/pages/me/order_detail?id=100001'

async function payBy(app: App, way: string) {
  await chooseWay(app, way)
  await tap(app, '立即支付')
}

const ROADS: Record<string, Road> = {
  'a new order whose answer is lost leads to the orders': {
    pays: '/api/order/create',
    async walk(app) {
      await buyNow(app, { company: 'mall' }, 10160, '400g×3把')
      await loseAnswers(app, '/api/order/create')
      await tap(app, '提交订单')
      await payBy(app, '余额支付')
      await typePassword(app)
      await reads(app, '没有收到下单结果')
    },
    reads: '待发货',
  },
  'an order that is paid later is asked after when the answer is lost': {
    pays: '/api/order/pay/new',
    async walk(app) {
      await app.open(UNPAID_ORDER, { user: 'main' })
      await loseAnswers(app, '/api/order/pay/new')
      await tap(app, '去支付')
      await payBy(app, '余额支付')
      await typePassword(app)
    },
    reads: '待发货',
  },
  'the phone ends the app, and the order is paid in WeChat': {
    pays: '/api/order/pay/new',
    async walk(app) {
      await app.open(UNPAID_ORDER, { user: 'main' })
      await tap(app, '去支付')
      await payBy(app, '微信支付')
      await reads(app, '取消支付')
      await app.open(UNPAID_ORDER)
      await reads(app, '支付中')
      await decide(app, '微信支付', '确认付款')
    },
    reads: '待发货',
  },
}

test.for(Object.entries(ROADS))('%s', async ([, road], { app }) => {
  await road.walk(app)
  await reads(app, road.reads)
  expect(await sentTo(app, road.pays)).toHaveLength(1)
})
