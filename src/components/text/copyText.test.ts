/*
 * Checks the toast for a copy that the device takes and for one that it refuses, on one `feedback`
 * whose last call counts.
 */
import { expect, it, vi } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import { copyText } from './copyText'

it('tells whether the clipboard has taken the text', async () => {
  const { device, feedback } = freshServices()
  await copyText('V8K2')
  expect(device.copy).toHaveBeenCalledWith('V8K2')
  expect(feedback.toast).toHaveBeenLastCalledWith('已复制')

  vi.mocked(device.copy).mockRejectedValue(new Error('refused'))
  await copyText('V8K2')
  expect(feedback.toast).toHaveBeenLastCalledWith('复制失败')
})
