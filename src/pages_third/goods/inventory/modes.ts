import { COUNT_QUESTION } from '@/areas/inventory/booking'

export interface SheetMode {
  kind: 'count' | 'batch' | 'transfer'
  title?: string
  tabs: [open: string, chosen: string]
  /** The action's word on the submit button and before a chosen goods' figure. */
  word: string
  /** What a spec's number is called in messages, and above its column. */
  quantity?: string
  heading: string
  /** Only where goods leave: no more than is available, and this word when there is none. */
  leaving?: string
  /** Only where codes are scanned: the button, and the message about a code of another goods. */
  scan?: { button: string; unfinished: string }
  question?: string
}

const PICKING: SheetMode['tabs'] = ['待选', '已选']

export const MODES = {
  count: {
    kind: 'count',
    tabs: ['未盘', '已盘'],
    word: '盘点',
    heading: '本次盘点',
    question: COUNT_QUESTION,
    scan: { button: '扫码盘点', unfinished: '请先完成当前商品的盘点' },
  },
  in: {
    kind: 'batch',
    title: '入库',
    tabs: PICKING,
    word: '入库',
    quantity: '入库数量',
    heading: '入库数量',
    question: '入库后，相应商品规格库存将增加，是否入库？',
  },
  out: {
    kind: 'batch',
    title: '出库',
    tabs: PICKING,
    word: '出库',
    quantity: '出库数量',
    heading: '出库数量',
    leaving: '出库',
    question: '出库后，相应商品规格库存将减少，是否出库？',
  },
  stockTransfer: {
    kind: 'transfer',
    title: '选择商品',
    tabs: PICKING,
    word: '',
    quantity: '调拨数量',
    heading: '调出数量',
    leaving: '调拨',
    scan: { button: '扫码调拨', unfinished: '请先完成当前商品的调出' },
  },
} satisfies Record<string, SheetMode>

export const modeOf = (action = ''): SheetMode =>
  Object.hasOwn(MODES, action) ? MODES[action as keyof typeof MODES] : MODES.count
