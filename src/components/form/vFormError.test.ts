/*
 * Mounts the form's error message under fake timers and checks how long each text stays visible,
 * by its own duration or until it is hidden.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VFormError from './vFormError.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('shows each message for its own time', async () => {
  const { element, exposed: error } = mountComponent<InstanceType<typeof VFormError>>(
    VFormError,
    freshServices().services,
    { props: { duration: 3000 } },
  )
  const shown = async (after: number) => {
    await vi.advanceTimersByTimeAsync(after)
    return element.querySelector('[role="alert"]:not(.form-error-leave-active) p')?.textContent
  }
  error.show('手机号格式错误')
  await shown(2000)
  error.show('请输入验证码')
  // By now 4000 ms have passed since the first message, whose 3000 would be over; the second is
  // only 2000 old. Another 1100 ends it.
  expect(await shown(2000)).toBe('请输入验证码')
  expect(await shown(1100)).toBeUndefined()
  error.show({ msg: '合同未签署', duration: -1 })
  expect(await shown(60_000)).toBe('合同未签署')
  error.hide()
  expect(await shown(0)).toBeUndefined()
})
