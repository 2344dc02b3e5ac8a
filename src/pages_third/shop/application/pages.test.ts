/*
 * Mounts the opening page, the form and the video field of a shop application, each with canned
 * answers, and checks how they treat a missing quota, a refused place and a file at the limit of
 * size.
 */
import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { tapText } from '../../../../tests/support/hands'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import Add from '../add.vue'
import Open from '../open.vue'
import VideoField from './component/videoField.vue'

/**
 * Tries again until the text is on the page, since it may depend on an answer still under way.
 */
const reads = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text))

it('explains the process once, and opens no form without a quota', async () => {
  vi.useFakeTimers()
  const { services, pages } = freshServices({
    token: 'test',
    answers: {
      '/api/shopApply/openQuato/get': { data: {} },
      '/api/shopApply/list': { data: [] },
      '/api/shopApply/validOpenQuota': { data: { isValid: false } },
    },
  })
  const toast = vi.spyOn(platform.feedback, 'toast')
  mountComponent(Open, services)
  await reads('流程说明')
  await tapText('知道了')
  // The stored 1 records that the explanation has been read.
  expect(platform.storage.get('shop_open_gui')).toBe(1)
  await tapText('申请开店')
  expect(toast).toHaveBeenCalledWith('剩余开店审核名额不足，无法提交开店申请')
  // The toast alone wouldn't prove that the form stayed closed.
  expect(pages.navigateTo).not.toHaveBeenCalled()
})

it('drops a place that the server refuses', async () => {
  const { services } = freshServices({
    token: 'test',
    answers: {
      '/api/shopApply/shopType/list': { data: [] },
      '/api/shopApply/aroundBusiness/list': { data: [] },
      '/api/shopApply/status': { data: null },
      '/api/shopApply/addressValid': { data: { isValid: false, validMsg: '附近已有门店' } },
    },
  })
  const region = { province: '浙江省', city: '杭州市', county: '西湖区' }
  // The place has to be in the store before the form is mounted, as if it had just been picked on
  // the map.
  services.store.selectAddress = { ...region, longitude: 120, latitude: 30, name: '和平广场', detail: '' }
  mountComponent(Add, services)
  await reads('附近已有门店')
  await reads('门店地址')
  expect(document.body.textContent).not.toContain('和平广场')
  // The store is emptied as well, or the refused place would still be there for the next reader.
  expect(services.store.selectAddress).toBeNull()
})

// The limit is 30 × 1024 × 1024 = 31,457,280 bytes and is itself allowed; one byte more is
// refused. The nesting reads: one call, with one argument, which is a list of one address.
it.each([
  [31_457_280, [[['/film']]]],
  [31_457_281, []],
])('takes a video of %i bytes or not', async (size, told) => {
  vi.useFakeTimers()
  const { services } = freshServices({
    token: 'test',
    answers: { '/api/moment/media/upload': { data: { url: '/film' } } },
  })
  vi.spyOn(platform.pickers, 'video').mockResolvedValue({ path: 'film', name: 'film.mp4', size })
  const onUpdate = vi.fn()
  mountComponent(VideoField, services, {
    props: { label: '视频', modelValue: [], cover: '', 'onUpdate:modelValue': onUpdate },
  })
  await tapText('添加视频')
  // Comparing the whole list of calls makes the empty one mean that no update was told.
  expect(onUpdate.mock.calls).toEqual(told)
})
