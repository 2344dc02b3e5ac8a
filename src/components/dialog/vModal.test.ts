/*
 * Shows the modal, taps it and checks how the Deferred that show() returns is settled. openModal
 * writes the result into outcome: 'confirmed', or 'refused' with the argument that fail received.
 * The tests read outcome right after a tap with no wait between, so settling has to stay
 * synchronous. The clock is faked around each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { Deferred } from '@/common/deferred'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VModal, { type ModalOptions } from './vModal.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

async function openModal(options: ModalOptions, props = {}) {
  const { services } = freshServices()
  const { element, exposed: modal } = mountComponent<InstanceType<typeof VModal>>(VModal, services, { props })
  const outcome: unknown[] = []
  modal
    .show(options)
    .done(() => outcome.push('confirmed'))
    .fail((byUser) => outcome.push(['refused', byUser]))
  // The buttons are rendered a tick after show(); a tap before that would find none.
  await nextTick()
  const buttons = () => [...element.querySelectorAll('button')]
  return {
    modal,
    outcome,
    labels: () => buttons().map((button) => button.textContent?.trim()),
    tap: (label: string) =>
      buttons()
        .find((button) => button.textContent?.includes(label))
        ?.click(),
    tapCross: () => element.querySelector<HTMLElement>('[aria-label="关闭"]')?.click(),
    tapBeside: () => element.querySelector<HTMLElement>('.van-overlay')?.click(),
  }
}

it('tells a confirmation, a refusal by the user and a closing by the page apart', async () => {
  const confirmed = await openModal({ confirmText: '好' })
  expect(confirmed.labels()).toEqual(['好'])
  confirmed.tap('好')
  expect(confirmed.outcome).toEqual(['confirmed'])

  const cancelled = await openModal({ cancelText: '不' })
  cancelled.tap('不')
  expect(cancelled.outcome).toEqual([['refused', true]])

  const closed = await openModal({}, { titleClose: true })
  closed.tapCross()
  // The cross fails with undefined, as hide() from the page does, while the cancel button and a
  // tap beside the modal give true.
  expect(closed.outcome).toEqual([['refused', undefined]])

  const left = await openModal({})
  left.tapBeside()
  expect(left.outcome).toEqual([['refused', true]])

  const hidden = await openModal({})
  hidden.modal.hide()
  expect(hidden.outcome).toEqual([['refused', undefined]])
})

it("shows the page's own content only when it is given no text", async () => {
  const { services } = freshServices()
  const slots = { content: () => '请输入' }
  const { element, exposed } = mountComponent<InstanceType<typeof VModal>>(VModal, services, { slots })
  exposed.show({ title: '录入用户自提码' })
  await nextTick()
  expect(element.textContent).toContain('请输入')
  // The same modal is shown again without being hidden, so the text has to replace the slot that
  // is on screen.
  exposed.show({ content: '是否确定发货？' })
  await nextTick()
  expect(element.querySelector('.modal-body')?.textContent).toBe('是否确定发货？')
})

it('with force leaves only its buttons', async () => {
  const { tapBeside, outcome } = await openModal({ force: true })
  tapBeside()
  expect(outcome).toEqual([])
})

it('stays open until what the page checks on confirm resolves', async () => {
  const checks: Deferred[] = []
  const confirmDefer = () => {
    const check = new Deferred()
    checks.push(check)
    return check
  }
  const { tap, outcome } = await openModal({ confirmDefer })
  tap('确定')
  expect(outcome).toEqual([])
  // The first check is still pending, and this tap starts a second one. Resolving checks[1]
  // confirms, though checks[0] stays open.
  tap('确定')
  checks[1]?.resolve()
  expect(outcome).toEqual(['confirmed'])
})

it('takes no second tap on confirm while it fades away', async () => {
  // The check resolves at once, so the first tap already confirms. The second follows in the same
  // tick, with the button still in the DOM, and must not run the check again.
  const confirmDefer = vi.fn(() => new Deferred().resolve())
  const { tap } = await openModal({ confirmDefer })
  tap('确定')
  tap('确定')
  expect(confirmDefer).toHaveBeenCalledOnce()
})
