import { expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { provideSight } from '../pages'
import VideoPlayer from './videoPlayer.vue'

const reading = vi.hoisted(() => new Set<string>())
vi.mock('hls.js', () => ({
  default: class {
    static Events = {}
    static isSupported = () => true
    address = ''
    on() {}
    attachMedia() {}
    loadSource(address: string) {
      this.address = address
      reading.add(address)
    }
    destroy = () => reading.delete(this.address)
  },
}))

it.each([
  ['page', false],
  ['pane', false],
  ['page', true],
])('pauses while its %s is covered, and goes on by itself: %s', async (covered, autoplay) => {
  const isSelected = ref(true)
  const Pane = defineComponent(() => {
    provideSight(() => isSelected.value)
    return () => h(VideoPlayer, { src: 'film.mp4', autoplay })
  })
  const { element, page } = mountComponent(Pane, freshServices().services)
  const video = element.querySelector('video') as HTMLVideoElement
  async function show(isShown: boolean) {
    if (covered === 'page') page.state.shown = isShown
    else isSelected.value = isShown
    await nextTick()
  }

  await video.play()
  await show(false)
  expect(video.paused).toBe(true)
  await show(true)
  expect(video.paused).toBe(!autoplay)
})

it('reads a stream with its library, and lets go of one that was replaced or left', async () => {
  const src = ref('https://pull.test/first.m3u8')
  const isOpen = ref(true)
  const Room = defineComponent(() => () => isOpen.value && h(VideoPlayer, { src: src.value }))
  const { element } = mountComponent(Room, freshServices().services)

  await vi.waitFor(() => expect(reading.size).toBe(1))
  src.value = 'https://pull.test/second.M3U8?sign=a.flv'
  await vi.waitFor(() => expect([...reading]).toEqual([src.value]))
  src.value = '/film.mp4?from=a.m3u8'
  await nextTick()
  expect([...reading]).toEqual([])
  expect(element.querySelector('video')?.getAttribute('src')).toBe(src.value)

  src.value = 'https://pull.test/third.m3u8'
  await vi.waitFor(() => expect(reading.size).toBe(1))
  isOpen.value = false
  await nextTick()
  expect(reading.size).toBe(0)
})
