import { computed, type Ref, ref, watch } from 'vue'
import { chosenOf, countOf, type StockLine, unchosen } from '@/areas/warehouse/lines'
import type { Id } from '@/common/api'
import type { SellingPolicy } from '@/common/api/dealer'
import { isSameId } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import type { PagerHandle } from '@/components/list/pager'
import { usePreparedList } from '@/components/list/preparedList'
import { useKept } from '@/components/page/kept'
import { platform } from '@/platform'
import { useHostPage } from '@/platform/pages'

const ALL = 999

interface Choosing {
  prepare(): Promise<unknown>
  /** The application whose goods are listed; without it, the dealer's stock is. */
  application?(): { apply_id?: Id } | undefined
  /** Whose stock that is. */
  pool?(): SellingPolicy | null
  /** Adds what the page needs to each line. */
  complete?(line: StockLine): StockLine
}

/** The lines of a page on which quantities are chosen. Each show brings their stock up to date. */
export function useChoosing(
  pager: Readonly<Ref<PagerHandle<StockLine> | null>>,
  { prepare, application, pool, complete = (line) => line }: Choosing,
) {
  const { warehouse } = useApp()
  const page = useHostPage()
  const lines = ref<StockLine[]>([])
  const poolId = () => pool?.()?.policyId ?? ''
  /** A page above has been handed the lines, and may use them up. */
  let { held } = useKept('chosen', () =>
    platform.pages.current() === page ? { poolId: poolId(), lines: chosenOf(lines.value) } : null,
  )
  let pagenum: number | undefined
  let before: StockLine[] = []

  const own = {
    key: ({ goods_id, spec_id }: StockLine) => `${goods_id} ${spec_id}`,
    /** Also what is more than the stock by now: only the user knows what to send instead. */
    keep(line: StockLine, { _num, remark }: StockLine) {
      Object.assign(line, { _num, remark })
    },
  }

  /** What is sold out is no longer listed: it stays where it was chosen. */
  function keepSoldOut() {
    const isListed = (line: StockLine) => lines.value.some((one) => own.key(one) === own.key(line))
    for (const [at, line] of before.entries())
      if (line._num && !isListed(line)) lines.value.splice(at, 0, { ...line, num: 0 })
  }

  function load(n?: number) {
    if (held && isSameId(held.poolId, poolId())) lines.value = held.lines.map(complete)
    held = undefined
    // What was chosen may stand on any page of the list by now, so all of it is loaded at once.
    if (countOf(lines.value)) pagenum = ALL
    pager.value?.init({
      url: '/api/agent/goods/list',
      n,
      pagenum,
      parm: application ? { apply_id: application()?.apply_id } : { shop_id: warehouse.agent?.shop_id },
      header: policyHeader(pool?.()),
      noAlert: true,
      own,
      fn(rows) {
        before = lines.value
        return unchosen(rows).map(complete)
      },
      done: application ? undefined : keepSoldOut,
    })
  }

  const whenReady = usePreparedList(pager, {
    prepare,
    load() {
      // Back from choosing a line's remark, for which the list was lent to the store.
      if (warehouse.shiftGoods === lines.value) warehouse.setGoods(null)
      else load()
    },
  })

  // What was chosen of one pool's stock says nothing about another's.
  watch(
    () => pool?.()?.policyId,
    () => {
      lines.value = []
    },
    { flush: 'sync' },
  )

  return { lines, count: computed(() => countOf(lines.value)), changePool: () => whenReady(() => load(1)) }
}
