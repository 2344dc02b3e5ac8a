/*
 * Opens the page for a new customer with a fields request that fails or brings an empty list, and
 * checks that the reason is told and that saving is not offered.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import AddPage from './add.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The failure is told in the answer's own message, the empty list in words of the page.
test.each([
  [{ code: 1, msg: '繁忙' }, '繁忙'],
  [{ data: [] }, '暂无可填写的客户资料'],
])('without fields no empty customer can be saved: %j', async (answer, told) => {
  const { services } = freshServices({ token: 'token', answers: { '/api/page/extends/fields': answer } })
  mountComponent(AddPage, services, { url: '/pages_four/custom/add' })
  await pass()
  expect(document.body.textContent).toContain(told)
  expect(document.body.textContent).not.toContain('保存')
})
