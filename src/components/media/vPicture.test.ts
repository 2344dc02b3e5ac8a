import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { platform } from '@/platform'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VPicture from './vPicture.vue'

it('is asked for again once there is a network', async () => {
  const src = 'https://shop.example/tea.jpg'
  const { element } = mountComponent(VPicture, freshServices().services, { props: { src } })
  const picture = element.querySelector('img')
  picture?.dispatchEvent(new Event('error'))
  await nextTick()
  expect(picture?.src).not.toBe(src)
  vi.mocked(platform.device.onNetworkChange).mock.lastCall?.[0]('wifi')
  await nextTick()
  expect(picture?.src).toBe(src)
})
