import { ref, watch } from 'vue'

/** Something that the centre loads again and again, and after which its parts load what is theirs. */
export function createLoaded() {
  const times = ref(0)
  return {
    hasCome: () => times.value > 0,
    tell() {
      times.value++
    },
    /** In the setup of a part, which sees by itself to what had come before it. */
    follow(load: () => void) {
      watch(times, load, { flush: 'post' })
    },
  }
}
