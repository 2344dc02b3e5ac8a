/*
 * Runs the loading store on fresh services per case, reading its flags after layers are added,
 * hidden or orphaned. What show returns is the handle that hide needs.
 */
import { expect, it } from 'vitest'
import { shallowReactive } from 'vue'
import type { PageEntry } from '@/platform/pages'
import { freshServices } from '../../../tests/support/services'

it('lets each caller end its own layer and no other', () => {
  const { loading } = freshServices().services
  const saving = loading.show({ title: '提交中', mask: true, holdsBack: true })
  const reading = loading.show()
  expect(loading).toMatchObject({ visible: true, title: '提交中', mask: true, holdsBack: true })
  loading.hide(saving)
  // Hiding twice deletes nothing more; a plain counter would reach 0 here and end the reading
  // layer too.
  loading.hide(saving)
  expect(loading).toMatchObject({ visible: true, title: '', mask: false, holdsBack: false })
  loading.hide(reading)
  expect(loading.visible).toBe(false)
})

it('locks no other page once that of its caller has closed', () => {
  const { services, pages } = freshServices()
  const page = { id: 1 } as PageEntry
  pages.current.mockReturnValue(page)
  // Reactive, so that the pop below makes the store's cached layers recompute.
  Object.assign(pages, { entries: shallowReactive([page]) })
  services.loading.show({ mask: true })
  expect(services.loading.mask).toBe(true)
  pages.entries.pop()
  expect(services.loading.visible).toBe(false)
})
