import { type Ref, ref, shallowRef } from 'vue'
import type { Ajax, RequestDeferred, RequestOptions } from '@/common/ajax/types'
import type { ResponseEnvelope } from '@/common/api'

/** Where a list comes from. */
// biome-ignore lint/suspicious/noExplicitAny: each list has its own rows
export interface ListSource<Data = any>
  extends Pick<RequestOptions, 'isJson' | 'canNoToken' | 'noToken' | 'noAlert' | 'transfer' | 'header'> {
  url: string
  /** Merged over `page` and `num`. */
  parm?: Record<string, unknown>
  /** The page to load; absent, 0 or -1 reloads the pages already seen, in one request. */
  n?: number
  /** Rows a page. */
  pagenum?: number
  /** A dotted path into the last row, whose value later pages send as `last_id`. */
  last_id?: string
  /** Turns an answer's data into rows. */
  // biome-ignore lint/suspicious/noExplicitAny: each list has its own rows
  fn?: (data: Data) => any
  /** Appends page 1 too. */
  concat?: boolean
  type?: 'get' | 'post'
}

const RELOAD = -1
const PAGE_SIZE = 8

// biome-ignore lint/suspicious/noExplicitAny: the rows are the page's
type Rows = any

export const hasRows = (list: Rows) => !!list && Object.keys(list).length > 0

/** The value at the end of a dotted path, or nothing when a step is missing. */
function follow(row: Rows, path: string): unknown {
  return path.split('.').reduce((value, key) => value?.[key], row)
}

function hasMore(answer: ResponseEnvelope, batch: Rows, seen: number, asked: number): boolean {
  if (answer.page) return seen < answer.page.total
  return batch.length > 0 && batch.length >= asked
}

/** Loads a server list page by page into `list`. Only the newest load counts: an older one is dropped. */
export function createPager(request: Ajax, list: Ref<Rows>, settled: () => void) {
  /** The last page that has come. */
  const cur = ref(1)
  const hasmore = ref(false)
  const loading = ref(true)
  /** The message of the last failure. */
  const merror = ref('')
  const obj = shallowRef<ListSource>()
  let pending: { page: number; answer: RequestDeferred<unknown> } | undefined
  /** Tries once more what has failed. */
  let repeat = () => {}

  function load(page: number): RequestDeferred<unknown> {
    const source = obj.value
    if (!source) throw new Error('The pager has no list source yet')
    if (page > 0 && pending?.page === page) return pending.answer

    const size = source.pagenum || PAGE_SIZE
    const params: Record<string, unknown> = {
      page: page === RELOAD ? 1 : page,
      num: page === RELOAD ? cur.value * size : size,
      ...source.parm,
    }
    if (source.last_id && page > 1 && hasRows(list.value)) {
      const last = follow(list.value.at(-1), source.last_id)
      if (last) params.last_id = last
    }
    loading.value = page !== RELOAD || !hasRows(list.value)
    merror.value = ''

    const outdated = pending?.answer
    const answer = request(source.url, params, {
      type: source.type ?? 'get',
      isJson: !!source.isJson,
      canNoToken: !!source.canNoToken,
      noToken: !!source.noToken,
      noAlert: !!source.noAlert,
      transfer: source.transfer,
      header: source.header ?? {},
    })
    pending = { page, answer }
    outdated?.abort()

    answer
      .done((envelope) => {
        if (pending?.answer !== answer) return
        const data = envelope.data ?? []
        const batch = source.fn ? source.fn(data) : data
        if (page > 0) cur.value = page
        list.value = page > 1 || source.concat ? [...(list.value ?? []), ...batch] : batch
        hasmore.value = hasMore(envelope, batch, cur.value * size, Number(params.num))
        settle()
      })
      .fail((failure) => {
        if (pending?.answer !== answer) return
        fail(() => load(page), failure?.msg)
      })
    return answer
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

  return {
    cur,
    hasmore,
    loading,
    merror,
    obj,
    init<Data>(source: ListSource<Data>) {
      pending?.answer.abort()
      pending = undefined
      obj.value = source
      hasmore.value = false
      return getData(source.n)
    },
    /** Loads the following page when there is one and nothing else is on its way. */
    next: () => (hasmore.value && !pending ? load(cur.value + 1) : undefined),
    getData,
    reload: getData,
    fail,
    retry() {
      loading.value = true
      repeat()
    },
    /** Shows the empty state without asking the server. */
    empty() {
      pending?.answer.abort()
      hasmore.value = false
      merror.value = ''
      list.value = []
      settle()
    },
  }
}
