/*
 * Tests the lottery from its pure helpers up to the mounted page. The tables check the angle of
 * the wheel and the code in a launch query. The page tests let the canned answers read an object
 * that the test changes midway, so the server's state can move on while the page stays open.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { launchCode } from './lottery/links'
import { nextAngle } from './lottery/wheel'
import Lottery from './lottery.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Six prizes make sectors of 60 degrees, so the expected angles below can be worked out by hand.
 */
const awards = [10, 11, 12, 13, 14, 15].map((id) => ({ id, name: '' }))

// Prize 12 is third: 0 + 1080 + 360 + 2 × 60 = 1560. From 1560, 2640 is rounded up to the next
// full turn, 2880, and prize 10 adds nothing. An unlisted prize has index -1, which takes 60 off
// 1440.
it.each([
  [0, 12, 1560],
  [1560, 10, 2880],
  [0, 99, 1380],
])('turns from %i to the prize %i', (from, id, to) => {
  expect(nextAngle(from, awards, { id, name: '' })).toBe(to)
})

// A scanned link outranks the plain code, and a query after "#" outranks the one before it. A link
// with a broken escape gives no code rather than falling back to the plain one.
it.each([
  [{ sn: 'A1' }, 'A1'],
  [{ sn: 'A1', q: encodeURIComponent('https://a.cn/?sn=no#/draw?x=1&sn=B2') }, 'B2'],
  [{ q: encodeURIComponent('https://a.cn/?sn=C3') }, 'C3'],
  [{ sn: 'A1', q: '%E0%A4%A' }, ''],
])('finds the code in %o', (query, code) => {
  expect(launchCode(query)).toBe(code)
})

it('tells the draws that a friend has brought, also to whoever draws before they have come', async () => {
  const world = { left: 1 }
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/lottery': () => ({
        data: { id: 8, state: 1, awards, userLotteryInfo: { todayAvailableCount: world.left } },
      }),
      '/api/lottery/draw': { data: { id: 10, name: '' } },
    },
  })
  const { element, page } = mountComponent(Lottery, services, { url: '/pages_third/active/lottery?id=8' })
  await pass()
  // The friend's draws arrive while the page is hidden, and the tap follows its return at once.
  // Two are left because the draw takes one of the three.
  world.left = 3
  emit(page, 'onHide')
  emit(page, 'onShow')
  await tapText('抽奖')
  expect(element.textContent).toContain('剩余2次')
})

it('draws once the wheel has begun, though its page was opened before', async () => {
  const wheel = { id: 8, state: 0, awards, userLotteryInfo: { todayAvailableCount: 1 } }
  const { services, feedback, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/lottery': () => ({ data: { ...wheel } }),
      '/api/lottery/draw': { data: { id: 10, name: '' } },
    },
  })
  mountComponent(Lottery, services, { url: '/pages_third/active/lottery?id=8' })
  await pass()
  await tapText('抽奖')
  expect(feedback.toast.mock.lastCall?.[0]).toBe('活动尚未开始')
  // The page still holds the state it was opened with, so the second tap succeeds only if the page
  // asks again.
  wheel.state = 1
  await tapText('抽奖')
  expect(sentTo('/api/lottery/draw')).toHaveLength(1)
})

it('counts a draw whose answer was lost together with the network, once that is back', async () => {
  const line = { isCut: false, left: 3 }
  const { services } = freshServices({
    token: 'token',
    answers: {
      '/api/user/profile': { data: { info: { user_id: 1, phone: '13800138001' } } },
      '/api/company/stat_type': () => (line.isCut ? new HttpFailure('network') : {}),
      '/api/lottery': () =>
        line.isCut
          ? new HttpFailure('network')
          : { data: { id: 8, state: 1, awards, userLotteryInfo: { todayAvailableCount: line.left } } },
      '/api/lottery/draw'() {
        // The server has taken the draw, but the page hears only of a timeout and can't ask for
        // the new count while the line is cut.
        Object.assign(line, { isCut: true, left: 2 })
        return new HttpFailure('timeout')
      },
    },
  })
  const { element } = mountComponent(Lottery, services, { url: '/pages_third/active/lottery?id=8' })
  await pass()
  await tapText('抽奖')
  // The old count stands as long as no answer comes.
  expect(element.textContent).toContain('剩余3次')
  line.isCut = false
  // Gives the page five seconds of fake time to notice that the network is back and to load the
  // count.
  await pass(5000)
  expect(element.textContent).toContain('剩余2次')
})
