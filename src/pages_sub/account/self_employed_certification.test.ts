/*
 * Submits the certification form against a faked check that ends with code 0 or 1, while the state
 * endpoint reports whatever verify_state holds at that moment. Either way the page must offer the
 * upload, and tapping it must show one toast and no error before it.
 */
import { expect, test, vi } from 'vitest'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Certification from './self_employed_certification.vue'

test.each([0, 1])(
  'whoever has passed the liveness check reads so, also told again: code %i',
  async (code) => {
    let verify_state = code ? 4 : 3
    const { services, feedback } = freshServices({
      token: 'token',
      answers: {
        '/api/user/business/auth/verify': async () => {
          // With code 0 the state is still 3 until this delay ends, so it has to be read after the
          // check.
          await new Promise((resolve) => setTimeout(resolve, 20))
          verify_state = 4
          return { code }
        },
        '/api/user/electric_sign/state': () => ({ data: { verify_state } }),
      },
    })
    const url = '/pages_sub/account/self_employed_certification?s=1'
    const { element } = mountComponent(Certification, services, { url })
    element.querySelector('form')?.dispatchEvent(new Event('submit'))
    await vi.waitFor(() => expect(element.textContent).toContain('已完成，去上传'))
    tapIn(element, '已完成，去上传')
    await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalled())
    expect(feedback.toast.mock.calls).toEqual([['认证审核中，请耐心等候']])
  },
)
