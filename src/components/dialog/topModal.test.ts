/*
 * Shows the modal, closes it in each way it offers and checks which event is sent. openPanel gives
 * the listeners one shared array, so the order of events is checked along with their kind. Taps go
 * through the DOM and wait a tick first, because show() is rendered later.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import TopModal, { type TopModalOptions } from './topModal.vue'

function openPanel(options: TopModalOptions, props = {}) {
  const { services } = freshServices()
  const events: string[] = []
  const listen = (name: string) => () => events.push(name)
  const listeners = { onOnClose: listen('close'), onOnCancel: listen('cancel'), onOnOk: listen('ok') }
  const { element, exposed } = mountComponent<InstanceType<typeof TopModal>>(TopModal, services, {
    props: { ...props, ...listeners },
  })
  exposed.show(options)
  return {
    panel: exposed,
    events,
    // Matches the aria-label before the text, so a button without a text of its own, such as the
    // cross, can be tapped too.
    async tap(label: string) {
      await nextTick()
      const buttons = [...element.querySelectorAll('button')]
      buttons
        .find((button) => (button.getAttribute('aria-label') ?? button.textContent?.trim()) === label)
        ?.click()
    },
    async tapMask() {
      await nextTick()
      element.querySelector<HTMLElement>('.van-overlay')?.click()
    },
  }
}

it('tells how it was closed', async () => {
  const { panel, events, tap, tapMask } = openPanel({ titleBtn: ['取消', '确定'], btn: '知道了' })
  for (const label of ['取消', '确定', '知道了']) {
    panel.show()
    await tap(label)
  }
  panel.show()
  await tapMask()
  // Pages put their panels away on any tap, and in answer to their closing.
  panel.hide()
  // Three buttons, the mask and hide() bring four events: hide() on a panel that the mask has
  // already closed sends no second close.
  expect(events).toEqual(['cancel', 'ok', 'close', 'close'])
})

it('stays open for a footer button with a task of its own', async () => {
  const fn = vi.fn()
  const { panel, events, tap } = openPanel({ btn: [{ text: '重置', fn }] })
  await tap('重置')
  expect(fn).toHaveBeenCalled()
  expect([panel.visible, events]).toEqual([true, []])
})

it('with maskHide closes by its cross only', async () => {
  const { events, tap, tapMask } = openPanel({ showCloseIcon: true }, { maskHide: true })
  await tapMask()
  expect(events).toEqual([])
  // The cross counts as a cancel, not as a close like the mask.
  await tap('关闭')
  expect(events).toEqual(['cancel'])
})
