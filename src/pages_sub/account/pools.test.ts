/*
 * Checks that the recharge page works on the pool that its link names or the user picks, and where
 * a transfer from a member's accounts leads. The open helper builds new services, mounts a page
 * and lets its first loads finish. A reload is played by handing the kept entries of one run to
 * the next as stored ones. Payments, lost answers and network changes are played through the fake
 * services, on a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { rechargeSubject } from '@/common/payments'
import { HttpFailure } from '@/platform/http'
import { pass, tapText, typePassword } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { type Answers, freshServices } from '../../../tests/support/services'
import Accounts from './index.vue'
import Recharge from './recharge.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Allows everything unless told otherwise. The overrides are spread last, so even { recharge:
 * undefined } takes that flag away.
 */
const pool = (policyId: number, more = {}) => ({
  policyId,
  policyEnable: 1,
  type: 10,
  policyName: `政策${policyId}`,
  name: `政策${policyId}`,
  amtTotal: 100,
  rechargeEnable: 1,
  recharge: 1,
  applyRecharge: 1,
  transfer: 1,
  ...more,
})

/** Pool 5 is the one that the dealer buys in. */
async function open(
  page: Component,
  url: string,
  named = {},
  { memberId, stored, answers }: { memberId?: number; stored?: object; answers?: Answers } = {},
) {
  // Only pool 6 takes the overrides. Pool 5 stays fully usable, so a page that wrongly fell back
  // to it would be noticed.
  const policyList = [pool(5), pool(6, named)]
  // Both stored and answers are spread after the defaults, so entries kept by an earlier run and a
  // test's own routes win.
  const fresh = freshServices({
    token: 'token',
    stored: { policy_id: 5, ...stored },
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose: 'dealer' }, mine: { warehouse: { hasPolicy: true } } },
      },
      '/api/user/profile': { data: { info: { user_id: 1 }, permission: { operate: 1 } } },
      '/api/policy/bank/allaccount': { data: { policyList } },
      '/api/policy/bank/allaccount/byUserId': { data: { policyList: [pool(6, named)] } },
      '/api/policy/bank/account_info': { data: pool(6) },
      '/api/user/pay': { data: [{ name: '余额', value: 'balance', amtAvailable: 9000 }] },
      '/api/user/pay/success': {},
      '/api/recharge/pay': { data: { transId: 9 } },
      '/api/scan/recharge/result': { data: 'successful' },
      '/api/page/extends/applyFields': {
        data: { pageExtFieldVoList: [{ fieldName: 'remark', frontFieldName: '备注', visible: 1 }] },
      },
      '/api/apply/audit/superior': { data: { nickName: '上级' } },
      '/api/apply/audit/submit/check': {},
      '/api/apply/audit/submit': {},
      ...answers,
    },
  })
  if (memberId) fresh.services.warehouse.setMember({ user_id: memberId })
  const { element, unmount } = mountComponent(page, fresh.services, { url: `/pages_sub/account/${url}` })
  await pass()
  return { ...fresh, element, unmount }
}

// In the second case the wallet's flag is missing, but a recharge is still offered because the
// link names that pool. An application has no such exception: applyRecharge 0 refuses it, whether
// the id is a number or a text.
test.each([
  ['recharge', 0, {}, false],
  ['a recharge that only an activity offers', 0, { recharge: undefined }, false],
  ['an application', 12, { applyRecharge: 0 }, true],
  ['an application with ids as texts', 12, { policyId: '6', applyRecharge: 0 }, true],
])('%s stays in the pool that was named, or is refused: %i %j', async (_, code, named, isRefused) => {
  // Code 0 leaves forother empty, which accountAction takes for a recharge.
  const url = `recharge?type=10&policy_id=6&m=20&forother=${code || ''}`
  const { element, sent, services, kept } = await open(Recharge, url, named)
  expect(element.textContent).toContain('政策6')
  expect(element.textContent?.includes('该政策已停止')).toBe(isRefused)
  await tapText('立即')
  await pass()
  const asked = sent.flatMap(({ params }) => params.policyId ?? [])
  expect(new Set(asked)).toEqual(new Set(['6']))
  // No password is typed here, so even a recharge that is offered must not have sent anything yet.
  expect(sent.filter(({ method }) => method === 'POST')).toEqual([])
  // Visiting pool 6 must leave the pool that the dealer buys in at 5, both in memory and in
  // storage.
  expect([services.warehouse.policy?.policyId, kept.get('policy_id')]).toEqual([5, 5])
})

test('the pool that was named is shown, and not the last one, also while the pools fail to load', async () => {
  let isDown = false
  const { services, unmount } = await open(Recharge, 'recharge?type=10&policy_id=5', undefined, {
    answers: {
      '/api/policy/bank/allaccount': () =>
        isDown
          ? new HttpFailure('timeout')
          : { data: { policyList: [pool(5), pool(6, { rechargeShow: 0 })] } },
    },
  })
  unmount()
  isDown = true
  const url = '/pages_sub/account/recharge?type=10&policy_id=6'
  // Mounted on the same services, whose warehouse has the pools of the first visit; the new load
  // times out, so the name has to come from there.
  const { element } = mountComponent(Recharge, services, { url })
  await pass()
  expect(element.textContent).toContain('政策6')
})

test('the ways to pay come once there is a network, and tell what a lost recharge has left of a balance', async () => {
  // In fen, and read anew with each request: 9000 shows as ￥90.00.
  let amtAvailable = 9000
  let isDown = true
  const { element, device } = await open(Recharge, 'recharge?type=10&policy_id=6&m=20', undefined, {
    answers: {
      '/api/user/pay': () =>
        isDown ? new HttpFailure('network') : { data: [{ name: '余额', value: 'balance', amtAvailable }] },
      '/api/recharge/pay'() {
        // The 20 yuan are gone although the answer is lost. Only another load of the ways to pay
        // can bring the 70.00 to the page.
        amtAvailable = 7000
        return new HttpFailure('timeout')
      },
    },
  })
  isDown = false
  // Plays the platform's event to the registered listeners; the ways to pay must then load without
  // a tap.
  for (const [listener] of device.onNetworkChange.mock.calls) listener('wifi')
  await pass()
  expect(element.textContent).toContain('余额(￥90.00)')
  await tapText('立即')
  await typePassword()
  await pass(2000)
  expect(element.textContent).toContain('余额(￥70.00)')
})

test.each([
  ['a recharge', '', '/api/recharge/pay'],
  ['an application', 12, '/api/apply/audit/submit'],
])('%s puts the money into the pool that was named', async (_, code, path) => {
  const { sentTo } = await open(Recharge, `recharge?type=10&policy_id=6&m=20&forother=${code}`)
  await tapText('立即')
  if (code) await tapText('确定')
  else await typePassword()
  await pass()
  // The link's 20 yuan are sent as 2000 fen, and its pool as the number 6 of the pool's own
  // record.
  expect(sentTo(path)).toMatchObject([{ policyId: 6, amount: 2000 }])
})

test.each([
  ['a recharge', '', '/api/recharge/pay', '支付确认中'],
  ['an application', 12, '/api/apply/audit/submit', '立即申请'],
])(
  '%s without an answer is sent to the same pool again only after a look, from whichever page the user comes',
  async (_, code, path, button) => {
    const answers = { [path]: new HttpFailure('timeout') }
    const confirm = () => (code ? tapText('确定') : typePassword())
    // This visit has type=0 and the next one type=10, so the unanswered attempt has to be
    // recognised by its pool, not by the type in the link.
    const before = await open(Recharge, `recharge?type=0&policy_id=6&m=20&forother=${code}`, {}, { answers })
    await tapText('立即')
    await confirm()
    await pass()
    before.unmount()

    const url = `recharge?type=10&policy_id=6&m=20&forother=${code}`
    const { sentTo, feedback } = await open(Recharge, url, {}, { stored: Object.fromEntries(before.kept) })
    // The user declines to send again. As the second run has services of its own, its list of sent
    // requests must stay empty.
    feedback.modal.mockResolvedValue(false)
    await tapText(button)
    // An application asks its usual question first and warns after it; a recharge warns before it
    // asks for the password.
    if (code) await confirm()
    expect(feedback.modal.mock.lastCall?.[0].content).toContain('没有收到结果')
    expect(sentTo(path)).toEqual([])
  },
)

test('what WeChat takes for the pool that was picked is heard of after a reload, too', async () => {
  const url = 'recharge?type=10&name=policy'
  const { services, kept } = await open(Recharge, url)
  await tapText('请选择政策')
  await tapText('政策6')
  // The link names no pool, so after the reload the page can match this payment's subject only if
  // it has kept the choice of pool 6.
  services.payments.begin({ subject: rechargeSubject(10, 6), name: { trade: 9 } })
  await open(Recharge, url, {}, { stored: Object.fromEntries(kept) })
  await pass(5000)
  expect(document.body.textContent).toContain('充值成功')
})

// The payment is 2000 fen. With m=20 it is what the page shows, so its result may take over; with
// m=50 or a transfer the user is busy with something else, and a toast tells of it instead.
test.each([
  ['the result of that', 'm=20', '充值成功', []],
  ['the next recharge that is being entered', 'm=50', '立即充值', [['“充值 ¥20”已成功']]],
  ['a transfer', 'forother=1', '立即转账', [['“充值 ¥20”已成功']]],
])(
  'a recharge of an earlier visit that has gone through leaves %s on the page',
  async (_, query, shown, told) => {
    const { services, feedback } = await open(Recharge, `recharge?type=10&policy_id=6&${query}`)
    services.payments.begin({ subject: rechargeSubject(10, 6), name: { trade: 9 }, amount: 2000 })
    await pass(5000)
    expect(document.body.textContent).toContain(shown)
    expect(feedback.toast.mock.calls).toEqual(told)
  },
)

// The accounts are those of member 3. The transfer goes straight to the recharge page only while
// that same member is held; otherwise the user has to choose one first, so that the money can't go
// to member 4 by mistake.
test.each([
  ['the member who is held', 3, '/pages_sub/account/recharge?type=10&forother=1&ct=&policy_id=6'],
  ['nobody, after a reload', undefined, '/pages_sub/warehouse/choose_sub?type=10&sub=1&ct=&policy_id=6'],
  ['another one', 4, '/pages_sub/warehouse/choose_sub?type=10&sub=1&ct=&policy_id=6'],
])("a transfer from a member's accounts goes to %s", async (_, held, address) => {
  const { element, pages } = await open(Accounts, 'index?name=policy&uid=3', {}, { memberId: held })
  expect(element.textContent).not.toContain('充值')
  await tapText('转账')
  expect(vi.mocked(pages.navigateTo).mock.calls.flat()).toEqual([address])
})
