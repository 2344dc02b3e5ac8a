import { nextTick, onScopeDispose, type Ref, ref, shallowReactive } from 'vue'
import { isRefusal } from '@/common/ajax/refused'
import type { Failure } from '@/common/api'
import type { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { LOGIN_NEEDED } from '@/components/page/load'
import { followLostAnswers, noteRefusal } from '@/components/page/lostAnswers'
import { platform } from '@/platform'
import { CodeMissing, tellMissing } from '@/platform/code'
import { type PageEntry, useHostPage } from '@/platform/pages'
import { Cancelled } from '@/platform/pickers'
import { useLoginOffer } from './loginOffer'

type Question<T> = Pick<Deferred<T>, 'promise'> | Promise<T>

/** What an action can wait for beside its requests. */
export interface Steps {
  /**
   * Waits for the user: a dialog, a sheet, a picker, the login. As the answer may never come, the button is
   * free meanwhile, and another tap takes this run's place: it goes no further, whatever is answered later.
   * Nor does it once its component has gone. After a success, stay `busy`, and ask only what is sure to
   * settle, such as `vModal`.
   */
  ask<T>(question: Question<T> | undefined, how?: { busy?: boolean }): Promise<T>
  /** Waits, still busy. The run goes no further if its component has gone by then. */
  pause(ms: number): Promise<void>
  /**
   * Masks the app until the run ends or asks, or its component goes. The phone's back action is held too,
   * so that nobody misses what came of it, unless the user `canLeave`: for what changes nothing. Gives what takes
   * the mask away sooner.
   */
  mask(title?: string, how?: { canLeave?: boolean }): () => void
  /**
   * The page has done its work: from now on none of its actions runs. It goes back, or gives its place to
   * the page `to`, unless that is the page below. If it is covered by then, it does so when the user returns to it.
   */
  leave(how?: { after?: number; to?: string }): void
}

export interface Action<Args extends unknown[]> {
  /** Tells whether it ran to its end. Never rejects. */
  (...args: Args): Promise<boolean>
  /** It is under way, for any row, or its page is leaving. */
  readonly busy: boolean
  busyWith(...args: Args): boolean
}

export interface ActionOptions<Args extends unknown[]> {
  /** Names the row that it acts on: different rows may be under way side by side. */
  key?(...args: Args): unknown
  /** An action that it must not run beside, as "refuse" beside "accept". With keys: on the same row. */
  excludes?: Action<never>
}

interface Run {
  isAsking: boolean
  end(isComplete: boolean): void
}

const runsOf = new WeakMap<object, Map<unknown, Run>>()
/** The runs of all actions, each with its page. */
const underWay = shallowReactive(new Map<Run, PageEntry>())
/** A mark for each page, not one reactive set of them: that would keep every page it was ever asked about. */
const leavingMarks = new WeakMap<PageEntry, Ref<boolean>>()

function leavingMark(page: PageEntry): Ref<boolean> {
  const mark = leavingMarks.get(page) ?? ref(false)
  leavingMarks.set(page, mark)
  return mark
}

const never = () => new Promise<never>(() => {})

/** A refusal has been told where it happened, and a cancel needs no word. Only faults are errors. */
function report(reason: unknown) {
  if (!(reason instanceof Error) || reason instanceof Cancelled) return
  if (reason instanceof CodeMissing) return void tellMissing(reason)
  platform.feedback.toast('出错了，但操作可能已完成，请返回查看', { duration: 3000 })
  queueMicrotask(() => {
    throw reason
  })
}

/**
 * What a tap or key sets off, kept from running twice. Whatever rejects in it ends it; a login that has lapsed
 * leads to the next one and back.
 */
export function useAction<Args extends unknown[] = []>(
  perform: (steps: Steps, ...args: Args) => unknown,
  { key, excludes }: ActionOptions<Args> = {},
): Action<Args> {
  const services = useApp()
  const { store, token, changes, $showLoading, $hideLoading, goBack } = services
  const page = useHostPage()
  const leaving = leavingMark(page)
  const offerLogin = useLoginOffer()
  const runs = (excludes && runsOf.get(excludes)) ?? shallowReactive(new Map<unknown, Run>())
  const masks = new Set<() => void>()
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    for (const unmask of masks) unmask()
    for (const run of runs.values()) underWay.delete(run)
  })

  function leave({ after, to }: Parameters<Steps['leave']>[0] = {}) {
    if (leaving.value) return
    leaving.value = true
    const isBelow = () => platform.pages.entries.at(-2)?.url === to
    const close = () => (to && !isBelow() ? platform.pages.redirectTo(to) : goBack())
    const closeOnTop = () => {
      if (platform.pages.current() === page) close()
      else page.listeners.add(onReturn)
    }
    // Not at once: the page that closes above it may be about to open another.
    const onReturn = { onShow: () => void nextTick(closeOnTop) }
    if (after) setTimeout(closeOnTop, after)
    else closeOnTop()
  }

  function start(row: unknown, args: Args, settle: (isComplete: boolean) => void) {
    let layer: ReturnType<typeof $showLoading> | undefined
    function unmask() {
      if (layer) $hideLoading(layer)
      masks.delete(unmask)
    }
    const run: Run = shallowReactive({
      isAsking: false,
      end(isComplete) {
        unmask()
        underWay.delete(run)
        if (runs.get(row) === run) runs.delete(row)
        settle(isComplete)
      },
    })

    function goOn() {
      run.isAsking = false
      if (!isGone && !leaving.value && runs.get(row) === run) return
      run.end(false)
      return never()
    }

    const steps: Steps = {
      ask(question, { busy } = {}) {
        if (!question) return Promise.reject()
        unmask()
        run.isAsking = !busy
        return ('promise' in question ? question.promise() : question).finally(goOn)
      },
      pause: (ms) => new Promise((resolve) => setTimeout(resolve, ms)).then(goOn),
      mask(title, { canLeave } = {}) {
        unmask()
        if (isGone || runs.get(row) !== run) return unmask
        layer = $showLoading({ title, mask: true, holdsBack: !canLeave })
        masks.add(unmask)
        return unmask
      },
      leave,
    }

    const { lapses } = changes
    /** Also by a request whose failure the run has caught, or not waited for. */
    const hasLapsed = () => !token.token && changes.lapses > lapses

    runs.get(row)?.end(false)
    runs.set(row, run)
    // Its requests open no login page by themselves: that one might take the place of this page.
    if (store.loginStatus === 0) store.setLoginStatus(1)
    underWay.set(run, page)
    new Promise((resolve) => resolve(perform(steps, ...args)))
      .then(
        () => {
          run.end(true)
          if (hasLapsed()) offerLogin(LOGIN_NEEDED)
        },
        (reason) => {
          run.end(false)
          if (offerLogin(hasLapsed() ? LOGIN_NEEDED : reason)) return
          if (!(reason instanceof Error) && isRefusal(services, reason as Failure))
            noteRefusal(page, services)
          report(reason)
        },
      )
      .then(() => followLostAnswers(page, services, isPageWorking))
  }

  // What a run has asked may be acting by itself, as a payment sheet does: it keeps its place until that ends.
  const isPageWorking = () => [...underWay].some(([run, host]) => host === page && !run.isAsking)
  const isWorking = (run?: Run) => !!run && (!run.isAsking || isPageWorking())
  const busyWith = (...args: Args) => leaving.value || isWorking(runs.get(key?.(...args)))
  const action = (...args: Args) =>
    new Promise<boolean>((settle) => {
      if (isGone || busyWith(...args)) settle(false)
      else start(key?.(...args), args, settle)
    })

  runsOf.set(action, runs)
  return Object.defineProperties(action, {
    busy: { get: () => leaving.value || [...runs.values()].some(isWorking) },
    busyWith: { value: busyWith },
  }) as Action<Args>
}
