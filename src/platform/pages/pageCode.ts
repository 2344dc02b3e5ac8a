import { type Component, ref, shallowRef } from 'vue'

const isReachable = () =>
  fetch(window.location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** The component of a page, whose code comes over the network. */
export function usePageCode(source: () => Promise<{ default: Component }> | undefined) {
  const content = shallowRef<Component>()
  const failed = ref(false)

  async function load() {
    failed.value = false
    try {
      content.value = (await source())?.default
    } catch (error) {
      console.error(error)
      failed.value = true
    }
  }

  /** Chrome never asks again for a module that has failed, and a new release has other files: reload. */
  async function retry() {
    await load()
    if (failed.value && (await isReachable())) window.location.reload()
  }

  return { content, failed, load, retry }
}
