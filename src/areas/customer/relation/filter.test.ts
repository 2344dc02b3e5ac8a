/*
 * Tests the customer filter in two parts: the check for reversed date ranges, and the loading of
 * picker options through a mounted setup. The loading cases change the prepared answers midway to
 * show when a list is requested again.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { mountSetup } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import { reversedRange, useCustomerFilter } from './filter'

const [early, late] = ['2026-01-09', '2026-01-10']

// Equal days are not reversed, and a start without an end is not checked. In the second row two
// ranges are wrong, and `bind` is told because it is checked before `upgrade`.
test.each([
  [{ join_start_time: late, join_end_time: late, bind_start_time: late }, undefined],
  [
    { upgrade_start_time: late, upgrade_end_time: early, bind_start_time: late, bind_end_time: early },
    '绑定开始时间不能大于结束时间',
  ],
])('the first reversed range is told (%#)', (filter, mistake) => {
  expect(reversedRange(filter)).toBe(mistake)
})

test('options that the network has kept away are asked for again by their picker', async () => {
  // The answer is a function, so flipping this flag changes what the next request gets.
  let isCut = true
  const level = { level_id: 3, level_name: '金卡' }
  const { services } = freshServices({
    token: 'login',
    answers: { '/api/customer/level/list': () => (isCut ? new HttpFailure('network') : { data: [level] }) },
  })
  const { made: filtering } = mountSetup(services, useCustomerFilter)
  filtering.loadOptions()
  await expect(filtering.findOptions('level_id_list')).rejects.toMatchObject({ msg: '网络异常' })
  isCut = false
  expect(await filtering.findOptions('level_id_list')).toEqual([{ name: '金卡', value: '3' }])
})

test('a label that was made on another page is offered on the return', async () => {
  const labels = [{ label_id: 5, label_name: '老客户' }]
  const { services, sentTo } = freshServices({
    token: 'login',
    answers: { '/api/customer/label/list': () => ({ data: [...labels] }) },
  })
  const { made: filtering, page } = mountSetup(services, useCustomerFilter)
  await filtering.findOptions('label_id_list')
  labels.push({ label_id: 6, label_name: '爱喝茶' })
  // The noted change followed by the page's return is what brings the second request for labels.
  services.changes.note()
  emit(page, 'onShow')
  // Without this wait the old list of one label could still be read.
  await vi.waitUntil(() => sentTo('/api/customer/label/list').length === 2)
  expect(await filtering.findOptions('label_id_list')).toHaveLength(2)
})
