/*
 * Takes the list of deleted contacts through one good answer and then a failure, which the tap on
 * 全部 brings about. What must remain is the total without its rows, a button that fits the failure,
 * and the login unless the code is -33.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import DelWarning from './delWarning.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const LIST = '/api/workwx/delete_contacts/list'

test.each([
  { code: 500, keepsLogin: true, offer: '重新加载' },
  { code: -33, keepsLogin: false, offer: '登录' },
])(
  'failure $code empties the list below its count, and offers $offer',
  async ({ code, keepsLogin, offer }) => {
    // Handed out one by one: the first request gets the contact, the second the failure. A retry
    // would find the queue empty, and the count of two at the end rules it out.
    const answers = [
      { data: [{ id: 1, contactsName: '周可欣' }], page: { total: 1 } },
      { code, msg: '登录已过期' },
    ]
    const { services, sent } = freshServices({
      token: 'token',
      config: { isWxwork: true },
      answers: { [LIST]: () => answers.shift() as never },
    })
    mountComponent(DelWarning, services, { url: '/pages_third/wechat_work/delWarning' })
    await pass()
    expect(document.body.textContent).toContain('周可欣')
    await tapText('全部')
    expect(document.body.textContent).toContain('被删除人数: 1')
    expect(document.body.textContent).not.toContain('周可欣')
    expect(document.querySelector('[role=alert] button')?.textContent).toContain(offer)
    expect(!!services.token.token).toBe(keepsLogin)
    expect(sent.filter(({ path }) => path === LIST)).toHaveLength(2)
  },
)
