import { expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { provideSight } from '../pages'
import type { Player } from './types'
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

/** The FLV stream that is being read. */
const flv = vi.hoisted(() => ({
  heard: new Map<string, () => void>(),
  mediaInfo: {} as { duration?: number },
}))
vi.mock('mpegts.js', () => ({
  default: {
    Events: { ERROR: 'error', LOADING_COMPLETE: 'complete' },
    LoggingControl: {},
    isSupported: () => true,
    createPlayer: () => ({
      on: flv.heard.set.bind(flv.heard),
      get mediaInfo() {
        return flv.mediaInfo
      },
      attachMediaElement() {},
      load() {},
      destroy: () => flv.heard.clear(),
    }),
  },
}))

async function watchFlv(loop: boolean, length?: number) {
  flv.mediaInfo = { duration: length }
  const onError = vi.fn()
  const player = ref<Player>()
  const props = { ref: player, src: 'https://pull.test/a.flv', loop, onError }
  const { element } = mountComponent(() => h(VideoPlayer, props), freshServices().services)
  await vi.waitFor(() => expect(flv.heard.size).toBeGreaterThan(0))
  const video = element.querySelector('video') as HTMLVideoElement
  return { video, onError, player: player.value as Player }
}

it.each([
  ['a live', true, undefined, true],
  ['a recording', false, undefined, false],
  ['a looping recording', true, 60_000, false],
])('an FLV stream that ends in order: %s', async (_, loop, length, isLost) => {
  const { video, onError, player } = await watchFlv(loop, length)
  player.play()
  flv.heard.get('complete')?.()
  expect([video.paused, onError.mock.calls.length]).toEqual([isLost, Number(isLost)])
})

it.each([
  ['a live that was paused', true, Number.POSITIVE_INFINITY, [90], 87],
  ['a live that is up to date', true, Number.POSITIVE_INFINITY, [12], 10],
  ['a live that begins', true, Number.POSITIVE_INFINITY, [], 10],
  ['a recording', false, 90, [90], 10],
  ['a recording of unknown length', false, Number.POSITIVE_INFINITY, [90], 10],
])('where %s goes on', async (_, loop, duration, ends, second) => {
  const { video, player } = await watchFlv(loop)
  const seekable = { length: ends.length, end: (at: number) => ends[at] }
  for (const [name, value] of Object.entries({ duration, seekable }))
    Object.defineProperty(video, name, { value })
  video.currentTime = 10
  player.play()
  expect(video.currentTime).toBe(second)
})

it('a paused live goes on without a picture before the browser can hold no more of it', async () => {
  const { video } = await watchFlv(true)
  let end = 20
  Object.defineProperty(video, 'duration', { value: Number.POSITIVE_INFINITY })
  Object.defineProperty(video, 'seekable', { value: { length: 1, end: () => end } })
  video.dispatchEvent(new Event('progress'))
  expect(video.currentTime).toBe(0)
  end = 40
  video.dispatchEvent(new Event('progress'))
  expect(video.currentTime).toBe(37)
})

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
