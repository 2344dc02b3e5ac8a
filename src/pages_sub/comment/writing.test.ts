/*
 * Checks that a score chosen in the review form is still there when the form is opened again.
 */
import { expect, test, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Writing from './writing.vue'

test('the stars that are sent are those that light up after a reload', async () => {
  const { services } = freshServices({
    token: 't',
    answers: { '/api/order/detail': { data: { items: [{ goods_id: 1, goods_name: '礼盒' }] } } },
  })
  const open = () =>
    mountComponent(Writing, services, { url: '/pages_sub/comment/writing?order_id=1' }).element
  // Waits, since the stars show only once the order has been loaded.
  const lit = (element: Element, count: number) =>
    vi.waitFor(() => expect(element.querySelectorAll('.rating [aria-pressed=true]')).toHaveLength(count))
  const form = open()
  await lit(form, 5)
  form.querySelector<HTMLElement>('[aria-label="2星"]')?.click()
  await lit(form, 2)
  // A second mount with the same services, where nothing is tapped: two stars can only come from
  // what was kept.
  await lit(open(), 2)
})
