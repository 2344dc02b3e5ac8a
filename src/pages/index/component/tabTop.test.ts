import { expect, it, vi } from 'vitest'
import type { TitleRecord } from '@/common/store/types'
import { mountComponent } from '../../../../tests/support/mount'
import { freshServices } from '../../../../tests/support/services'
import TabTop from './tabTop.vue'

function mountBar(record: Partial<TitleRecord>, { scrollTop = 0, purpose = 'dealer' } = {}) {
  const { services } = freshServices()
  Object.assign(services.store, {
    homeConfig: { app: { purpose } },
    shop: { shop_id: 1, name: '晓晴的店' },
    titleObj: { uri: 'cart', title: '标题', frontColor: '#000000', bgColor: '#ffffff', ...record },
  })
  const { element, page } = mountComponent(TabTop, services, { props: { scrollTop } })
  return { bar: element.querySelector('header'), page }
}

it.each([
  ['agent', { uri: 'page_' }, '晓晴的店'],
  ['agent', { uri: 'cart' }, '标题'],
  ['dealer', { uri: 'page_' }, '标题'],
  ['dealer', { hideTitle: true }, ''],
])('names the shop only on the own pages of an agent: %s, %o', (purpose, record, text) => {
  expect(mountBar(record, { purpose }).bar?.textContent).toBe(text)
})

it.each([
  [40, undefined],
  [65, '0.5'],
  [120, '1'],
])('fades in over the personal centre: at %i', (scrollTop, opacity) => {
  expect(mountBar({ uri: 'me' }, { scrollTop }).bar?.style.opacity).toBe(opacity)
})

it.each([
  [250, 1],
  [300, 0],
])('scrolls to the top on a double tap: %i ms apart', (pause, scrolls) => {
  const { bar, page } = mountBar({})
  page.scroller = document.createElement('div')
  const scrollTo = vi.spyOn(page.scroller, 'scrollTo')
  for (const value of [1000, 1000 + pause]) {
    bar?.dispatchEvent(Object.defineProperty(new MouseEvent('click'), 'timeStamp', { value }))
  }
  expect(scrollTo).toHaveBeenCalledTimes(scrolls)
})
