import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { freshServices } from '../../../tests/support/services'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('shows the layer until the last of its askers is done', () => {
  const { loading } = freshServices().services
  loading.show({ title: '提交中', mask: true })
  loading.show()
  expect(loading).toMatchObject({ visible: true, title: '提交中', mask: true })
  loading.hide()
  expect(loading.visible).toBe(true)
  loading.hide()
  loading.hide()
  expect(loading).toMatchObject({ visible: false, title: '', mask: false })
  loading.show()
  expect(loading.visible).toBe(true)
})

it('takes away a layer that nobody hides', () => {
  const { loading } = freshServices().services
  loading.show({ mask: true })
  vi.advanceTimersByTime(60_000)
  expect(loading.visible).toBe(true)
  vi.advanceTimersByTime(10_000)
  expect(loading.visible).toBe(false)
})
