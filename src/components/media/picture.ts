import { computed, ref, watch } from 'vue'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import type { NetworkType } from '@/platform/device'

export const NO_PICTURE = '/static/image/no-img.jpg'

/** The address of a picture. A built-in one lies on the given host, else in the app's own folder. */
export const pictureAddress = (path: string, host = '.') => (path.startsWith('/static/') ? host + path : path)

export function usePictureAddress() {
  const { staticHost } = useApp().CONFIG.settings
  return (path: string) => pictureAddress(path, staticHost)
}

/** The address of a picture until it fails to load. */
export function useWantedPicture(address: () => string | null | undefined) {
  const failed = ref<string>()
  const wanted = computed(() => {
    const src = address()
    return src && typeof src === 'string' && src !== failed.value ? src : undefined
  })

  function onError() {
    if (wanted.value) failed.value = wanted.value
  }

  // It may only have lacked the network. Once: a phone on the move tells of many changes.
  let asked: string | undefined
  watch(failed, (src, _, onCleanup) => {
    if (!src || src === asked) return
    function tryAgain(network: NetworkType) {
      if (network === 'none') return
      asked = src
      failed.value = undefined
    }
    onCleanup(platform.device.onNetworkChange(tryAgain))
  })

  return { wanted, onError }
}
