/*
 * Fails a picture, reports a network and fails it again, for both components that show one.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { platform } from '@/platform'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import VAvator from './vAvator.vue'
import VPicture from './vPicture.vue'

const src = 'https://shop.example/tea.jpg'

it.each([
  ['picture', VPicture, { src }],
  ['face', VAvator, { item: { avatar: src } }],
])('a %s is asked for again when there is a network, but only once', async (_, component, props) => {
  const { element } = mountComponent(component, freshServices().services, { props })
  const picture = () => element.querySelector('img')
  async function fail() {
    picture()?.dispatchEvent(new Event('error'))
    await nextTick()
    expect(picture()?.src).not.toBe(src)
  }
  await fail()
  // Calls the listener that the failure registered, as the platform would on a change of network.
  vi.mocked(platform.device.onNetworkChange).mock.lastCall?.[0]('wifi')
  await nextTick()
  expect(picture()?.src).toBe(src)
  await fail()
  // The second failure of the same address must not register another listener, or a broken picture
  // would be retried endlessly.
  expect(platform.device.onNetworkChange).toHaveBeenCalledOnce()
})
