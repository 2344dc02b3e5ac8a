/*
 * Mounts one setup several times over the same services, as a page that is dropped and built anew,
 * and checks that values stored under the page's id come back until the page is left or has taken
 * them.
 */
import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { emit } from '@/platform/pages'
import { chooseAbove } from '../../../tests/support/hands'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useHandedBack } from './handBack'
import { useKept } from './kept'

declare module '@/platform/events' {
  interface AppEvents {
    testChoice: [name: string]
  }
}

it('a page that is built anew finds what was entered, until it is left', async () => {
  const { services } = freshServices()
  const build = () =>
    mountSetup(services, () => {
      const count = ref(0)
      return { count, ...useKept('count', () => count.value) }
    })
  const first = build()
  first.made.count.value = 7
  // `useKept` stores from a watcher, which runs only by this tick; a page built sooner would find
  // nothing.
  await nextTick()
  const second = build()
  expect([first.made.held, second.made.held]).toEqual([undefined, 7])
  emit(second.page, 'onUnload')
  expect(build().made.held).toBeUndefined()
})

it('a choice reaches the page below once, and no other, whether that is there or comes anew', () => {
  const { services } = freshServices()
  const heard: string[] = []
  const build = () => mountSetup(services, () => useHandedBack('testChoice', (name) => heard.push(name)))
  build()
  const { page, unmount } = build()
  chooseAbove('testChoice', 'heard')
  unmount()
  page.state.awake = false
  chooseAbove('testChoice', 'kept')
  expect(heard).toEqual(['heard'])
  build()
  // The mount before has removed the stored choice as it took it, so this one adds nothing to
  // `heard`.
  build()
  expect(heard).toEqual(['heard', 'kept'])
})
