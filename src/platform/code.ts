// biome-ignore lint/style/noRestrictedImports: wrapped here
import { type AsyncComponentLoader, type Component, defineAsyncComponent } from 'vue'
import { fetchWithin } from './fetchWithin'
import { CodeMissing } from './importWhole'
import { showModal } from './sheets/dialogs'
import { toast } from './toast'

export { CodeMissing }

// For code that comes when it is needed. A plain `import()` rejects with CodeMissing while the network is gone.

const PAUSE_MS = 3000
const LONGEST_WAIT_MS = 10_000

function isReachable() {
  const request = { url: window.location.pathname, method: 'HEAD', timeout: LONGEST_WAIT_MS }
  return fetchWithin(
    // Only a reload can follow to another address.
    { ...request, cache: 'no-store', redirect: 'manual' },
    async ({ ok, type }) => ok || type === 'opaqueredirect',
  ).catch(() => false)
}

/** Without a network, the browser would show its own error in the app's place. */
export async function restart() {
  if (await isReachable()) window.location.reload()
  else toast('网络异常')
}

let offered: 'now' | 'before' | undefined

/** Where only a new start helps, it is offered once. Several parts of a page may miss the same file. */
export async function tellMissing({ message, needsStart }: CodeMissing) {
  if (!needsStart || offered === 'before') return toast(message)
  if (offered) return
  offered = 'now'
  if (await showModal({ content: message, confirmText: '重新打开' })) await restart()
  offered = 'before'
}

/** For what a tap needs: when it doesn't come, the user is told and gets nothing. The next tap asks again. */
export const askOnce = <Module>(load: () => Promise<Module>): Promise<Module | undefined> =>
  load().catch((error) => {
    if (!(error instanceof CodeMissing)) throw error
    tellMissing(error)
    return undefined
  })

/** For what a page shows by itself: asks until the code has come, and tells the user of the first failure. */
export async function keepAsking<Module>(load: () => Promise<Module>): Promise<Module> {
  for (let isFirst = true; ; isFirst = false) {
    try {
      return await load()
    } catch (error) {
      if (!(error instanceof CodeMissing)) throw error
      if (isFirst || error.needsStart) tellMissing(error)
      if (error.needsStart) throw error
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
    }
  }
}

/** A part of a page whose code comes when it is first drawn. */
export const latePart = <Part extends Component>(load: AsyncComponentLoader<Part>) =>
  defineAsyncComponent<Part>(() => keepAsking(load))
