import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { platform } from '@/platform'
import { emit } from '@/platform/pages'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { handBack, useHandedBack } from './handBack'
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
  await nextTick()
  const second = build()
  expect([first.made.held, second.made.held]).toEqual([undefined, 7])
  emit(second.page, 'onUnload')
  expect(build().made.held).toBeUndefined()
})

it('a choice reaches the page below once, whether that is there or comes anew', () => {
  const { services } = freshServices()
  const heard: string[] = []
  const build = () => mountSetup(services, () => useHandedBack('testChoice', (name) => heard.push(name)))
  const { page, unmount } = build()
  Object.assign(platform.pages, { entries: [page, { ...page, id: 2 }] })
  handBack('testChoice', 'heard')
  unmount()
  page.state.awake = false
  handBack('testChoice', 'kept')
  expect(heard).toEqual(['heard'])
  build()
  build()
  expect(heard).toEqual(['heard', 'kept'])
})
