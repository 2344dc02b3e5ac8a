import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import DelWarning from './delWarning.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const LIST = '/api/workwx/delete_contacts/list'

test.each([
  { code: 500, keepsLogin: true },
  { code: -33, keepsLogin: false },
])('failure $code empties the list below its count', async ({ code, keepsLogin }) => {
  const answers = [{ data: [{ id: 1, contactsName: '周可欣' }], page: { total: 1 } }, { code }]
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
  expect(!!services.token.token).toBe(keepsLogin)
  expect(sent.filter(({ path }) => path === LIST)).toHaveLength(2)
})
