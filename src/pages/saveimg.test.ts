/*
 * Checks that both picture pages replace a picture that failed to load with a message, and that
 * their button brings it back.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import Viewer from '@/pages_sub/image.vue'
import { mountComponent } from '../../tests/support/mount'
import { freshServices } from '../../tests/support/services'
import Saver from './saveimg.vue'

test.each([
  ['/pages/saveimg?img=a.png', Saver],
  ['/pages_sub/image?src=a.png', Viewer],
])('%s offers a picture that did not come again', async (url, page) => {
  const { element } = mountComponent(page, freshServices().services, { url })
  const picture = () => element.querySelector('img[src="a.png"]')
  await nextTick()
  // The failure is dispatched by hand. Vue updates the DOM asynchronously, so each check has to
  // wait for nextTick.
  picture()?.dispatchEvent(new Event('error'))
  await nextTick()
  expect(element.textContent).toContain('图片加载失败')
  expect(picture()).toBeNull()

  element.querySelector('button')?.click()
  await nextTick()
  expect(picture()).not.toBeNull()
})
