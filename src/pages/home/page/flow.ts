import { computed, onScopeDispose, proxyRefs, ref, shallowRef, watch } from 'vue'
import { shareFigures } from '@/areas/layout/figures'
import { readPeriod } from '@/areas/team/period'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Id } from '@/common/api'
import type { BlockCategory, BlockType, PageBlock } from '@/common/api/home/decoration'
import { serverNow } from '@/common/clock'
import { isSameForm, isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { useTimer } from '@/components/time/timers'
import { platform } from '@/platform'
import { useInSight } from '@/platform/pages'
import { toPx } from '@/platform/size'
import { getFilter } from './audience'
import type { Block, BlockChange, BlockContext, BlockView } from './block'
import { blockKind, loadSlot } from './blockTable'
import { handleTypeItem } from './prepare'
import { hasTurned, windowsOf } from './times'
import { isDrawnAtOnce } from './views'

/** Blocks a flow page: only those of the pages shown are drawn and loaded. */
const PAGE = 10
/** A late answer holds up nobody for longer. */
const PATIENCE_MS = 3000
/** What a goods block keeps of its goods while those of another category come. */
const KEPT = 2

/** In pixels. */
export const SEARCH_HEIGHT = 53
/** In design units. */
export const STRIP_HEIGHT = 88

const isStrip = ({ type }: Block) => type === 'multi_category'
const hasFigures = (block: Block): block is Block<'team_data' | 'performance'> =>
  block.type === 'team_data' || block.type === 'performance'

/** A hub or a series browser loads by itself: renewed in place, it goes on where its user is reading. */
function keepFeeds(blocks: readonly Block[], before: readonly Block[]) {
  for (const [position, block] of blocks.entries()) {
    const held = before[position]
    const isHeld =
      block.type === 'unity'
        ? held?.type === 'unity' && isSameForm(block.tabs, held.tabs)
        : block.type === 'series' && held?.type === 'series'
    if (held && isHeld) block._hasload = held._hasload
  }
}

/** How far below the title each block sticks that does, in pixels: each below those before it. */
function getStickyTops(flow: readonly Block[]): Map<Block, number> {
  const tops = new Map<Block, number>()
  let top = 0
  for (const block of flow) {
    if (block.type === 'unity') tops.set(block, top)
    if ((block.type !== 'search' && block.type !== 'multi_category') || !(block.isSticky ?? true)) continue
    tops.set(block, top)
    if (block.type === 'search') top += SEARCH_HEIGHT
    else if (block.list?.length) top += toPx(STRIP_HEIGHT)
  }
  return tops
}

export type Flow = ReturnType<typeof useFlow>

/** The blocks of a decorated page: which of them are shown, and what they have loaded. */
export function useFlow() {
  const { $ajax, store, warehouse, changes, METHOD } = useApp()
  const figures = shareFigures({ $ajax })
  const context: BlockContext = {
    $ajax,
    store,
    warehouse,
    askFigures: figures.ask,
  }

  const flowConfig = shallowRef<Block[]>([])
  const categoryId = ref<Id>()
  const recommendIndex = ref(0)
  const pagesShown = ref(1)
  /** When configured blocks appear or go. */
  let windows: number[] = []
  /** The mark of `changes` at which the blocks were configured, and all asked for anew. */
  let mark = 0
  /** The shop for which they were asked. */
  let shopId: Id | undefined
  /** The mark at which an agent's figures were asked for, with the other blocks or without. */
  let figuresMark = 0
  /** The first answers are on their way. */
  const isFilling = ref(false)
  const patience = useTimer()
  /** Counts the loadings, at each of which the blocks that load by themselves do so. */
  const round = ref(0)
  /** The content hub, which hears of the page's bottom and of shares. */
  const tempRefs = shallowRef<BlockView>()

  const viewer = computed(() => ({
    categoryId: categoryId.value,
    level: store.level,
    identity: store.userInfo?.identity,
  }))
  const passing = computed(() => getFilter(flowConfig.value, viewer.value))
  const visible = computed(() => passing.value.slice(0, pagesShown.value * PAGE))
  const hasMore = computed(() => visible.value.length < passing.value.length)
  const stickyTops = computed(() => getStickyTops(visible.value))
  /** From here on, blocks would be pushed aside by those that are still to come above them. */
  const placedUpTo = computed(() => {
    const first = isFilling.value ? visible.value.findIndex((block) => !isDrawnAtOnce(block)) : -1
    return first < 0 ? visible.value.length : first
  })

  // What these show depends on who looks, which the profile tells again and again.
  const userId = () => store.userInfo?.info?.user_id
  watch(
    [categoryId, pagesShown, userId, () => store.userInfo?.identity, () => store.level],
    () => {
      for (const block of passing.value) if (['unity', 'series'].includes(block.type)) block._hasload = false
    },
    { flush: 'sync' },
  )

  // A dealer's prices are those of the pool and the stock.
  const inSight = useInSight()
  watch([() => warehouse.policy?.policyId, () => store.stock_type], () => {
    for (const block of flowConfig.value) if (block.type === 'goods') outdate(block)
    if (inSight.value) loadMissing()
  })

  /** Those that got no answer. They are asked for again once the phone has a network. */
  const unanswered = new Set<Pick<Block, '_hasload'>>()

  /** Answers that are on their way to the block no longer count. */
  function outdate(block: Block) {
    block._hasload = false
    block._turn++
    unanswered.delete(block)
  }
  onScopeDispose(() => flowConfig.value.forEach(outdate))

  function askAgain() {
    for (const block of unanswered) block._hasload = false
    return loadMissing()
  }
  onScopeDispose(platform.device.onNetworkChange((type) => type !== 'none' && unanswered.size && askAgain()))

  /** Claims the block for one load, which asks and takes its answer only as long as no other has claimed it. */
  function claim<Type extends BlockType>(
    block: Block<Type>,
    ask: () => Promise<BlockChange<Type>> | undefined,
  ) {
    const turn = ++block._turn
    block._hasload = true
    unanswered.delete(block)
    return async () => {
      if (block._turn !== turn) return
      const change = await ask()?.catch((reason) => {
        ignoreRefusal(reason)
        if (block._turn === turn && isUnanswered(reason)) unanswered.add(block)
      })
      if (block._turn === turn && change) Object.assign(block, change, { _since: serverNow() })
    }
  }

  const claimLoad = <Type extends BlockType>(block: Block<Type>) =>
    claim<Type>(block, () => blockKind<Type>(block).load?.(block, context))

  /** Asks for the visible blocks that aren't loaded, one at a time. */
  function loadMissing() {
    // The dealer's record may have come only after the blocks. One that was asked for has no figures.
    if (warehouse.agent?.activated)
      for (const block of visible.value) if (hasFigures(block) && !block._hasload) block.list ??= {}
    const missing = visible.value.filter(
      (block) => blockKind(block).load && !block._hasload && 'list' in block && block.list,
    )
    return METHOD.requestControl(missing.map(claimLoad), 1, (load) => load())
  }

  const isOtherShops = () =>
    flowConfig.value.length > 0 && !!store.shop && !isSameId(store.shop.shop_id, shopId)

  /** An agent's purchases, recharges and transfers change their figures and their wallet. */
  async function renewFigures() {
    const held = flowConfig.value.filter((block) => hasFigures(block) && block.list)
    if (!held.length || !(await changes.since(figuresMark))) return
    figuresMark = changes.mark()
    store.getProfile(true).catch(() => {})
    held.forEach(outdate)
    return loadMissing()
  }

  function settle() {
    isFilling.value = false
  }

  function loadBlocks() {
    round.value++
    return loadMissing().then(settle)
  }

  function handleRequest() {
    figures.renew()
    return loadBlocks()
  }

  function showMore() {
    pagesShown.value++
    return loadBlocks()
  }

  function reachBottom() {
    const loading = hasMore.value ? showMore() : undefined
    tempRefs.value?._onReachBottom?.()
    return loading
  }

  return proxyRefs({
    flowConfig,
    visible,
    hasMore,
    stickyTops,
    placedUpTo,
    viewer,
    categoryId,
    recommendIndex,
    round,
    tempRefs,
    handleRequest,
    loadMissing,
    renewFigures,
    reachBottom,

    /** A time that it shows, of a block or an activity, has passed since, or the day, or it is another shop's. */
    isOutdated: () =>
      isOtherShops() ||
      mark < changes.dayAt ||
      windows.some((time) => time <= serverNow()) ||
      visible.value.some(hasTurned),

    /** Takes a newly configured flow. In place, the user goes on reading where they are. */
    replace(flow?: PageBlock[], inPlace = false) {
      windows = windowsOf(flow)
      mark = changes.mark()
      figuresMark = mark
      if (!flowConfig.value.length) {
        isFilling.value = true
        patience.start(settle, PATIENCE_MS)
      }
      const before = flowConfig.value
      const blocks = handleTypeItem(flow, before, context)
      if (inPlace && !isOtherShops()) keepFeeds(blocks, before)
      before.forEach(outdate)
      flowConfig.value = blocks
      shopId = store.shop?.shop_id
      if (!inPlace) pagesShown.value = 1
      for (const block of flowConfig.value) {
        if (block.type !== 'multi_category') continue
        const held = inPlace && block.list?.find(({ id }) => isSameId(id, categoryId.value))
        const shown = held || block.list?.find(({ def }) => def) || block.list?.[0]
        categoryId.value = shown?.id ?? categoryId.value
      }
    },

    /** Lets a block's component load what it loads by itself. */
    refresh<Type extends BlockType>(block: Block<Type>, view: BlockView) {
      const { refresh } = blockKind<Type>(block)
      if (!refresh) return
      refresh(block, view, context)
      block._hasload = true
    },

    async changeCategory({ id }: BlockCategory) {
      pagesShown.value = Math.max(1, Math.ceil(flowConfig.value.findIndex(isStrip) / PAGE))
      for (const block of flowConfig.value) {
        if (block.type !== 'goods') continue
        outdate(block)
        block.list = block._parentUnid ? [] : block.list?.slice(0, KEPT)
      }
      categoryId.value = id
      // A strip that ends the pages shown would have nothing below it.
      if ((visible.value.findIndex(isStrip) + 1) % PAGE === 0 && hasMore.value) await reachBottom()
      else await handleRequest()
      if (visible.value.some((block) => block.type === 'goods' && unanswered.has(block)))
        platform.feedback.toast('网络异常')
    },

    changeSeckillGoods(position: number, slotId: Id) {
      const block = visible.value[position]
      if (block?.type !== 'seckill') return
      block.activeTimeId = slotId
      claim<'seckill'>(block, () => loadSlot(block, slotId, context))()
    },

    getNewStat(code: string, block: Block<'performance'>) {
      const period = readPeriod(code)
      if (!warehouse.agent?.activated || !period) return
      // The figures of another period go at once.
      Object.assign(block, { period: code, _since: 0 })
      claim<'performance'>(block, async () => {
        const { data } = await $ajax('/api/agent/user/stat', period, { noAlert: true }).promise()
        return { list: data ?? {} }
      })()
    },
  })
}

/** The block stays as it was. What our own code threw is not kept secret. */
function ignoreRefusal(reason: unknown) {
  if (reason instanceof Error) console.error(reason)
}
