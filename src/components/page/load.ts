import { onScopeDispose, reactive } from 'vue'
import type { RequestDeferred } from '@/common/ajax/types'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure } from '@/common/api'
import { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { platform } from '@/platform'
import { type PageEntry, type PageQuery, usePage } from '@/platform/pages'
import { NOT_YET, useLostAnswers } from './lostAnswers'

/** What a source is told of the load that it serves. */
export interface LoadTurn {
  query: PageQuery
  /** Nothing is held yet. */
  isFirst: boolean
  /** The user pulled down or asked again: a record that the store holds won't do. */
  isForced: boolean
  /**
   * Awaits one step of a chain: a request, a dialog, a login, a promise. Once the load is outdated, the
   * request is aborted and the chain goes no further.
   */
  wait<S>(step: S): Promise<Outcome<S>>
}

export interface LoadOptions<T> {
  /**
   * Loads when the page opens (the default), each time it is shown, or only when it is called. "change": when
   * it opens, and quietly on a return after which something on the server may have changed.
   */
  on?: 'load' | 'change' | 'show' | 'call'
  /** Whether a pull-down loads again. It does, unless `on` is "call". */
  pull?: boolean
  /** Gets the first answer, to fill what the user then edits: a later one would write over that. */
  fill?(data: T): void
  /** Gets each answer that counts. */
  done?(data: T): void
}

interface LoadFailure extends Failure {
  /** Our own code threw, as on a malformed answer. */
  thrown?: boolean
}

export interface Load<T> {
  /** The newest answer; none until one has come. The page may change it. */
  data: T | undefined
  readonly hasLoaded: boolean
  readonly pending: boolean
  /** Of the newest load. What was held before stays. */
  readonly failure: LoadFailure | undefined
  /** Loads again, showing what is held meanwhile. Resolves when the newest load is over, however it went. */
  reload(): Promise<void>
  /**
   * For a tap that needs the answer: what is held, or else what another try brings. An empty list is asked for again,
   * too. Rejects without one; the request has told why, unless it is quiet.
   */
  need(): Promise<T>
  /** The same with `isForced`. */
  retry(): Promise<void>
  /** Forgets what is held and loads again: for another filter or record. */
  restart(): Promise<void>
}

/** The loads whose failures a view draws: they need no toast. */
export const drawnLoads = new WeakSet<object>()

type Outcome<S> = S extends { promise(): Promise<infer T> } ? T : Awaited<S>
/** Of a request, the `data` of its answer. */
type Loaded<S> = S extends { abort(): void; promise(): Promise<{ data: infer T }> } ? T : Outcome<S>

interface Turn {
  requests: Pick<RequestDeferred<unknown>, 'abort' | 'unmask'>[]
  /** Nobody has asked for it, and the page shows what it holds. Or the user has been told that it takes too long. */
  isQuiet: boolean
  /** Steps under way that the user may complete elsewhere, or never. */
  openSteps: number
}

const NO_REASON = '网络错误'
export const LOGIN_NEEDED = { code: -23, msg: '请先登录' }
/** After this long the user is offered another try. An answer that comes later still counts. */
const PATIENCE_MS = 20_000

const isRequest = (step: unknown): step is RequestDeferred<unknown> =>
  step instanceof Deferred && 'abort' in step

/** The loads under way on each page: its pull-down ends with the last of them. */
const underWay = new WeakMap<PageEntry, Set<object>>()

function toFailure(reason: unknown): LoadFailure {
  if (reason instanceof Error) {
    console.error(reason)
    return { msg: '页面出错了', thrown: true }
  }
  const failure = reason as Partial<Failure> | undefined
  return { ...failure, msg: failure?.msg || NO_REASON }
}

/**
 * Loads what a page or component shows; `vLoad` draws its states. The source returns a request, a promise or
 * a plain value. Only the newest load counts, and none once the page has gone.
 */
export function useLoad<S>(
  source: (turn: LoadTurn) => S,
  { on = 'load', pull = on !== 'call', fill, done }: LoadOptions<Loaded<S>> = {},
): Load<Loaded<S>> {
  const services = useApp()
  const { store, token, changes } = services
  const load = reactive({
    data: undefined as unknown,
    hasLoaded: false,
    pending: on !== 'call',
    failure: undefined as LoadFailure | undefined,
    reload: () => run(false),
    retry: () => run(true),
    async need() {
      const isEmpty = Array.isArray(load.data) && !load.data.length
      if (load.pending && current) await over.promise()
      else if (!load.hasLoaded || isEmpty) await run(false)
      if (!load.hasLoaded) throw load.failure
      return load.data
    },
    restart() {
      Object.assign(load, { data: undefined, hasLoaded: false })
      return run(false)
    },
  })

  let query: PageQuery | undefined
  /** When the newest load was asked for. */
  let mark = NOT_YET
  let current: Turn | undefined
  /** Outlasts a load that a newer one replaces: who waits for fresh data goes on waiting. */
  const over = new Deferred()
  let patience: ReturnType<typeof setTimeout> | undefined
  let isGone = false
  /** Who the user was when the newest load began to wait for them, or was refused. */
  let waitedFor: unknown[] | undefined
  const getUser = () => [token.token, store.userInfo]
  /** The newest load began without a login: whoever has signed in since has likes and prices of their own. */
  let wasVisitor = false

  /** What was loaded once and handed to `done` may be the user's by now. */
  const isRenewed = on === 'show' || on === 'change' || (pull && !done)

  const { entry } = usePage({
    onLoad(given) {
      query = given
      if (on === 'load' || on === 'change') run(false)
    },
    onShow() {
      if (isHeldUp()) resume()
      else if (on === 'show') run(false, load.hasLoaded)
      else if (on === 'change') followChanges()
      else if (on === 'load' && (isOutdated() || isCutOff())) run(false, load.hasLoaded)
    },
    onHide() {
      if (current?.openSteps) waitedFor = getUser()
    },
    onPullDownRefresh: pull ? () => void run(true) : undefined,
  })
  /** A load that got no answer either has told nothing. */
  const askedAt = () => (load.failure && isUnanswered(load.failure) ? 0 : mark)
  if (isRenewed)
    useLostAnswers(
      () => void run(false, load.hasLoaded),
      () => (isHeldUp() ? NOT_YET : askedAt()),
    )
  const siblings = underWay.get(entry) ?? new Set()
  underWay.set(entry, siblings)

  // Not every load has a view that offers another try.
  const unlisten = platform.device.onNetworkChange((network) => {
    if (on !== 'call' && network !== 'none' && entry.state.shown && isCutOff()) run(false, load.hasLoaded)
  })

  onScopeDispose(() => {
    isGone = true
    unlisten()
    drop()
    if (siblings.has(load)) rest()
  })

  const isOutdated = () =>
    (wasVisitor && !!token.token) || (isRenewed && askedAt() < Math.max(changes.lostAt, changes.dayAt))
  /** There was no network. A step that waits for the user, or that they have declined, is no such failure. */
  function isCutOff() {
    const { failure } = load
    if (!failure || failure.thrown || failure.msg === NO_REASON || current?.openSteps) return false
    return isUnanswered(failure) && (isRenewed || !load.hasLoaded)
  }
  const isHeldUp = () => !!waitedFor && (!!current?.openSteps || isLoginMissing(services, load.failure))

  async function followChanges() {
    const turn = current
    if ((load.failure || (await changes.since(mark))) && turn === current) run(false, load.hasLoaded)
  }

  /** Asking again of a user who has only turned back would send them to the login page once more. */
  function resume() {
    if (getUser().some((part, index) => part !== waitedFor?.[index])) run(false)
    else if (load.pending) fail(token.token ? { msg: '加载未完成，请重新加载' } : LOGIN_NEEDED)
  }

  function drop() {
    const turn = current
    current = undefined
    for (const request of turn?.requests ?? []) request.abort()
  }

  function rest() {
    clearTimeout(patience)
    load.pending = false
    siblings.delete(load)
    if (!siblings.size) entry.state.refreshing = false
    over.resolve()
  }

  function fail(reason: unknown) {
    load.failure = toFailure(reason)
    if (isLoginMissing(services, load.failure)) {
      // In the server's own words it would offer a reload, which can't help.
      load.failure.msg = LOGIN_NEEDED.msg
      waitedFor = getUser()
    }
    rest()
  }

  function take(data: unknown) {
    const turn = current
    try {
      if (!load.hasLoaded) fill?.(data as Loaded<S>)
      done?.(data as Loaded<S>)
    } catch (error) {
      return fail(error)
    }
    Object.assign(load, { data, hasLoaded: true, failure: undefined })
    // `done` may have begun another load.
    if (turn === current) rest()
  }

  /** Hands the outcome of a step on, as long as its turn counts. */
  function follow(turn: Turn, step: unknown, next: (value: unknown) => void, stop: typeof next) {
    const ifCurrent = (handler: typeof next) => (value: unknown) => {
      if (turn === current) handler(value)
    }
    if (isRequest(step)) {
      if (turn === current) turn.requests.push(step)
      else step.abort()
      if (turn.isQuiet) step.unmask()
      if (load.hasLoaded && drawnLoads.has(load)) step.mute()
      step.done(ifCurrent(next)).fail(ifCurrent(stop))
    } else if (step instanceof Deferred) {
      turn.openSteps++
      step.finally(() => turn.openSteps--)
      // The login chain refuses without a reason.
      step
        .done(ifCurrent(next))
        .fail(ifCurrent((reason) => stop(reason ?? (token.token ? reason : LOGIN_NEEDED))))
    } else if (step instanceof Promise) step.then(ifCurrent(next), ifCurrent(stop))
    else ifCurrent(next)(step)
  }

  function run(isForced: boolean, isQuiet = false): Promise<void> {
    if (isGone) return Promise.resolve()
    drop()
    mark = changes.mark()
    wasVisitor = !token.token
    const turn: Turn = { requests: [], isQuiet, openSteps: 0 }
    current = turn
    const ended = over.refresh().promise()
    waitedFor = undefined
    Object.assign(load, { pending: true, failure: undefined })
    siblings.add(load)
    clearTimeout(patience)
    patience = setTimeout(() => {
      turn.isQuiet = true
      for (const request of turn.requests) request.unmask()
      fail({ msg: turn.openSteps ? '加载未完成，请重新加载' : '网络超时' })
    }, PATIENCE_MS)

    const wait = <Step>(step: Step) =>
      new Promise<Outcome<Step>>((resolve, reject) =>
        follow(turn, step, (value) => resolve(value as Outcome<Step>), reject),
      )
    try {
      const step = source({ query: query ?? entry.query, isFirst: !load.hasLoaded, isForced, wait })
      follow(turn, step, (value) => take(isRequest(step) ? (value as { data: unknown }).data : value), fail)
    } catch (error) {
      fail(error)
    }
    return ended
  }

  return load as Load<Loaded<S>>
}
