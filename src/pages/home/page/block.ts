import type { AskFigures } from '@/areas/layout/figures'
import type { BlockType, PageBlock } from '@/common/api/home/decoration'
import type { Services } from '@/common/services'
import type { Pane } from '@/platform/pages'

/** What the page keeps of a block beside its configuration. */
interface BlockState {
  _random: string
  /** Its type and position: the block that takes its place on a reload is drawn in the same elements. */
  _key: string
  /** It has been loaded since it was prepared. */
  _hasload: boolean
  /** Counts its loads. Only the answer of the last one is taken. */
  _turn: number
  /** When its items came, in milliseconds. */
  _since: number
  /** When a timed block is over, in milliseconds. */
  _until?: number
  /** On the later pieces of a split goods block: the `_random` of the first, which draws them all. */
  _parentUnid?: string
}

export type Block<Type extends BlockType = BlockType> = { [T in Type]: PageBlock<T> & BlockState }[Type]

/** What an answer or a preparation changes of a block. */
export type BlockChange<Type extends BlockType> = Partial<PageBlock<Type>> | undefined

export interface BlockContext extends Pick<Services, '$ajax' | 'store' | 'warehouse'> {
  askFigures: AskFigures
}

/** What the components that load by themselves offer; each has a part of it. */
export interface BlockView extends Pick<Pane, '_onReachBottom' | '_onShareAppMessage'> {
  _onLoad?(query: Pick<PageBlock<'unity'>, 'tabs'>): void
  getPnData?(ask: AskFigures): void
  getData?(): void
  setCurrentSwiper?(page: number): void
}

/** A row of the block table. */
export interface BlockKind<Type extends BlockType> {
  /** `before` stood at its position until the reload: its items stay on screen until the new ones come. */
  prepare?(block: Block<Type>, before: Block<Type> | undefined, context: BlockContext): BlockChange<Type>
  /** Asks the server, once after each preparation and one block at a time. */
  load?(block: Block<Type>, context: BlockContext): Promise<BlockChange<Type>>
  /** Runs at each loading of the page, for a block that isn't loaded through `load`. */
  refresh?(block: Block<Type>, view: BlockView, context: BlockContext): void
}

export const DEFAULT_NUM = 8

export const firstPage = ({ num }: PageBlock) => ({ num, page: 1 })

/** Whether the server has more than the block shows at a glance. */
export const hasMore = ({ show_all, num = DEFAULT_NUM }: PageBlock, page?: { total: number }) =>
  Number(page?.total) > (show_all ? DEFAULT_NUM : num)

/** The tenant's editor leaves holes in its lists. */
export const listOf = <Item extends object>(list: Item[] | null | undefined): Item[] =>
  Array.isArray(list) ? list.filter((item) => item && typeof item === 'object') : []
