/*
 * Follows a newcomer through joining: naming an inviter, opening a poster while a first purchase
 * is under way, being led on where nobody can pay, and beginning a rejected application anew. The
 * tests mount the page or one of its parts with canned answers, then judge by the requests,
 * redirects and callbacks that were recorded. Timers are faked, and most tests await `pass` before
 * they look.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import JoinBind from './component/joinBind.vue'
import JoinReview from './component/joinReview.vue'
import Join from './index.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The profile is asked for once more after binding in the first row, and not at all in the second.
test.each([
  ['agent', 1],
  // Nobody is asked for an inviter there, and a sheet below would load anew.
  ['dealer', 0],
] as const)(
  'who names their inviter in a company of the type %s is known to have one',
  async (purpose, calls) => {
    const { services, sentTo } = freshServices({ token: 'token', answers: { '/api/agent/bind_invitor': {} } })
    // Set straight on the store, so no request for the config is needed before the component reads
    // the purpose.
    services.store.homeConfig = { app: { purpose } }
    mountComponent(JoinBind, services, { props: { strategy: 1, launchCode: 'DL1' } })
    await tapText('绑定并下一步')
    expect(sentTo('/api/agent/bind_invitor')).toHaveLength(1)
    expect(sentTo('/api/user/profile')).toHaveLength(calls)
  },
)

const CHECK = '/api/agent/join/check_invitation'

/** A newcomer opens another dealer's poster, with a first purchase begun, of which the server has this much. */
async function openPoster(amtPayment: number) {
  // The stored purchase and the server's answer share the number T1, so both speak of the same
  // one. With 150000 of 500000 paid the answer names payment 2, and with nothing paid payment 1;
  // the callers differ in nothing else.
  const { services, sentTo, pages } = freshServices({
    token: 'token',
    stored: { h5_1_tran: { transNo: 'T1', apply_id: 9, shiftGoods: [], taken: 0 } },
    config: { header_platform: 'h5' },
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138000', invitor_user_id: 2 } } },
      '/api/agent/detail': { code: 1 },
      '/api/agent/stock/pay': {
        data: { transNo: 'T1', amtTotal: 500_000, amtPayment, currPayTime: amtPayment ? 2 : 1, wxpay: {} },
      },
      [CHECK]: { data: { changeable: true, type: 'level', newLevelName: '省级' } },
    },
  })
  // The invite code has to be in the store before the page is mounted. The cast allows a query
  // that holds the code alone.
  services.store.queryVal = { invite_code: 'DL20260001' } as typeof services.store.queryVal
  const { element } = mountComponent(Join, services, { url: '/pages_sub/agent/index' })
  await pass()
  return { element, sentTo, pages }
}

test('a purchase that is paid in part comes before another level', async () => {
  const { sentTo, pages } = await openPoster(150_000)
  expect(pages.redirectTo.mock.calls).toEqual([['/pages_sub/warehouse/purchase_number']])
  // The invitation isn't even checked: the purchase is settled first, so no question about a new
  // level can come up.
  expect(sentTo(CHECK)).toEqual([])
})

// The same purchase is stored here as above. Only the amount paid differs, and with 0 the page
// goes on to ask about the level of the poster.
test('one of which nothing is paid holds up nobody', async () => {
  const { element, pages } = await openPoster(0)
  expect(element.textContent).toContain('确认申请新的代理等级')
  expect(pages.redirectTo).not.toHaveBeenCalled()
})

// Step 1 still has something to do on this page, so nobody is sent away. Step 2 goes to the
// purchase page, without an app to pay with.
test.each([
  [1, []],
  [2, [['/pages_sub/warehouse/purchase_number']]],
])('where nobody can pay for a first purchase, step %i leads on to %j', async (process, pages) => {
  const { services, ...phone } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138000', invitor_user_id: 2 } } },
      '/api/agent/detail': { code: 1 },
      '/api/agent/get_strategy': { data: { strategy: 1, process, stepTitles: ['绑定', '填写'] } },
    },
  })
  // Has to come before mounting, since the page may ask for the app as soon as it is set up.
  phone.device.hasApp.mockReturnValue(false)
  mountComponent(Join, services, { url: '/pages_sub/agent/index' })
  await pass()
  expect(phone.pages.redirectTo.mock.calls).toEqual(pages)
})

// A refusal and a lost answer count as done, because the server may already have begun the
// application anew. Only the lapsed login, code -23, keeps `onReset` from being called.
test.each([
  ['done', {}, 1],
  ['refused, as after it was mended in another browser', { code: 1, msg: '当前申请不能重新填写' }, 1],
  ['lost', new HttpFailure('timeout'), 1],
  ['asked for with a login that has lapsed', { code: -23 }, 0],
])('to begin a rejected application anew is %s', async (_, answer, resets) => {
  const onReset = vi.fn()
  const { services } = freshServices({
    token: 'token',
    answers: { '/api/agent/apply_detail': { data: { state: -1 } }, '/api/agent/apply_reset': answer },
  })
  mountComponent(JoinReview, services, { props: { onReset } })
  await pass()
  await tapText('重新填写')
  await pass()
  expect(onReset).toHaveBeenCalledTimes(resets)
})
