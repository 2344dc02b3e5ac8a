/*
 * Plays one story on the application page: a refused user applies again, the first attempt is cut
 * off, and the second succeeds. In between, the page's own repeated look at the result must not
 * throw away what was typed. Fake timers let that minute pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { pass, tapText } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Examine from './index.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('an old refusal takes nobody’s second application away', async () => {
  // The state -1 is shown as refused and 0 as under review. The stub reads this variable on each
  // request, so a later assignment changes the next answer.
  let record = { state: -1 }
  let isCut = true
  const { services, sentTo } = freshServices({
    token: 'token',
    answers: {
      '/api/vip/audit/apply/result': () => ({ data: record }),
      '/api/vip/audit/getFields': {
        data: { fields: [{ fieldId: 'name', name: '姓名', type: 0, isMust: 1 }] },
      },
      '/api/vip/audit/apply/submit'() {
        if (isCut) return new HttpFailure('network')
        record = { state: 0 }
        return {}
      },
      '/api/company/stat_type': {},
      '/api/app/config/template': { data: { app: { purpose: 'social_mall' } } },
      '/api/user/profile': { data: { info: { user_id: 7, phone: '13800000000', vip_auth: 1 } } },
    },
  })
  const { element, page } = mountComponent(Examine, services, { url: '/pages_third/examine/index' })
  emit(page, 'onReady')
  await pass(1000)
  expect(element.textContent).toContain('审核未通过')
  await tapText('重新申请')
  await pass(100)
  // Looked up anew each time, since the page may have replaced the element after an update.
  const name = () => element.querySelector('input')
  Object.assign(name() ?? {}, { value: '林晓晴' })
  name()?.dispatchEvent(new Event('input'))
  await tapText('提交申请')
  // The page looks again by itself.
  await pass(60_000)
  // Shows that the result was really asked for again, still with the old refusal; without this,
  // the check of the name would prove nothing.
  expect(sentTo('/api/vip/audit/apply/result').length).toBeGreaterThan(1)
  expect(name()?.value).toBe('林晓晴')
  isCut = false
  await tapText('提交申请')
  await pass(1000)
  expect(element.textContent).toContain('审核中')
})
