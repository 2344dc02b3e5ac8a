/*
 * Mounts a player inside a pane and covers either the page or the pane, to check that the film
 * pauses both times and resumes unasked only with autoplay.
 */
import { expect, it } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { provideSight } from '../pages'
import VideoPlayer from './VideoPlayer.vue'

it.each([
  ['page', false],
  ['pane', false],
  ['page', true],
])('pauses while its %s is covered, and goes on by itself: %s', async (covered, autoplay) => {
  const isSelected = ref(true)
  const Pane = defineComponent(() => {
    // The pane can go out of sight while its page stays shown, so the two causes are tested apart.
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
  // Without autoplay the film stays paused until somebody plays it.
  expect(video.paused).toBe(!autoplay)
})
