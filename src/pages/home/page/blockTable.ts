/*
 * Holds, for each type of block, what is set before it is drawn and how its content comes.
 * `blockKind` hands out a row of the table. The row's `prepare` settles the items, links and
 * counts that `load` then reads from the block, so it has to come first. Types whose component
 * loads by itself have a `refresh` instead, which calls the component or the store. The flash sale
 * loads in two steps, the times and then one slot's goods, and the second step can also be called
 * alone.
 */
import { readPeriod } from '@/areas/team/period'
import { QUIET_PUBLIC } from '@/common/ajax/options'
import type { Id, ResponseEnvelope } from '@/common/api'
import type { BlockType, PageBlock } from '@/common/api/home/decoration'
import { pageAddress } from '@/common/method'
import { isOff } from '@/common/method/record'
import { type BlockChange, type BlockContext, type BlockKind, firstPage, hasMore, listOf } from './block'
import { goods } from './goodsBlock'

/** How many notes a strip holds. */
const NOTES_IN_STRIP = 10

/**
 * Gives undefined both when the block isn't set to chosen items and when the choice is empty, so
 * an empty choice counts as none. Ids 3 and 4 become `3,4`.
 */
const joined = (isChosen: unknown, ids?: Id[]) => (isChosen && ids?.length ? ids.join(',') : undefined)
const shopOf = ({ store }: BlockContext) => store.shop?.shop_id ?? ''

/**
 * Without `show_all` the list is cut to `num`, while `has_more` goes by the server's total: with
 * `num` 6 and a total of 7, six are kept and there is more.
 */
function toList<Item extends object>(block: PageBlock, { data, page }: ResponseEnvelope<Item[] | null>) {
  return {
    list: listOf(data).slice(0, block.show_all ? undefined : block.num),
    has_more: hasMore(block, page),
  }
}

/** The goods of a flash sale's slot. The user may have asked for them, so a failure is told. */
export async function loadSlot(block: PageBlock<'seckill'>, id: Id, { $ajax, store }: BlockContext) {
  // Without a shop there is no `shop_id` to ask with, so the slot is empty and no request goes
  // out.
  if (!store.shop) return { list: [] }
  const goodsId = joined(block.canSelectGoods, block.ids)
  const params = { shop_id: store.shop.shop_id, id, goodsId, ...firstPage(block) }
  const { data } = await $ajax('/api/seckill/goods', params, { canNoToken: true }).promise()
  return { list: listOf(data) }
}

/** The figures of a team are only for an agent at work. */
const prepareFigures = (_: unknown, before: { list?: object } | undefined, { warehouse }: BlockContext) => ({
  list: warehouse.agent?.activated ? (before?.list ?? {}) : undefined,
})

/** How each type of block is prepared and loaded. `component/pageBlock.vue` draws them. */
const KINDS: { [Type in BlockType]: BlockKind<Type> } = {
  search: { prepare: ({ list }) => ({ list: listOf(list).filter(({ isShow }) => !isOff(isShow)) }) },
  multi_category: { prepare: ({ list }) => ({ list: listOf(list) }) },
  banner: { prepare: ({ list }) => ({ list: listOf(list) }) },
  lnk: {
    prepare: ({ list }) => ({ list: listOf(list) }),
    refresh: (_, grid, { askFigures }) => grid.getPnData?.(askFigures),
  },
  goods,

  moment: {
    // `num` is settled here because `firstPage` asks by it and `toList` cuts by it: a `col` of 2.5
    // gives ten notes.
    prepare: ({ customSelect, ids, col, num }, before) => ({
      list: before?.list ?? [],
      num: Number(col) === 2.5 ? NOTES_IN_STRIP : num,
      ...(joined(customSelect, ids)
        ? { has_more: false, more_link: '' }
        : { more_link: '/pages/community/index' }),
    }),
    async load(block, { $ajax }) {
      const contentIds = joined(block.customSelect, block.ids)
      const params = { showArticle: 1, contentIds, ...firstPage(block) } as const
      const change = toList(block, await $ajax('/api/moment/home/random', params, QUIET_PUBLIC).promise())
      // Chosen notes take `has_more` from the server's total. For the others it is true whatever
      // the total is.
      return contentIds ? change : { ...change, has_more: true }
    },
  },

  seckill: {
    prepare(block, before) {
      const ids = joined(block.canSelectGoods, block.ids)
      const more_link = pageAddress('/pages_third/goods/buy_now', ids ? { ids } : {})
      const { list = [], time, activeTimeId } = before ?? {}
      return { list, time, activeTimeId, has_more: true, more_link }
    },
    async load(block, context): Promise<BlockChange<'seckill'>> {
      const goodsIds = joined(block.canSelectGoods, block.ids)
      const params = { shop_id: shopOf(context), goodsIds, ...firstPage(block) }
      const time = listOf((await context.$ajax('/api/seckill/time', params, QUIET_PUBLIC).promise()).data)
      // If slot 7 is `present` and slot 5 stands before it, 7 opens. If none is `present`, the
      // first one does.
      const slot = time.find(({ present }) => present) ?? time[0]
      // `list` is named explicitly, so that the goods kept by `prepare` don't outlive their slots.
      if (!slot) return { time, list: undefined }
      // A failed goods request adds no `list` to the change, but the times and the active slot
      // still come through.
      return { time, activeTimeId: slot.id, ...(await loadSlot(block, slot.id, context).catch(() => {})) }
    },
  },

  crowd: {
    prepare: (_, before) => ({ list: before?.list ?? [], more_link: '/pages_third/goods/crowd' }),
    load: async (block, { $ajax }) =>
      toList(block, await $ajax('/api/crowd/list', firstPage(block), QUIET_PUBLIC).promise()),
  },

  group: {
    prepare: (_, before) => ({ list: before?.list ?? [], more_link: '/pages_third/goods/group' }),
    async load(block, context) {
      const params = { shop_id: shopOf(context), ...firstPage(block) }
      return toList(block, await context.$ajax('/api/group/list', params, QUIET_PUBLIC).promise())
    },
  },

  sharegroup: {
    prepare: (_, before) => ({ list: before?.list ?? [], more_link: '/pages_sub/goods/sharegroup' }),
    load: async (block, { $ajax }) =>
      toList(block, await $ajax('/api/group_buying/list', firstPage(block), QUIET_PUBLIC).promise()),
  },

  performance: {
    prepare: (block, before, context) => ({
      ...prepareFigures(block, before, context),
      period: before?.period ?? 'fix_1',
    }),
    async load(block, { $ajax }) {
      const period = readPeriod(block.period ?? '')
      if (!period) return undefined
      const { data } = await $ajax(
        '/api/agent/user/stat',
        { ...period, ...firstPage(block) },
        QUIET_PUBLIC,
      ).promise()
      // A null answer becomes an undefined `list`, the same as `prepare` gives when no agent is at
      // work.
      return { list: data ?? undefined }
    },
  },

  team_data: {
    prepare: prepareFigures,
    async load(block, { $ajax }) {
      const { data } = await $ajax('/api/user/agent/summary', firstPage(block), QUIET_PUBLIC).promise()
      return { list: data ?? undefined }
    },
  },

  recommend: {
    // `flag` is true until the block has been loaded. A rejection ends here, since `refresh` gives
    // its caller no promise to catch it on.
    refresh: ({ _hasload }, _, { store }) => store.getRecommend({ flag: !_hasload }).catch(() => {}),
  },
  pelto: { refresh: (_, layout, { askFigures }) => layout.getPnData?.(askFigures) },
  unity: { refresh: ({ _hasload, tabs }, hub) => !_hasload && tabs?.length && hub._onLoad?.({ tabs }) },
  series: { refresh: ({ _hasload }, browser) => !_hasload && browser.getData?.() },
}

/** A type that the app doesn't know is neither loaded nor drawn. */
export const blockKind = <Type extends BlockType>(block: { type: Type }): BlockKind<Type> =>
  Object.hasOwn(KINDS, block.type) ? KINDS[block.type] : {}
