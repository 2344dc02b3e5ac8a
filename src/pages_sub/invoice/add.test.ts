/*
 * Mounts the invoice request page with one saved default title and checks what its form sends. The
 * title fills the first field only after the title list has answered, so both tests wait for a
 * value there before they act.
 */
import { expect, it, vi } from 'vitest'
import { tapIn } from '../../../tests/support/hands'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Add from './add.vue'

it('invoices a person under their own name, and a company under that of its tax number', async () => {
  const title = { company: '杭州云杉贸易有限公司', identifier: '91330100MA2H3K4L5N', email: 'a@b.cn' }
  // The request is answered with an error, and the same page is then submitted a second time.
  const { services, sentTo } = freshServices({
    token: 't',
    answers: {
      '/api/invoice/title/list': { data: [{ ...title, title_id: 1, is_default: 1 }] },
      '/api/invoice/create': { code: 1, msg: '系统繁忙' },
    },
  })
  const { element } = mountComponent(Add, services, { url: '/pages_sub/invoice/add?id=1' })
  const name = () => element.querySelector<HTMLInputElement>('.field input')
  async function submit(count: number) {
    element.querySelector('form')?.dispatchEvent(new Event('submit'))
    // Waiting for the exact count makes a submit that sends nothing time out here, instead of
    // passing unnoticed.
    await vi.waitUntil(() => sentTo('/api/invoice/create').length === count)
  }
  await vi.waitUntil(() => name()?.value)
  tapIn(element, '个人')
  await vi.waitUntil(() => !name()?.value)
  expect(element.textContent).not.toContain('选择已保存的抬头')
  Object.assign(name() ?? {}, { value: '李雷' })
  // Setting `value` from a script fires no event, so the page learns of the name only through this
  // one.
  name()?.dispatchEvent(new Event('input'))
  await submit(1)
  tapIn(element, '企业单位')
  await submit(2)
  // The second request has to carry the saved company again: the name typed for the person must
  // not get into it.
  expect(sentTo('/api/invoice/create')).toMatchObject([{ title_type: 'personal', company: '李雷' }, title])
})

it('a tax number in small letters is sent in capitals, and its company is saved only once', async () => {
  const title = { company: '杭州云杉贸易有限公司', identifier: '91330100ma2h3k4l5n', email: 'a@b.cn' }
  const { services, sentTo, feedback } = freshServices({
    token: 't',
    answers: {
      '/api/invoice/title/list': { data: [{ ...title, title_id: 1, is_default: 1 }] },
      '/api/invoice/record': { data: [] },
      '/api/invoice/create': {},
      '/api/invoice/title/add': {},
    },
  })
  const { element } = mountComponent(Add, services, { url: '/pages_sub/invoice/add?id=1' })
  await vi.waitUntil(() => element.querySelector<HTMLInputElement>('.field input')?.value)
  element.querySelector('form')?.dispatchEvent(new Event('submit'))
  await vi.waitUntil(() => feedback.toast.mock.calls.length)
  expect(sentTo('/api/invoice/create')).toMatchObject([{ identifier: '91330100MA2H3K4L5N' }])
  // The sent number differs from the saved one only in its capitals, so the title counts as known.
  // The toast is awaited before this, as an empty list checked too early would prove little.
  expect(sentTo('/api/invoice/title/add')).toEqual([])
})
