/*
 * Drives the card pages as mounted components with canned answers, and checks what they send and
 * tell. `open` mounts one with a token and hands back views of the recorded requests, toasts and
 * dialogs; `type` and `tapText` act on the document as a user would. Timers are faked, so `pass`
 * has to move time on before results show. Several cases lose an answer by a timeout, to see that
 * money or codes aren't sent twice.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import CardDetail from './card_detail.vue'
import Deposit from './deposit.vue'
import Recharge from './recharge.vue'
import Redemption from './store_redemption.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const shown = () => document.body.textContent

/**
 * The modal answers false, so a question put through it counts as declined.
 */
async function open(component: Component, query: string, answers: Answers) {
  const { services, sent, feedback } = freshServices({ token: 'token', answers })
  const { page } = mountComponent(component, services, { url: `/pages_sub/storeCard/list?${query}` })
  await pass()
  return {
    posted: () => sent.filter(({ method }) => method === 'POST').map(({ params }) => params),
    modal: feedback.modal.mockResolvedValue(false),
    toasts: () => vi.mocked(feedback.toast).mock.calls.map(([text]) => text),
    async showAgain() {
      for (const { onShow } of page.listeners) onShow?.()
      await pass()
    },
  }
}

async function type(text: string) {
  // Takes the first field of the page, and fails the test at once when there is none.
  const field = document.querySelector<HTMLInputElement>('input, textarea') ?? expect.unreachable()
  field.value = text
  field.dispatchEvent(new Event('input'))
  await pass()
}

const DEPOSITS = { '/api/store/card/recharge/guide/recharge': {} }

// More than two decimals, leading zeros, signs and exponents are refused as zero is, before the
// question is asked.
test.each(['0', '0.00', '12.345', '01', '-1', '1e3'])('a deposit of %s is refused', async (yuan) => {
  const { toasts } = await open(Deposit, 'userId=3&cardId=5', DEPOSITS)
  await type(yuan)
  await tapText('充值')
  expect(toasts()).toEqual(['请输入正确的金额'])
  expect(shown()).not.toContain('确定给')
})

// The nickname is decoded once: `a%2526b` shows as `a%26b`. The amount is fixed by the first tap,
// so the 500 typed behind the question changes nothing, and 0.5 yuan goes out as 50 fen.
test('a deposit sends what was asked about, and nothing more while its page is leaving', async () => {
  const { posted } = await open(Deposit, 'userId=3&cardId=5&nickname=a%2526b', DEPOSITS)
  await type('0.5')
  await tapText('充值')
  await type('500')
  expect(shown()).toContain('确定给a%26b充值0.5元吗？')
  await tapText('确定')
  await pass(500)
  await tapText('充值')
  await tapText('确定').catch(() => {})
  expect(posted()).toEqual([{ amtRecharge: 50, pic: '', remark: '', cardId: '5', userId: '3' }])
})

test('a deposit whose answer is lost is looked for in the flows before the next try', async () => {
  const { posted, modal } = await open(Deposit, 'userId=3&cardId=5', {
    '/api/store/card/recharge/guide/recharge': new HttpFailure('timeout'),
  })
  await type('0.5')
  // The second round ends in the warning, which the mock declines, so the first request stays the
  // only one.
  for (let time = 0; time < 2; time++) for (const text of ['充值', '确定']) await tapText(text)
  expect(posted()).toHaveLength(1)
  expect(modal.mock.lastCall?.[0].content).toMatch(/上一次“充值 ¥0.5”没有收到结果.+请先查看储值流水/)
})

test('the chosen rule is paid wherever a reload puts it, and none once it has gone', async () => {
  let storeRule = [1, 2].map((ruleId) => ({ ruleId, rechargeAmount: ruleId * 10_000 }))
  const way = { payment: 'wxpay', paymentDetail: 'wxpay' }
  const { posted, toasts, showAgain } = await open(Recharge, 'cardId=5&rechargeEnable=1', {
    '/api/store/card/recharge/detail': () => ({ data: { storeRule } }),
    '/api/user/pay': { data: [{ ...way, name: '微信支付', paymentProcessType: 'wxpay' }] },
    '/api/recharge/pay': { data: { transId: 7 } },
    '/api/scan/recharge/result': { data: 'successful' },
  })
  // This picks rule 2, of 20,000 fen. The list then comes back reversed, so a choice kept by
  // position would pay rule 1.
  await tapText('200')
  storeRule = storeRule.toReversed()
  await showAgain()
  await tapText('立即充值')
  // Drops rule 2, now the first. Once the page loads this list, the chosen rule is gone and the
  // button is disabled.
  storeRule = storeRule.slice(1)
  await tapText('微信支付')
  expect(posted()).toEqual([{ ...way, storeCardId: 5, ruleId: 2, accountType: 12, amount: 20_000 }])
  expect(toasts()).toEqual(['提交成功'])
  expect(document.querySelector('.bottom-bar button:disabled')).not.toBeNull()
})

// The last column counts posts: 1 is the check alone, 2 is check and submission. One good code
// among two is enough to go on.
test.each([
  [{ scuessCodeNum: 0, failCodeNum: 2 }, {}, ['无效口令，请重新输入'], 1],
  [{ scuessCodeNum: 0, failCodeNum: 0 }, {}, ['口令无效'], 1],
  [{ scuessCodeNum: 1, failCodeNum: 1 }, {}, ['兑换成功'], 2],
  [{ scuessCodeNum: 1 }, { code: 1, msg: '已过期' }, ['已过期', '兑换失败'], 2],
])('codes checked as %o and answered with %o end in %s', async (data, outcome, told, requests) => {
  const { posted, toasts } = await open(Redemption, 'cardId=5', {
    '/api/store/card/redeem_code/query': { data },
    '/api/store/card/redeem_code/submit': outcome,
  })
  await type('A\nB')
  await tapText('兑换')
  if (shown()?.includes('兑换口令确定')) await tapText('兑换')
  expect(toasts()).toEqual(told)
  expect(posted()).toHaveLength(requests)
})

test('a code that may have been taken is not called invalid', async () => {
  const { posted, toasts, modal } = await open(Redemption, 'cardId=5', {
    '/api/store/card/redeem_code/query': { data: { scuessCodeNum: 1 } },
    '/api/store/card/redeem_code/submit': new HttpFailure('timeout'),
  })
  await type('A')
  // The first tap checks the code, the second submits it and times out, the third meets the
  // warning.
  for (let time = 0; time < 3; time++) await tapText('兑换')
  expect(modal.mock.lastCall?.[0].content).toMatch(/上一次“兑换口令”没有收到结果.+请先查看储值流水/)
  expect([posted().length, toasts()]).toEqual([2, ['网络超时']])
  // Another one has nothing to do with it.
  await type('B')
  for (let time = 0; time < 2; time++) await tapText('兑换')
  expect(posted()).toHaveLength(4)
})

test('the activities are those of the tab chosen last', async () => {
  await open(CardDetail, 'cardId=5', {
    '/api/store/card/flowAmount': { data: 0 },
    '/api/store/card/detail': { data: { goodsApplyType: 'goods', goodsApplyList: [1] } },
    '/api/store/card/apply/goods/list': { data: [], page: { total: 37 } },
    async '/api/store/activity/list'({ params: { activityState } }) {
      // The answer for the earlier tab arrives a second late, after that of the later one, and
      // must not replace it.
      if (activityState === '1') await new Promise((resolve) => setTimeout(resolve, 1000))
      return { data: [{ activityId: 1, activityName: `第${activityState}种` }] }
    },
  })
  await tapText('进行中')
  await tapText('已结束')
  await pass(2000)
  expect(shown()).toMatch(/37件商品.*第2种/s)
})

test("one tap brings all of a card's detail after a failure", async () => {
  // The answers read `code` at each request, so setting it to 0 lets the retry succeed.
  let code = 1
  await open(CardDetail, 'cardId=5', {
    '/api/store/card/flowAmount': () => ({ code, data: 1230 }),
    '/api/store/card/detail': () => ({ code, data: { goodsApplyType: 'all' } }),
    '/api/store/activity/list': () => ({ code, data: [{ activityId: 1, activityName: '储值节' }] }),
  })
  code = 0
  document.querySelector('button')?.click()
  await pass()
  expect(shown()).toMatch(/12\.30.*全部商品.*储值节/s)
})
