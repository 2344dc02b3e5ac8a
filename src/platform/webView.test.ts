/*
 * Checks which addresses the web view offers to open in a browser, and whose messages it passes
 * on. The component is mounted with mocked services, so the buttons it sets on the window and the
 * addresses it opens can be read from the calls.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { mountComponent } from '../../tests/support/mount'
import { freshServices } from '../../tests/support/services'
import { emit } from './pages'
import WebView from './webView.vue'

test("the title bar's button opens the shown address in a browser", async () => {
  const { services, device, pages } = freshServices()
  // Reactive, so that the new src assigned below reaches the mounted component. The first one has
  // a scheme that gets no button.
  const props = shallowReactive<Record<string, unknown>>({ src: 'javascript:alert(1)' })
  // Outside the document the frame loads nothing.
  vi.spyOn(document.body, 'append').mockImplementationOnce(() => {})
  const { page } = mountComponent(WebView, services, { props })
  const buttons = () => pages.setWindow.mock.lastCall?.[0].buttons?.map(({ text }) => text)
  expect(buttons()).toEqual([])
  props.src = 'http://a.cn/tea'
  // Vue updates in a batch, so the buttons are looked at only after the next tick.
  await nextTick()
  expect(buttons()).toEqual(['浏览器打开'])
  // The index is the button's place in the list just checked.
  emit(page, 'onNavigationBarButtonTap', { index: 0 })
  expect(device.openUrl.mock.calls).toEqual([['http://a.cn/tea']])
})

test('only the shown page is heard', () => {
  const shown = {} as Window
  const onMessage = vi.fn()
  // Outside the document the frame loads nothing.
  vi.spyOn(document.body, 'append').mockImplementationOnce(() => {})
  const { element } = mountComponent(WebView, freshServices().services, {
    props: { src: 'https://a.cn/', onMessage },
  })
  // An own property hides the frame's read-only contentWindow, so that "shown" counts as the
  // window of the page.
  Object.defineProperty(element.querySelector('iframe'), 'contentWindow', { value: shown })
  for (const [data, source] of [
    ['another window', window],
    ['nobody', null],
    ['the page', shown],
  ] as const) {
    window.dispatchEvent(new MessageEvent('message', { data, source }))
  }
  // Each inner list holds the arguments of one call: of the three messages, only the one whose
  // source is the frame's window has come through, with its data in an array.
  expect(onMessage.mock.calls).toEqual([[['the page']]])
})
