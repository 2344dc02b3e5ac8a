/*
 * Checks that a relative period chosen in the record filter is counted from the day of each
 * request, not from the day it was chosen, by letting midnight pass between two loads.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Records from './goods_record.vue'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-05T20:00+08:00') }))
afterEach(() => void vi.useRealTimers())

test('the records of a month include those of a new day', async () => {
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'dealer' } } },
      '/api/user/profile': { data: { info: { user_id: 1 } } },
      '/api/agent/detail': { data: { activated: 1, shop_id: 3 } },
      '/api/agent/stock/log/list': { data: [] },
    },
  })
  const { page } = mountComponent(Records, services, { url: '/pages_sub/warehouse/goods_record' })
  await pass()
  await tapText('筛选')
  await tapText('1个月内')
  await tapText('确认')
  // Tapped, but not confirmed.
  await tapText('筛选')
  await tapText('半年内')
  // The next day begins without the filter being touched, so both ends of the range must move on
  // by one day.
  vi.setSystemTime(new Date('2026-03-06T08:00+08:00'))
  emit(page, 'onPullDownRefresh')
  await pass()
  // The first request, sent on opening, is skipped. Thirty days before 5 March is 3 February; had
  // the unconfirmed half year counted, the second start would lie far earlier.
  expect(sentTo('/api/agent/stock/log/list').slice(1)).toMatchObject([
    { startTime: '2026-02-03 00:00:00', endTime: '2026-03-05 23:59:59' },
    { startTime: '2026-02-04 00:00:00', endTime: '2026-03-06 23:59:59' },
  ])
})
