/*
 * Runs the live pusher against a fake camera and counts the tracks that are not yet stopped. A set
 * shared by the fake and the tests holds each granted track until its `stop` is called, so its
 * size is the number of cameras in use.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import LivePusher from './livePusher.vue'
import type { Pusher } from './types'

/**
 * Hoisted, because the mock factory below is moved above the imports and needs it by then.
 */
const chooseOutcome = vi.hoisted(() => vi.fn(async () => true))
vi.mock(import('../sheets/dialogs'), async (original) => ({
  ...(await original()),
  chooseOutcome: chooseOutcome as never,
}))

afterEach(() => {
  vi.unstubAllGlobals()
  chooseOutcome.mockClear()
})

function openRoom() {
  const inUse = new Set<object>()
  async function getUserMedia() {
    const track = { stop: () => inUse.delete(track) }
    inUse.add(track)
    return Object.assign(new MediaStream(), { getTracks: () => [track], getAudioTracks: () => [] })
  }
  const view = ref<Pusher>()
  const isOpen = ref(true)
  const Room = defineComponent(() => () => isOpen.value && h(LivePusher, { ref: view, url: 'rtmp://a' }))
  mountComponent(Room, freshServices().services)
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  return { inUse, isOpen, pusher: view.value as Pusher }
}

it('holds one camera at a time, and none once the room is left', async () => {
  const { inUse, isOpen, pusher } = openRoom()
  await pusher.start()
  // Two switches at once could each be granted a camera; one of the two has to be given back.
  await Promise.all([pusher.switchCamera(), pusher.switchCamera()])
  expect(inUse.size).toBe(1)
  isOpen.value = false
  await nextTick()
  expect(inUse.size).toBe(0)
})

it('gives back a camera that is granted after the stop, and asks nothing more', async () => {
  const { inUse, pusher } = openRoom()
  const started = pusher.start()
  // Not awaited above, so the stop comes while the start is still under way.
  pusher.stop()
  await started
  await vi.waitFor(() => expect(inUse.size).toBe(0))
  expect(chooseOutcome).not.toHaveBeenCalled()
})
