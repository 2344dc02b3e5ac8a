/*
 * Mounts the invitor card with canned answers and checks the entry of a WeChat id and the display
 * of contacts. `openCard` returns the spies and the exposed methods together with helpers that
 * read the rendered element.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/server'
import { freshServices } from '../../../tests/support/services'
import VInvitor from './VInvitor.vue'

const UPDATE = '/api/user/wxinfo/update'

function openCard(answers: Answers = {}) {
  const phone = freshServices({ token: 'signed-in', answers })
  const onReload = vi.fn()
  const { element, exposed } = mountComponent<InstanceType<typeof VInvitor>>(VInvitor, phone.services, {
    props: { onReload },
  })
  const find = <T extends HTMLElement>(selector: string) => element.querySelector<T>(selector)
  return {
    ...phone,
    card: exposed,
    onReload,
    find,
    count: (selector: string) => element.querySelectorAll(selector).length,
    // Opens the form with `id` filled in, waits a tick for it to render, then taps confirm. It
    // doesn't wait for the outcome, so each test waits for a toast or a reload itself.
    async submit(id: string) {
      exposed.showAdd(id)
      await nextTick()
      find('.confirm')?.click()
    },
  }
}

it.each([
  ['  ', '请输入微信号'],
  ['ab12', '微信号格式错误'],
])('refuses the id "%s"', async (id, message) => {
  const { submit, feedback, sent } = openCard()
  await submit(id)
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith(message))
  // Both ids are turned down before any request is made.
  expect(sent).toEqual([])
})

it('saves the trimmed id', async () => {
  const { submit, feedback, sent, onReload } = openCard({ [UPDATE]: {} })
  await submit(' a_-12 ')
  await vi.waitFor(() => expect(onReload).toHaveBeenCalled())
  expect(sent[0]).toMatchObject({ method: 'POST', path: UPDATE, params: { wx_id: 'a_-12' } })
  expect(feedback.toast).toHaveBeenCalledWith('填写成功')
})

it('asks again with the typed id when the server refuses it', async () => {
  const { submit, find, feedback, onReload } = openCard({ [UPDATE]: { code: 1, msg: '微信号已被使用' } })
  await submit(' velmora ')
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('微信号已被使用'))
  // The form comes back with the id already trimmed, so nothing has to be typed again.
  await vi.waitFor(() => expect(find<HTMLInputElement>('input')?.value).toBe('velmora'))
  expect(onReload).not.toHaveBeenCalled()
})

it('copies an id that is shown in full only', async () => {
  const { card, find, count, device, feedback } = openCard()
  card.showMaster({ name: '陈掌柜', wx: 'chen_zg' }, { name: '林晓晴', wx: 'lin***' })
  await nextTick()
  // Two contacts but one copy button: the id masked with asterisks can't be copied.
  expect([count('.contact'), count('.contact button')]).toEqual([2, 1])
  find('.contact button')?.click()
  await vi.waitFor(() => expect(feedback.toast).toHaveBeenCalledWith('已复制'))
  expect(device.copy).toHaveBeenCalledWith('chen_zg')
  // A second call with one person replaces the earlier pair, so a single contact remains.
  card.showMaster({ name: '林晓晴', wx: 'lin***' })
  await nextTick()
  expect(count('.contact')).toBe(1)
})
