import { expect, test, vi } from 'vitest'
import { mountComponent } from '../../tests/support/mount'
import { freshServices } from '../../tests/support/services'
import WebView from './webView.vue'

test('only the shown page is heard', () => {
  const shown = {} as Window
  const onMessage = vi.fn()
  // Outside the document the frame loads nothing.
  vi.spyOn(document.body, 'append').mockImplementationOnce(() => {})
  const { element } = mountComponent(WebView, freshServices().services, {
    props: { src: 'https://a.cn/', onMessage },
  })
  Object.defineProperty(element.querySelector('iframe'), 'contentWindow', { value: shown })
  for (const [data, source] of [
    ['another window', window],
    ['nobody', null],
    ['the page', shown],
  ] as const) {
    window.dispatchEvent(new MessageEvent('message', { data, source }))
  }
  expect(onMessage.mock.calls).toEqual([[['the page']]])
})
