import { shallowReactive } from 'vue'
import type { BlockHead, BlockType, PageBlock } from '@/common/api/home/decoration'
import { serverNow } from '@/common/clock'
import { getUdid } from '@/common/method'
import { type Block, type BlockContext, DEFAULT_NUM, listOf } from './block'
import { blockKind } from './blockTable'
import { split } from './goodsBlock'

/** How many items count as all. */
const ALL = 100

/** A window that closes before it opens is taken for a slip of the tenant, and hides nothing. */
function isInWindow({ isTimingOn, startCountDown: start, endCountDown: end }: BlockHead): boolean {
  if (!isTimingOn || Number(start ?? Number.NaN) >= Number(end ?? Number.NaN)) return true
  return !(Number(start) > 0 || Number(end) < 0)
}

function getDeadline({ isTimingOn, endCountDown }: BlockHead): number | undefined {
  const seconds = Number(endCountDown ?? Number.NaN)
  return isTimingOn && seconds >= 0 ? serverNow() + seconds * 1000 : undefined
}

function toBlocks(configured: PageBlock): Block[] {
  const first = getUdid()
  const pieces = configured.type === 'goods' ? split(configured) : [configured]
  return pieces.map((piece, index) => {
    const show_all = piece.type !== 'moment' && piece.show_all
    return {
      ...piece,
      show_all,
      num: show_all ? ALL : Number(piece.num) || DEFAULT_NUM,
      _random: index ? getUdid() : first,
      _parentUnid: index ? first : undefined,
      _until: getDeadline(piece),
      _key: '',
      _since: 0,
      _hasload: false,
      _turn: 0,
    }
  })
}

/** A later piece is drawn by another block, so only a piece takes over the goods of one. */
function isHeir<Type extends BlockType>(
  block: Block<Type>,
  before?: { type: BlockType; _parentUnid?: string },
): before is Block<Type> {
  return before?.type === block.type && !before._parentUnid === !block._parentUnid
}

function prepare<Type extends BlockType>(
  block: Block<Type>,
  before: Block | undefined,
  context: BlockContext,
) {
  return blockKind<Type>(block).prepare?.(block, isHeir<Type>(block, before) ? before : undefined, context)
}

/** The blocks of a configured flow, ready to be drawn and loaded. `before` are those that they replace. */
export function handleTypeItem(
  flow: PageBlock[] | undefined,
  before: readonly Block[],
  context: BlockContext,
): Block[] {
  return listOf(flow)
    .filter(isInWindow)
    .flatMap(toBlocks)
    .map((block, position) => {
      const held = before[position]
      Object.assign(block, prepare(block, held, context))
      const _since = isHeir(block, held) ? held._since : 0
      return shallowReactive({ ...block, _since, _key: `${block.type} ${position}` })
    })
}
