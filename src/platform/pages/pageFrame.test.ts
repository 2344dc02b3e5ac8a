import { expect, onTestFinished, test } from 'vitest'
import { createApp, defineComponent, h, nextTick } from 'vue'
import PageStack from './pageStack'
import { createPages } from './stack'

const Plain = defineComponent(() => () => h('button', '下一步'))
const Search = defineComponent({
  mounted: () => document.querySelector('input')?.focus(),
  render: () => h('input', { 'aria-label': '搜索' }),
})

test('a page that opens or is shown again has the focus on its title, unless it begins with a field', async () => {
  const pages = createPages()
  const load = async () => ({ default: Plain })
  pages.start({
    routes: [
      { route: 'list', window: { title: '列表' }, load },
      { route: 'detail', window: { title: '详情' }, load },
      { route: 'search', window: { title: '查找' }, load: async () => ({ default: Search }) },
    ],
    entry: '/list',
    home: '/list',
  })
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp(PageStack, { pages })
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    place.remove()
  })
  const focused = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    await nextTick()
    const { activeElement } = document
    return activeElement?.getAttribute('aria-label') || activeElement?.textContent
  }

  expect(await focused()).toBe('列表')
  pages.navigateTo('/detail')
  expect(await focused()).toBe('详情')
  pages.setTitle('订单详情')
  expect(await focused()).toBe('订单详情')
  pages.navigateTo('/search')
  expect(await focused()).toBe('搜索')
  pages.navigateBack(2)
  expect(await focused()).toBe('列表')
})
