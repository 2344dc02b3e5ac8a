/*
 * Keeps the slider, the play state and the player in agreement. The player's time reports move the
 * slider, except during a drag, and the user's actions go back to the player as seek, play or
 * pause. Reaching the end pauses through the same `pause` as the button.
 */
import { type Ref, reactive, ref } from 'vue'
import type { Player, PlayerTime } from '@/platform/media/types'
import { useInSight } from '@/platform/pages'

/** Where the player stands, and how its picture lies. */
export function usePlayback(player: Readonly<Ref<Player | null>>) {
  const inSight = useInSight()
  /** From 0 to 100. */
  const sliderValue = ref(0)
  /** Seconds. */
  const duration = ref(0)
  // This is what is wanted, not what the player reports: the video's `resume` plays again only if
  // it is still true.
  const isPlaying = ref(true)
  /** The picture is upright. */
  const isVet = ref(true)
  const isFullScreen = ref(false)
  let isDragging = false

  // Rounded, since the last report may stop short of the duration: 99.5 already counts as the end.
  const isAtEnd = () => Math.round(sliderValue.value) === 100

  function pause() {
    isPlaying.value = false
    player.value?.pause()
  }

  return reactive({
    sliderValue,
    duration,
    isPlaying,
    isVet,
    isFullScreen,
    reset() {
      sliderValue.value = 0
      isPlaying.value = true
    },
    timeupdate(time: PlayerTime) {
      duration.value = time.duration
      // A report during a drag would pull the slider from under the finger, and a zero duration
      // can't be divided by.
      if (isDragging || !time.duration) return
      sliderValue.value = (time.currentTime / time.duration) * 100
      if (isAtEnd()) pause()
    },
    sliderChanging(value: number) {
      isDragging = true
      sliderValue.value = value
    },
    sliderChange(value: number) {
      isDragging = false
      if (!duration.value) return
      // At 50 in a video of 240 seconds this seeks to 120.
      player.value?.seek((value / 100) * duration.value)
      sliderValue.value = value
      if (isAtEnd()) pause()
    },
    togglePlaying() {
      if (isPlaying.value) return pause()
      if (isAtEnd()) {
        player.value?.seek(0)
        sliderValue.value = 0
      }
      isPlaying.value = true
      player.value?.play()
    },
    /** The player has started or paused by itself. Pausing out of sight doesn't count: it goes on afterwards. */
    follow(isOn: boolean) {
      if (inSight.value) isPlaying.value = isOn
    },
    loadedmetadata(picture: { width: number; height: number; duration: number }) {
      isVet.value = picture.width <= picture.height
      // A stream without an end may report an infinite duration, which would spoil the slider's
      // sums.
      if (Number.isFinite(picture.duration)) duration.value = picture.duration
    },
    requestFullScreen: () => player.value?.requestFullScreen(isVet.value ? 0 : 90),
    fullscreenchange(isOn: boolean) {
      isFullScreen.value = isOn
    },
  })
}

export type Playback = ReturnType<typeof usePlayback>
