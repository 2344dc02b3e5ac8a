/*
 * Gives the same late answer twice, first with the tab out of sight and then with it selected, and
 * reads the redirects, the calls of `prepare` and the popup's text each time. `Host` provides the
 * sight from `isSelected`, and `Tab` below it takes `goOn` during its setup.
 */
import { expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import VPopup from '@/components/dialog/vPopup.vue'
import { provideSight } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useGoOn } from './goOn'

it('a late answer opens neither a page nor a dialog over another tab', async () => {
  const { services, pages } = freshServices({ token: 't' })
  const isSelected = ref(true)
  const isAsking = ref(false)
  const prepare = vi.fn()
  let goOn: ReturnType<typeof useGoOn> = async () => {}
  const Tab = defineComponent(() => {
    goOn = useGoOn()
    return () => h(VPopup, { show: isAsking.value }, () => '请确认')
  })
  const Host = defineComponent(() => {
    provideSight(() => isSelected.value)
    return () => h(Tab)
  })
  const { element } = mountComponent(Host, services)
  async function answer() {
    isAsking.value = true
    await goOn({ url: '/pages/me/account', replace: true }, prepare)
    await nextTick()
    return [
      pages.redirectTo.mock.calls.length,
      prepare.mock.calls.length,
      !!element.textContent?.includes('请确认'),
    ]
  }
  isSelected.value = false
  expect(await answer()).toEqual([0, 0, false])
  isSelected.value = true
  // The spies are not reset in between, so a count of 1 belongs to the second answer alone.
  expect(await answer()).toEqual([1, 1, true])
})
