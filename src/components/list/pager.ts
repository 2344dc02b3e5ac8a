import { type Ref, ref, type ShallowUnwrapRef, shallowRef, watch } from 'vue'
import { serverPath } from '@/common/ajax'
import type { Answered, CheckedPath, Given } from '@/common/ajax/contract'
import type { KeyCase } from '@/common/ajax/keyCase'
import type { ServerPath } from '@/common/ajax/path'
import type { RequestDeferred, RequestManner } from '@/common/ajax/types'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, ResponseEnvelope } from '@/common/api'
import { isSameForm } from '@/common/method/record'
import type { Services } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { LOGIN_NEEDED } from '@/components/page/load'
import { NOT_YET } from '@/components/page/lostAnswers'

interface ListManner extends Pick<RequestManner, 'isJson' | 'canNoToken' | 'noToken' | 'noAlert' | 'header'> {
  /** The page to load; absent, 0 or -1 reloads the pages already seen, in one request. */
  n?: number
  /** Rows a page. */
  pagenum?: number
  /** A dotted path into the last row, whose value later pages send as `last_id`. */
  last_id?: string
  /** Leaves the rows that the list holds before its own. */
  concat?: boolean
  /** Told of each page that counts, whoever asked for it. */
  done?(answer: ResponseEnvelope): void
  fail?(failure?: Failure): void
}

/** For rows that differ each time they come, and for what in them is the user's: a quantity, a tick, an unfolded row. */
export interface OwnEntries<Row> {
  /** Names the row. */
  key(row: Row): unknown
  /** Hands the entries of the row held before on to the one that has come. */
  keep?(row: Row, held: Row): void
}

/** Where a list comes from. */
export interface ListSource<
  Row,
  Url = string,
  Parm = object,
  Data = unknown,
  Method = 'get' | 'post',
  Case = KeyCase,
> extends ListManner {
  url: Url
  /** Merged over `page` and `num`. */
  parm?: Parm
  /** What a reload in place leaves as it is. Page 1 begins afresh. */
  own?: OwnEntries<Row>
  /** Turns an answer's data into rows. An answer without data is an empty list, which has none of a record's fields. */
  fn?: (data: Data extends readonly unknown[] ? Data : Partial<Data>) => Row[] | null | undefined
  type?: Method
  transfer?: Case
}

/** Begins a list. Its call is held against the contract; unless that answers with the rows, `fn` is needed. */
type Init<Row> = <
  Path extends string,
  Keys extends PropertyKey = never,
  Method extends 'get' | 'post' = 'get',
  Case extends KeyCase | undefined = undefined,
>(
  source: ListSource<
    Row,
    CheckedPath<Path, Method, Keys>,
    Given<Path, Method, Keys>,
    NoInfer<NonNullable<Answered<Path, Method, Case>>>,
    Method,
    Case
  > &
    NoInfer<
      [Path] extends [ServerPath]
        ? unknown
        : Answered<Path, Method, Case> extends Row[] | null
          ? unknown
          : { fn: unknown }
    >,
) => RequestDeferred<NoInfer<Answered<Path, Method, Case>> | null>

/** A `vPage` as its host holds it. */
export type PagerHandle<Row> = ShallowUnwrapRef<ReturnType<typeof createPager<Row>>>

const RELOAD = -1
const PAGE_SIZE = 8
/** The most rows that the server gives at once. */
const MOST_ROWS = 999

export const hasRows = (list: object | null | undefined) => !!list && Object.keys(list).length > 0

/** The value at the end of a dotted path, or nothing when a step is missing. */
function follow(row: unknown, path: string): unknown {
  return path.split('.').reduce((value, key) => (value as Record<string, unknown> | undefined)?.[key], row)
}

function hasMore(answer: ResponseEnvelope, batch: unknown[], seen: number, asked: number): boolean {
  if (answer.page) return seen < answer.page.total
  return batch.length > 0 && batch.length >= asked
}

const isSameList = <Row>(one: ListSource<Row>, other: ListSource<Row>) =>
  isSameForm([one.url, one.parm, one.header], [other.url, other.parm, other.header])

function toRows<Row>({ fn }: ListSource<Row>, data: unknown): Row[] {
  const rows = fn ? (fn(data as Parameters<typeof fn>[0]) ?? []) : data
  if (!Array.isArray(rows)) throw new Error('The answer holds no list')
  return rows
}

const nameOf = <Row>({ own }: ListSource<Row>, row: Row) => (own ? String(own.key(row)) : JSON.stringify(row))

/** What a later page starts after, where the server wants to know. */
function lastIdOf<Row>({ last_id }: ListSource<Row>, last: Row | undefined) {
  const value = last_id && last && follow(last, last_id)
  return value ? { last_id: value } : {}
}

/** Loads a server list page by page into `list`. Only the newest load counts: an older one is dropped. */
export function createPager<Row>(services: Services, list: Ref<Row[] | undefined>, settled: () => void) {
  /** The last page that has come. */
  const cur = ref(1)
  const hasmore = ref(false)
  const loading = ref(true)
  /** The message of the last failure. */
  const merror = ref('')
  const obj = shallowRef<ListSource<Row>>()
  let pending: { page: number; answer: RequestDeferred<unknown> } | undefined
  /** Tries once more what has failed. */
  let repeat = () => {}
  /** The server's rows have moved: by its number, the following page would repeat some or pass some over. */
  let hasShifted = false
  /** How many rows the server had when it last answered. */
  let total: number | undefined
  /** Names the row with which that answer ended, as it came: a page may mark the rows that it shows. */
  let lastRow: string | undefined
  /** How many rows stand before those of the source. */
  let before = 0
  /** The mark of `changes` at which the rows seen were asked for. */
  let mark = NOT_YET
  /** Those were asked for without a login: whoever has signed in since has likes and prices of their own. */
  let wasVisitor = false

  // A page may empty its list and ask in place at once: the model holds the old rows until the page is drawn anew.
  watch(list, (rows) => {
    if (pending && !hasRows(rows)) loading.value = true
  })

  function noteAsking() {
    mark = services.changes.mark()
    wasVisitor = !services.token.token
  }

  const ask = (
    source: ListSource<Row>,
    params: object,
    manner: Pick<RequestManner, 'noAlert' | 'loading'> = { noAlert: !!source.noAlert },
  ) =>
    services.$ajax(serverPath(source.url), params, {
      type: source.type ?? 'get',
      isJson: !!source.isJson,
      canNoToken: !!source.canNoToken,
      noToken: !!source.noToken,
      transfer: source.transfer,
      header: source.header ?? {},
      ...manner,
    })

  /** A reload of more rows than the server gives at once comes in parts; `earlier` are those of the parts before. */
  function load(page: number, part = 1, earlier: Row[] = []): RequestDeferred<unknown> {
    const source = obj.value
    if (!source) throw new Error('The pager has no list source yet')
    if (page > 0 && pending?.page === page) return pending.answer

    const size = source.pagenum || PAGE_SIZE
    const most = Math.max(1, Math.floor(MOST_ROWS / size))
    const pages = page === RELOAD ? Math.min(cur.value, most) : 1
    const params = {
      page: page === RELOAD ? part : page,
      num: pages * size,
      ...source.parm,
      ...(page > 1 && lastIdOf(source, list.value?.at(-1))),
      ...lastIdOf(source, earlier.at(-1)),
    }
    loading.value = page !== RELOAD || !hasRows(list.value)
    merror.value = ''

    const outdated = pending?.answer
    if (page <= 1 && part === 1) noteAsking()
    const answer = ask(source, params)
    pending = { page, answer }
    outdated?.abort()

    answer
      .done((envelope) => {
        if (pending?.answer !== answer) return
        let batch: Row[]
        try {
          batch = toRows(source, envelope.data ?? [])
        } catch (error) {
          console.error(error)
          return fail(() => load(page), '页面出错了')
        }
        if (page > 1 && isShifted(source, envelope, batch)) {
          hasShifted = true
          pending = undefined
          return loadTogether(page)
        }
        const come = page === RELOAD ? part * pages : page
        const isMore = hasMore(envelope, batch, come * size, params.num)
        const rows = [...earlier, ...batch]
        if (page === RELOAD && isMore && come < cur.value) {
          pending = undefined
          source.done?.(envelope)
          return load(RELOAD, part + 1, rows)
        }
        const last = batch.at(-1)
        lastRow = last && nameOf(source, last)
        if (page === RELOAD && source.own) handOver(source.own, rows)
        cur.value = come
        if (page <= 1) hasShifted = false
        total = envelope.page?.total
        const held = list.value ?? []
        list.value = [...(page > 1 ? held : held.slice(0, before)), ...rows]
        hasmore.value = isMore
        settle()
        source.done?.(envelope)
      })
      .fail((failure) => {
        if (pending?.answer !== answer) return
        if (page <= 1 && isUnanswered(failure)) mark = 0
        fail(() => load(page), isLoginMissing(services, failure) ? LOGIN_NEEDED.msg : failure?.msg)
        source.fail?.(failure)
      })
    return answer
  }

  /** Whether rows have come or gone since the page before. A list whose total stays may have been sorted anew. */
  function isShifted(source: ListSource<Row>, { page }: ResponseEnvelope, batch: Row[]) {
    const { last_id, n = 1 } = source
    if (!page || last_id || n > 1) return false
    return page.total !== total || batch.some((row) => nameOf(source, row) === lastRow)
  }

  /** Loads a page together with those before it. Other than a reload in place, it brings rows that are waited for. */
  function loadTogether(page: number) {
    cur.value = page
    const answer = load(RELOAD)
    loading.value = true
    return answer
  }

  function handOver({ key, keep }: OwnEntries<Row>, fresh: Row[]) {
    const held = new Map(list.value?.map((row) => [String(key(row)), row]))
    for (const row of fresh) {
      const before = held.get(String(key(row)))
      if (before) keep?.(row, before)
    }
  }

  function settle() {
    pending = undefined
    loading.value = false
    settled()
  }

  /**
   * Shows the failure state; its button calls `again`. For what a list needs before it can be asked for, such
   * as the shop.
   */
  function fail(again: () => void, msg?: string) {
    repeat = again
    merror.value = msg || '网络错误'
    settle()
  }

  /** Loads a page with the options of the last `init`; -1 reloads the pages already seen. */
  const getData = (page: number = RELOAD) => load(page || RELOAD)

  function next() {
    if (!hasmore.value || pending) return
    return hasShifted ? loadTogether(cur.value + 1) : load(cur.value + 1)
  }

  /** Brings the rows that haven't come yet, behind the loading layer. Without them the list stays as it is. */
  async function loadAll() {
    const source = obj.value
    if (!source || !hasmore.value) return
    const rows: Row[] = []
    noteAsking()
    for (let page = 1, isMore = true; isMore; page++) {
      const params = { ...source.parm, page, num: MOST_ROWS, ...lastIdOf(source, rows.at(-1)) }
      const outdated = pending?.answer
      const answer = ask(source, params, { loading: true })
      pending = { page: RELOAD, answer }
      outdated?.abort()
      try {
        const envelope = await answer.promise()
        if (pending?.answer !== answer) return
        const batch = toRows(source, envelope.data ?? [])
        rows.push(...batch)
        isMore = hasMore(envelope, batch, page * MOST_ROWS, MOST_ROWS)
        source.done?.(envelope)
      } catch (reason) {
        if (reason instanceof Error) console.error(reason)
        if (pending?.answer === answer) settle()
        return
      }
    }
    if (source.own) handOver(source.own, rows)
    list.value = [...(list.value ?? []).slice(0, before), ...rows]
    cur.value = Math.ceil(rows.length / (source.pagenum || PAGE_SIZE))
    hasmore.value = false
    settle()
  }

  function init(source: ListSource<Row>) {
    // A show may interrupt a list that is beginning afresh.
    const begins = pending?.page === 1
    pending?.answer.abort()
    pending = undefined
    // Below another search or filter, the rows of the one before would pass for what it has found.
    if (source.n === 1 && !source.concat && obj.value && !isSameList(source, obj.value)) list.value = []
    obj.value = source
    before = source.concat ? (list.value?.length ?? 0) : 0
    hasmore.value = false
    return getData(source.n || (begins ? 1 : RELOAD))
  }

  return {
    askedAt: () => mark,
    isOutdated: () => mark < services.changes.lostAt || (wasVisitor && !!services.token.token),
    cur,
    hasmore,
    loading,
    merror,
    obj,
    init: init as Init<Row>,
    /** Loads the following page when there is one and nothing else is on its way. */
    next,
    loadAll,
    /** Takes a row out that the server has removed. The following page then comes together with those seen. */
    drop(isGone: (row: Row) => boolean) {
      list.value = list.value?.filter((row) => !isGone(row))
      hasShifted = true
    },
    getData,
    reload: getData,
    fail,
    retry() {
      loading.value = true
      repeat()
      // A reload in place shows no waiting by itself.
      if (pending) loading.value = true
    },
    /** Shows the empty state without asking the server. */
    empty() {
      pending?.answer.abort()
      mark = NOT_YET
      wasVisitor = false
      hasmore.value = false
      merror.value = ''
      list.value = []
      settle()
    },
  }
}
