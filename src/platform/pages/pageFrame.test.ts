/*
 * Mounts a whole `PageStack` over `createPages` and checks which element holds the focus after
 * pages open, come back or are unmasked. `start` gives each test its own stack and app, and
 * removes the app when the test ends. The tests change the stack or the focus, then await
 * `focused`, which names the active element once things have settled.
 */
import { expect, onTestFinished, test } from 'vitest'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import PageStack from './pageStack'
import { createPages } from './stack'

const Plain = defineComponent(() => () => h('button', '下一步'))
const Search = defineComponent({
  mounted: () => document.querySelector('input')?.focus(),
  render: () => h('input', { 'aria-label': '搜索' }),
})

function start() {
  const pages = createPages()
  const load = async () => ({ default: Plain })
  pages.start({
    routes: [
      { route: 'list', window: { title: '列表' }, load },
      { route: 'detail', window: { title: '详情' }, load },
      { route: 'goods', window: { label: '商品详情' }, load },
      { route: 'search', window: { title: '查找' }, load: async () => ({ default: Search }) },
    ],
    entry: '/list',
    home: '/list',
  })
  const place = document.body.appendChild(document.createElement('div'))
  const isMasked = ref(false)
  const app = createApp(() => h(PageStack, { pages, inert: isMasked.value }))
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    place.remove()
  })
  // A focus that is moved by a short timer or at the next frame has landed before it is read here.
  const focused = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    const { activeElement } = document
    return activeElement?.getAttribute('aria-label') || activeElement?.textContent
  }
  /** As a browser does it, which takes the focus from what is inert. */
  async function mask(step: () => unknown) {
    isMasked.value = true
    await nextTick()
    ;(document.activeElement as HTMLElement).blur()
    // Runs while the pages are still inert, and is drawn before the mask lifts, so a new dialog or
    // page is there when the focus is given back.
    step()
    await nextTick()
    isMasked.value = false
  }
  return { pages, place, focused, mask }
}

test('a page that opens or is shown again has the focus on its title, unless it begins with a field', async () => {
  const { pages, focused } = start()
  expect(await focused()).toBe('列表')
  pages.navigateTo('/detail')
  expect(await focused()).toBe('详情')
  pages.setTitle('订单详情')
  expect(await focused()).toBe('订单详情')
  pages.navigateTo('/goods')
  expect(await focused()).toBe('商品详情')
  pages.navigateTo('/search')
  expect(await focused()).toBe('搜索')
  // Four pages are open by now, so three steps back leave `list`.
  pages.navigateBack(3)
  expect(await focused()).toBe('列表')
})

test('after a mask the tapped button has the focus again, unless a dialog or a page has opened', async () => {
  const { pages, place, focused, mask } = start()
  await focused()
  await mask(() => {})
  expect(await focused()).toBe('列表')

  const button = [...place.querySelectorAll('button')].find((one) => one.textContent === '下一步')
  button?.focus()
  await mask(() => {})
  expect(await focused()).toBe('下一步')

  const dialog = document.createElement('div')
  dialog.tabIndex = -1
  dialog.setAttribute('aria-modal', 'true')
  dialog.setAttribute('aria-label', '选择规格')
  // A drawn element has at least one rectangle; this gives the dialog one without any layout.
  dialog.getClientRects = () => [{}] as unknown as DOMRectList
  await mask(() => pages.current()?.overlay.append(dialog))
  expect(await focused()).toBe('选择规格')
  dialog.remove()

  await mask(() => pages.navigateTo('/detail'))
  expect(await focused()).toBe('详情')
})

test('a sheet that leads to a page and closes after it leaves the focus to its title', async () => {
  const { pages, place, focused } = start()
  await focused()
  pages.navigateTo('/detail')
  // Vue hasn't drawn the new page yet, so this button is one of the list's: the focus returns to
  // the page that is being covered.
  place.querySelector('button')?.focus()
  expect(await focused()).toBe('详情')
})
