import { onScopeDispose } from 'vue'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import { isUnanswered } from '@/common/ajax/unanswered'
import { type Services, useApp } from '@/common/services'
import { platform } from '@/platform'
import { type PageEntry, useHostPage } from '@/platform/pages'

interface Shown {
  /** Asks for it again. Resolves once all of it has been asked for. */
  look(): unknown
  /** The mark of `changes` at which it was asked for. */
  askedAt(): number
  /** The same of the last `look`. */
  lookedAt: number
}

/** The mark of what hasn't been asked for: there is nothing to renew. */
export const NOT_YET = Number.POSITIVE_INFINITY

const shownOn = new WeakMap<PageEntry, Set<Shown>>()
/** The mark of `changes` at which an action of the page was last refused. */
const refusedAt = new WeakMap<PageEntry, number>()
/** The pages that wait for the server, each with what ends its pause. */
const waiting = new WeakMap<PageEntry, () => void>()

const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 10 * 60 * 1000

/**
 * What an action of the page has asked for may be done although no answer came. Once the server can be reached
 * again, `look` brings what it holds, as on a return to the page: what the user has entered stays.
 */
export function useLostAnswers(look: Shown['look'], askedAt: Shown['askedAt'] = () => 0) {
  const page = useHostPage()
  const shown = { look, askedAt, lookedAt: useApp().changes.mark() }
  const all = shownOn.get(page) ?? new Set()
  shownOn.set(page, all.add(shown))
  onScopeDispose(() => all.delete(shown))
}

/** Somebody else may have been faster: the page still shows the record, and the buttons, of before. */
export function noteRefusal(page: PageEntry, { changes }: Services) {
  // A check or a preview that was refused has changed nothing by itself.
  changes.note()
  refusedAt.set(page, changes.mark())
}

/** Any answer tells that, a refusal too. */
const isReached = ({ $ajax }: Services) =>
  $ajax('/api/company/stat_type', {}, QUIET_PUBLIC)
    .promise()
    .then(
      () => true,
      (failure) => !isUnanswered(failure),
    )

/** Shorter if the network changes, or the user acts again. */
function pause(page: PageEntry, ms: number) {
  return new Promise<void>((resolve) => {
    function end() {
      clearTimeout(timer)
      unlisten()
      resolve()
    }
    const timer = setTimeout(end, ms)
    const unlisten = platform.device.onNetworkChange(end)
    waiting.set(page, end)
  })
}

/** What loads on each show has begun to by then. */
const untilShown = (page: PageEntry) =>
  new Promise<void>((resolve) => {
    if (page.state.shown) return resolve()
    const listener = {
      onShow() {
        page.listeners.delete(listener)
        setTimeout(resolve)
      },
    }
    page.listeners.add(listener)
  })

/**
 * Comes after each action. What has been asked for since the answer was lost isn't asked for again, and nothing
 * while another action works on what the page holds.
 */
export async function followLostAnswers(page: PageEntry, services: Services, isWorking: () => boolean) {
  const { changes, store } = services
  const isDoubtful = ({ askedAt, lookedAt }: Shown) =>
    Math.max(askedAt(), lookedAt) < Math.max(changes.lostAt, refusedAt.get(page) ?? 0)
  const getDoubtful = () => [...(shownOn.get(page) ?? [])].filter(isDoubtful)

  async function look() {
    // Many pages show it.
    if (store.userInfo) await store.getProfile(true).catch(() => {})
    for (const shown of getDoubtful()) {
      // One may have renewed the next, as a page does with its list.
      if (!isDoubtful(shown)) continue
      shown.lookedAt = changes.mark()
      await shown.look()
    }
  }

  if (waiting.has(page)) return waiting.get(page)?.()
  waiting.set(page, () => {})
  try {
    for (let ms = FIRST_PAUSE; getDoubtful().length && ms < LONGEST_PAUSE; ms *= 2) {
      await untilShown(page)
      const hasCome = await isReached(services)
      if (isWorking()) break
      if (hasCome) await look()
      if (getDoubtful().length) await pause(page, ms)
    }
  } finally {
    waiting.delete(page)
  }
}
