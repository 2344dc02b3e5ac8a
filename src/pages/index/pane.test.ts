import { expect, it } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { type PageHooks, type Pane, usePage, usePaneHost } from '@/platform/pages'
import { emit } from '@/platform/pages/stack'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'

it('drives an embedded page and the parts inside it only through its host', async () => {
  const calls: string[] = []
  const modes: boolean[] = []
  const hooks = (name: string, more: PageHooks = {}): PageHooks => ({
    onLoad: ({ id }) => calls.push(`${name} load ${id}`),
    onShow: () => calls.push(`${name} show`),
    ...more,
  })
  const isLateShown = ref(false)
  const part = (name: string) => ({
    setup() {
      modes.push(usePage(hooks(name, { onReachBottom: () => calls.push(`${name} bottom`) })).isPage)
      return () => null
    },
  })
  const [Part, Late] = [part('part'), part('late')]
  const Page = {
    setup() {
      modes.push(usePage(hooks('page')).isPage)
      return () => [h(Part), isLateShown.value ? h(Late) : null]
    },
  }
  let pane: Pane | undefined
  const Host = {
    setup() {
      usePaneHost((found) => {
        pane = found
      })
      return () => h(Page)
    },
  }
  const { page } = mountComponent(Host, freshServices().services)
  emit(page, 'onShow')
  expect(modes).toEqual([false, false])
  expect(calls).toEqual([])

  pane?._onLoad({ id: '7' })
  pane?._onReachBottom?.()
  expect(calls).toEqual(['page load 7', 'part load 7', 'part bottom'])
  expect(pane?._onPullDownRefresh).toBeUndefined()

  isLateShown.value = true
  await nextTick()
  expect(calls.slice(3)).toEqual(['late load 7', 'late show'])
})
