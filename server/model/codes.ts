import type { CodeMove } from '@/common/api/code'
import { Refusal } from '../endpoint'
import { memory, type Place } from '../world'
import { operation } from './atomically'
import { now } from './clock'
import { allGoods, type Goods, type Spec } from './goods'
import { nextId } from './ids'
import { postStock, type StockPosting } from './stock'

/**
 * Every spec has its codes without a seed: "P<spec>N<1…9999>" on pieces, "B<spec>N<1…999>" on boxes. Box 12
 * holds the pieces 121 to 126; all other pieces are loose.
 */
export interface Code {
  id: number
  value: string
  sn: string
  isBox: boolean
  number: number
  /** The pieces that it stands for. */
  count: number
  goods: Goods
  spec: Spec
}

/** A code has changed hands. */
export interface Hop {
  id: number
  time: number
  codeId: number
  move: CodeMove
  senderId: number
  /** None: the goods have left the channel. */
  receiverId?: number
  buyerName?: string
  orderId?: number
  /** Whose stock they left and entered; an order books its own. */
  stock?: Pick<StockPosting, 'from' | 'to' | 'reason'>
}

const PIECES_IN_BOX = 6
const IDS_OF_SPEC = 20_000
const FIRST_BOX = 10_000
/** The piece of this number was reported lost. */
const VOID_PIECE = 9

export const hops = memory((): Hop[] => [])

function codeOf(goods: Goods, spec: Spec, isBox: boolean, number: number): Code {
  const id = spec.id * IDS_OF_SPEC + (isBox ? FIRST_BOX : 0) + number
  const value = `${isBox ? 'B' : 'P'}${spec.id}N${number}`
  return { id, value, sn: `86${id}`, isBox, number, count: isBox ? PIECES_IN_BOX : 1, goods, spec }
}

function lookUp(place: Place, specId: number, isBox: boolean, number: number): Code {
  const goods = allGoods(place).find(({ specs }) => specs.some(({ id }) => id === specId))
  const spec = goods?.specs.find(({ id }) => id === specId)
  if (!goods || !spec || !number || number >= (isBox ? 1000 : FIRST_BOX))
    throw new Refusal(404, '防伪码不存在')
  if (!isBox && number === VOID_PIECE) throw new Refusal(1, '该防伪码已作废')
  return codeOf(goods, spec, isBox, number)
}

/** By the value that is printed. */
export function findCode(place: Place, value: string): Code {
  const [, kind, specId, number] = /^([BP])([1-9]\d*)N([1-9]\d*)$/.exec(value) ?? []
  return lookUp(place, Number(specId), kind === 'B', Number(number))
}

export const findCodeById = (place: Place, id: number) =>
  lookUp(place, Math.floor(id / IDS_OF_SPEC), id % IDS_OF_SPEC >= FIRST_BOX, id % FIRST_BOX)

export const findCodeBySn = (place: Place, sn: string) =>
  findCodeById(place, Number(/^86(\d+)$/.exec(sn)?.[1]))

export const unitOf = ({ isBox }: Code) => (isBox ? '箱' : '件')

export const piecesIn = ({ goods, spec, isBox, number }: Code): Code[] =>
  Array.from({ length: isBox ? PIECES_IN_BOX : 0 }, (_, at) =>
    codeOf(goods, spec, false, number * 10 + at + 1),
  )

function boxOf({ goods, spec, isBox, number }: Code): Code | undefined {
  const isPacked = !isBox && number > 10 && number % 10 >= 1 && number % 10 <= PIECES_IN_BOX
  return isPacked ? codeOf(goods, spec, true, Math.floor(number / 10)) : undefined
}

/** The oldest first. A piece goes where its box goes. */
export function hopsOf(place: Place, code: Code): Hop[] {
  const ids = [code.id, boxOf(code)?.id]
  return hops(place).filter(({ codeId }) => ids.includes(codeId))
}

/** The newest hop of each piece that the code stands for. */
export const lastHops = (place: Place, code: Code) =>
  (code.isBox ? piecesIn(code) : [code]).map((piece) => hopsOf(place, piece).at(-1))

/** Refuses a code that stands for a piece which one of the others stands for too. */
export function checkApart(code: Code, others: Code[]) {
  for (const other of others) {
    if (other.id === code.id) throw new Refusal(1, '该码已扫描')
    if (boxOf(code)?.id === other.id) throw new Refusal(1, '该码所在的箱码已扫描')
    if (boxOf(other)?.id === code.id) throw new Refusal(1, '该箱内已有单品被扫描')
  }
}

/** A code that has never moved is anybody's to send; after that, only its last receiver's. */
export function checkHeld(place: Place, code: Code, userId: number) {
  if (lastHops(place, code).some((hop) => hop && hop.receiverId !== userId))
    throw new Refusal(1, code.isBox ? '该箱或箱内单品已出货' : '该码已出货')
}

export const moveCode = operation((place, code: Code, hop: Omit<Hop, 'id' | 'time' | 'codeId'>) => {
  if (hop.stock) postStock(place, { ...hop.stock, specId: code.spec.id, count: code.count })
  hops(place).push({ ...hop, id: nextId(place), time: now(place), codeId: code.id })
})
