/*
 * Mounts the live preview page against canned answers and checks where it leads: into the room, to
 * the expiry message, into a company, or to a started live. Each test goes through `open`, which
 * starts the page on fake time and hands back its services, its element and the table of answers.
 * The test then moves the clock, emits `onShow` or taps a text, and looks at the redirects, the
 * page text and the requests sent.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { LivePreview } from '@/common/api/live/records'
import { platform, replacePlatform } from '@/platform'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages/stack'
import { pass, tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { type Answers, type FreshOptions, freshServices } from '../../../../tests/support/services'
import Notice from '../notice.vue'

// The fake clock also drives `Date.now`, from which `open` works out the seconds left, so it must
// be in place before the page is mounted.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const EXPIRED = '预告已到期'
/**
 * Zero seconds alone don't open a room: the last row of the table below has them without a room or
 * live id, and ends in the expiry message.
 */
const BEGUN = { roomTitle: '上新夜', roomId: 70, liveId: 2, liveSecond: 0 }
/**
 * Both fields are needed to hold a viewer back. The last two rows of the table have only one of
 * them each, and neither is held.
 */
const GATED = { free: false, shouldOrder: true }

/**
 * `given` overrides the record from the start, `later` overrides it once four seconds have passed,
 * and `link` is appended to the page's query.
 */
async function open(
  given: Partial<LivePreview>,
  options: FreshOptions = {},
  later: Partial<LivePreview> = {},
  link = '',
) {
  const begin = Date.now()
  const data = {
    id: 3,
    userId: 7,
    companyId: 6,
    roomTitle: '上新夜',
    roomPic: 'a.png',
    liveSecond: 5,
    ...given,
  }
  // The user is 1 and the default preview belongs to 7, so a test that acts as the anchor passes
  // `userId: 1`.
  const answers: Answers = {
    '/api/user/profile': { data: { info: { user_id: 1, phone: '138' } } },
    '/api/live/preacquaint/detail': () => {
      // Counts down as time passes and stops at 0: with 5 seconds given, a request after 1200 ms
      // is told 5 - 2 = 3.
      const liveSecond = Math.max(0, data.liveSecond - Math.ceil((Date.now() - begin) / 1000))
      // `liveSecond` is spread last, so a value in `later` can't replace the countdown. Until
      // `later` is due, the spread of `false` adds nothing.
      return { data: { ...data, ...(Date.now() > begin + 4000 && later), liveSecond } }
    },
    ...options.answers,
  }
  // The merged `answers` must follow `options`, whose own `answers` would otherwise push out the
  // default ones.
  const fresh = freshServices({ token: 'token', ...options, answers })
  const mounted = mountComponent(Notice, fresh.services, { url: `/pages_sub/live/notice?id=3${link}` })
  await pass()
  // `answers` is the table the services read, so a test can swap an entry between two loads.
  return { ...fresh, ...mounted, answers }
}

test.each([
  [{}, false, true],
  [GATED, false, false],
  [BEGUN, true, false],
  [{ ...BEGUN, ...GATED }, false, false],
  [{ ...BEGUN, free: false, shouldOrder: false }, true, false],
  [{ liveSecond: 0, shouldOrder: true }, false, true],
])('once %j is due, the room opens: %s, the user is told: %s', async (preview, entersRoom, isTold) => {
  const { pages, element } = await open(preview)
  // Outlasts the default five seconds, so rows without their own `liveSecond` fall due while the
  // page is open.
  await pass(6000)
  const room = ['/pages_sub/live/index?roomId=70&companyId=6&liveId=2']
  // Comparing the whole list of calls also catches a second redirect, and any redirect in the rows
  // that must stay.
  expect(vi.mocked(pages.redirectTo).mock.calls).toEqual(entersRoom ? [room] : [])
  expect(element.textContent?.includes(EXPIRED)).toBe(isTold)
})

// Here the room and live ids turn up only in a later answer, after the page was opened on a
// preview still to come.
test('whoever waits on the preview of a live that has begun early enters it', async () => {
  const { pages, element } = await open({}, {}, BEGUN)
  await pass(7000)
  expect(pages.redirectTo).toHaveBeenCalledWith('/pages_sub/live/index?roomId=70&companyId=6&liveId=2')
  expect(element.textContent).not.toContain(EXPIRED)
})

test('a preview outlasts a moment without network, and gives way to the message once it is gone', async () => {
  const { page, element, answers } = await open({})
  // The next `onShow` loads again and meets this failure; the record already shown has to survive
  // it.
  answers['/api/live/preacquaint/detail'] = new HttpFailure('network')
  emit(page, 'onShow')
  await pass()
  expect(element.textContent).toContain('上新夜')
  answers['/api/live/preacquaint/detail'] = { code: 404, msg: '预告不存在' }
  emit(page, 'onShow')
  // Also runs past the moment when the vanished preview would have been due, which must no longer
  // raise the expiry message.
  await pass(6000)
  expect(element.textContent).toContain('预告不存在')
  expect(element.textContent).not.toMatch(/上新夜|预告已到期/)
})

test('a shared link is recorded once', async () => {
  const { page, services, sentTo } = await open({})
  // Filled in after the first load, so the first `onShow` below records the visit and clears
  // `_firstData`, and the second finds nothing to record.
  Object.assign(services.store, {
    homeConfig: {},
    shop: { shop_id: 4 },
    queryVal: { invite_code: 'A1', _firstData: true },
  })
  for (const _ of [1, 2]) {
    emit(page, 'onShow')
    await pass()
  }
  expect(sentTo('/api/radar/action')).toMatchObject([{ pre_id: '3', live_id: '', type: 'live_share' }])
})

test("the live-only build enters the preview's company and asks again whether the anchor is followed", async () => {
  // The answer depends on the token: the preview counts as subscribed only for the company's
  // login, so the page must ask again after switching.
  const answers: Answers = {
    '/api/user/login_by_company': { data: { token: 'company' } },
    '/api/live/preacquaint/detail': ({ headers }) => ({
      data: { id: 3, companyId: 6, liveSecond: 60, isSubscribe: headers['X-User-Token'] === 'company' },
    }),
  }
  const { element, sentTo } = await open({}, { answers, config: { isDvBo: true } })
  // The link names no company here, so the id comes from the loaded record.
  expect(sentTo('/api/user/login_by_company')).toEqual([{ company_id: '6' }])
  await tapText('开播提醒')
  expect(element.textContent).toContain('已订阅提醒')
})

// The first request for the preview must already carry the company's token, since any other gets
// the 404. The later arrival with the same company causes no second login.
test('the live-only build looks for the preview of a shared link in the company that the link names', async () => {
  const answers: Answers = {
    '/api/user/login_by_company': { data: { token: 'company' } },
    '/api/live/preacquaint/detail': ({ headers }) =>
      headers['X-User-Token'] === 'company'
        ? { data: { id: 3, companyId: 6, roomTitle: '上新夜', liveSecond: 60 } }
        : { code: 404, msg: '预告不存在' },
  }
  const { element, sentTo } = await open({}, { answers, config: { isDvBo: true } }, {}, '&companyId=6')
  expect(element.textContent).toContain('上新夜')
  expect(sentTo('/api/user/login_by_company')).toEqual([{ company_id: '6' }])
})

test.each<[string, object]>([
  ['', {}],
  [', also when the answer is lost', new HttpFailure('timeout')],
])(
  'an anchor with an encoder starts the live only after the warning, as it was corrected by then%s',
  async (_, answer) => {
    const preGoods = [{ goodsId: 11, goodsCtype: 1, shopId: 4, price: 990 }]
    // Set by the create call even when its answer is a failure, so the detail request can reveal
    // that the live did start.
    let hasBegun = false
    const answers: Answers = {
      '/api/live/create'() {
        hasBegun = true
        return answer
      },
      '/api/live/detail': () => (hasBegun ? { data: BEGUN } : { code: 2, msg: '直播已结束' }),
    }
    const options = { stored: { liveIsObs: 1 }, answers }
    const { pages, sentTo } = await open({ userId: 1, preGoods }, options, { roomPic: 'b.png' })
    // Past the four seconds after which the record has the new picture. The create call must send
    // `b.png`, although the page opened with `a.png`.
    await pass(4100)
    await tapText('立即开播')
    // The first tap only brings up the warning; the second, on its confirm button, creates the
    // live.
    expect(sentTo('/api/live/create')).toEqual([])
    await tapText('开播')
    // The price is missing on purpose: only these three fields of the goods are sent.
    const roomGoods = [{ goodsId: 11, goodsCtype: 1, shopId: 4 }]
    expect(sentTo('/api/live/create')).toEqual([
      { roomTitle: '上新夜', roomPic: 'b.png', preId: 3, openObs: 1, roomGoods },
    ])
    expect(pages.redirectTo).toHaveBeenCalledWith('/pages_sub/live/index')
  },
)

test('where the phone sends no picture, an anchor chooses the encoder on the announcement itself', async () => {
  const answers: Answers = {
    '/api/live/obs/get': { data: { pushUrl: 'rtmp://push.test/live/key' } },
    '/api/live/create': {},
    '/api/live/detail': { code: 2, msg: '直播已结束' },
  }
  const { views } = platform
  // Runs whether the test passes or fails, so the replaced views don't leak into other tests.
  onTestFinished(() => replacePlatform({ views }))
  const modules = { views: { ...views, sendsLive: false } }
  const { element, feedback, pages, sentTo } = await open({ userId: 1 }, { answers, modules })
  await tapText('立即开播')
  expect(feedback.toast).toHaveBeenLastCalledWith('网页中无法用摄像头直播，请用Obs推流')
  expect(sentTo('/api/live/create')).toEqual([])

  // Ticking the box shows the push address, and from then on the same button leads to the warning
  // instead of the toast.
  element.querySelector<HTMLElement>('[role=checkbox]')?.click()
  await pass()
  expect(element.textContent).toContain('rtmp://push.test/live/')
  await tapText('立即开播')
  await tapText('开播')
  expect(sentTo('/api/live/create')).toMatchObject([{ openObs: 1 }])
  expect(pages.redirectTo).toHaveBeenCalledWith('/pages_sub/live/index')
})
