import { type Component, computed, nextTick, onErrorCaptured, ref, shallowRef } from 'vue'
import { CodeMissing, restart } from '../code'

/** Setting up, drawing and mounting, as Vue names them in development and numbers them in a build. */
const BUILDING =
  /^(setup function|render function|component update|beforeMount hook|mounted hook)$|#runtime-(0|1|15|bm|m)$/

const MESSAGES = {
  missing: '页面加载失败，请检查网络',
  stale: '页面加载失败，请重新加载',
  thrown: '页面出错了',
}

/**
 * The component of a page, whose code comes over the network. There is none while the code hasn't come, or
 * after the page has thrown as it was set up or drawn; an error in a tap's handler leaves it standing.
 * `isAlone`: no other page is open that would lose what it holds if the app started anew.
 */
export function usePageCode(
  source: () => Promise<{ default: Component }> | undefined,
  isAlone: () => boolean,
) {
  const content = shallowRef<Component>()
  const fault = ref<keyof typeof MESSAGES>()

  onErrorCaptured((error, _, place) => {
    if (!BUILDING.test(place)) return true
    console.error(error)
    content.value = undefined
    fault.value = 'thrown'
    return false
  })

  async function load() {
    fault.value = undefined
    try {
      content.value = (await source())?.default
    } catch (error) {
      fault.value = error instanceof CodeMissing && !error.needsStart ? 'missing' : 'stale'
    }
  }

  /** Only a new start helps where a release has replaced the file, or where the app holds what the page throws on. */
  async function retry() {
    await load()
    await nextTick()
    const needsStart = fault.value === 'stale' || (fault.value === 'thrown' && isAlone())
    if (needsStart) await restart()
  }

  return {
    content,
    /** What the user is told in place of the page. */
    failure: computed(() => fault.value && MESSAGES[fault.value]),
    /** For `data-thrown`. */
    thrown: computed(() => fault.value === 'thrown' || undefined),
    load,
    retry,
  }
}
