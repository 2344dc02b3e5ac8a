/*
 * Drives the video player with fake stream libraries and a network that never answers, to see when
 * it opens, drops and reopens a stream. The fakes record what is in use: addresses being read for
 * HLS, the registered error handler for FLV, and the abort signal of each open request. A test
 * breaks a stream off, moves fake time on, and reads the sizes of these collections to tell
 * whether the player let go or asked again.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { pass } from '../../../tests/support/hands'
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
    /**
     * An arrow field keeps `this`, and the address leaves the set only here, so a reader that is
     * never destroyed shows up as a leftover.
     */
    destroy = () => reading.delete(this.address)
  },
}))

/** What the reader of an FLV stream is asked to tell, while one is read. */
const flv = vi.hoisted(() => new Map<string, () => void>())
vi.mock('mpegts.js', () => ({
  default: {
    Events: { ERROR: 'error' },
    LoggingControl: {},
    BaseLoader: class {},
    isSupported: () => true,
    // Only a live is given a loader of the app's own. A recording has none here, so it opens no
    // line.
    createPlayer: (_: unknown, { customLoader: Loader }: { customLoader?: new () => { open(): void } }) => ({
      on: flv.set.bind(flv),
      attachMediaElement() {},
      load: () => Loader && new Loader().open(),
      // The handler goes with the player, so a size of 0 means that no FLV stream is being read.
      destroy: () => flv.clear(),
    }),
  },
}))

/** The open lines on which no answer comes. */
const lines = new Set<AbortSignal>()
beforeEach(() => {
  // The promise never settles: a line closes only through its signal, which shows whether the
  // player aborts it.
  vi.stubGlobal('fetch', (_: string, { signal }: { signal: AbortSignal }) => {
    lines.add(signal)
    signal.addEventListener('abort', () => lines.delete(signal))
    return new Promise(() => {})
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function watchFlv(live: boolean) {
  // Before mounting, so that the player's timers are fake from the start.
  vi.useFakeTimers()
  const onError = vi.fn()
  const player = ref<Player>()
  const props = { ref: player, src: 'https://pull.test/a.flv', live, onError }
  const { element, page } = mountComponent(() => h(VideoPlayer, props), freshServices().services)
  // The library is loaded on demand, so the player is ready only once it has registered its error
  // handler.
  await vi.waitFor(() => expect(flv.size).toBeGreaterThan(0))
  const video = element.querySelector('video') as HTMLVideoElement
  return { video, onError, player: player.value as Player, page }
}

const fail = () => flv.get('error')?.()

/**
 * `ended` is read-only on the element, hence the redefinition. It is true just while the pause is
 * reported, as at a real end, and false again so that the video can play on.
 */
function end(video: HTMLVideoElement) {
  Object.defineProperty(video, 'ended', { value: true, configurable: true })
  video.pause()
  Object.defineProperty(video, 'ended', { value: false })
}

describe('an FLV stream that', () => {
  it.each([
    ['fails', fail],
    ['reaches its end', end],
    ['stands still', () => pass(8000)],
  ])('%s is asked for again if it is a live, and plays on', async (_, breakOff) => {
    const { video, onError, player } = await watchFlv(true)
    player.play()
    await breakOff(video)
    // The stream and its line are both gone and the error was told once. For the standstill, eight
    // checks a second apart find the time still at 0, which reaches the limit of 8.
    expect([flv.size, lines.size, onError.mock.calls.length]).toEqual([0, 0, 1])
    await pass(2900)
    expect(flv.size).toBe(0)
    // 2.9 seconds after the break nothing has been asked for yet; by 6.1 seconds there is one new
    // stream on one new line.
    await pass(3200)
    expect([flv.size, lines.size, video.paused]).toEqual([1, 1, false])
  })

  it('was paused is left alone until it is to play again', async () => {
    const { video, player } = await watchFlv(true)
    player.play()
    player.pause()
    fail()
    // Far longer than the wait before a live is asked for again, so a retry would have shown.
    await pass(20_000)
    expect([flv.size, video.paused]).toEqual([0, true])
    player.play()
    await pass(0)
    expect([flv.size, video.paused]).toEqual([1, false])
  })

  it('went out of sight is left alone until it is to play again', async () => {
    const { player, page } = await watchFlv(true)
    player.play()
    fail()
    // The page is covered after the failure, when a retry may already be waiting.
    page.state.shown = false
    await pass(20_000)
    expect(flv.size).toBe(0)
    page.state.shown = true
    player.play()
    await pass(0)
    expect(flv.size).toBe(1)
  })

  it('is a recording is left where it ended', async () => {
    const { video, onError, player } = await watchFlv(false)
    player.play()
    // Longer than the 8 seconds of standstill that end a live: a recording isn't watched for that.
    await pass(9000)
    end(video)
    await pass(9000)
    expect([flv.size, video.paused, onError.mock.calls.length]).toEqual([1, true, 0])
  })
})

it.each([
  ['a live that was paused', true, [90], 87],
  ['a live that is up to date', true, [12], 10],
  ['a live that begins', true, [], 10],
  ['a recording', false, [90], 10],
])('where %s goes on', async (_, live, ends, second) => {
  // The newest second is 90 and the video stands at 10: 80 behind is more than 3, so it jumps to
  // 90 - 3 = 87. With 12 it is only 2 behind and stays. An empty range has no end to measure from,
  // and a recording is never moved.
  const { video, player } = await watchFlv(live)
  const seekable = { length: ends.length, end: (at: number) => ends[at] }
  Object.defineProperty(video, 'seekable', { value: seekable })
  video.currentTime = 10
  player.play()
  expect(video.currentTime).toBe(second)
})

it('a paused live goes on without a picture before the browser can hold no more of it', async () => {
  const { video } = await watchFlv(true)
  let end = 20
  Object.defineProperty(video, 'seekable', { value: { length: 1, end: () => end } })
  video.dispatchEvent(new Event('progress'))
  // 20 seconds behind is still allowed during a pause, although playing would skip them. At 40 the
  // limit is passed, and the video moves to 40 - 3 = 37.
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
  // The ending counts in either case, and only before the "?": this is HLS despite the ".flv" in
  // its query, and the next address is a plain file.
  src.value = 'https://pull.test/second.M3U8?sign=a.flv'
  await vi.waitFor(() => expect([...reading]).toEqual([src.value]))
  src.value = '/film.mp4?from=a.m3u8'
  // A file waits for no library, so one tick is enough.
  await nextTick()
  expect([...reading]).toEqual([])
  expect(element.querySelector('video')?.getAttribute('src')).toBe(src.value)

  src.value = 'https://pull.test/third.m3u8'
  await vi.waitFor(() => expect(reading.size).toBe(1))
  isOpen.value = false
  await nextTick()
  expect(reading.size).toBe(0)
})
