/*
 * Checks that the joining form restores a typed value on a later opening, even when an opening in
 * between couldn't load its fields.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import JoinForm from './joinForm.vue'

test('what was typed comes back though the first reload found no network', async () => {
  let isCut = false
  const data = {
    isFixedInviteLevel: true,
    level: { level: 1, name: '代理' },
    agentFields: [{ fieldId: 1, title: '微信号', format: 'text' }],
  }
  // The answer is a function, so each request reads `isCut` afresh. All three openings share these
  // services, and with them whatever the form has stored.
  const { services } = freshServices({
    token: 't',
    answers: { '/api/agent/get_field': () => (isCut ? new HttpFailure('network') : { data }) },
  })
  const open = () => mountComponent(JoinForm, services, { props: { button: '提交' } }).element
  const field = (element: Element) => vi.waitUntil(() => element.querySelector('input'))
  // Setting `value` from code fires no event, so the form hears of the text only through the one
  // dispatched here.
  Object.assign(await field(open()), { value: 'velmora' }).dispatchEvent(new Event('input'))
  await nextTick()
  isCut = true
  const failed = open()
  await vi.waitFor(() => expect(failed.textContent).toContain('网络'))
  isCut = false
  expect((await field(open())).value).toBe('velmora')
})
