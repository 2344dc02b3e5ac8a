/*
 * Turns stock changes and spec conversions from the server into one card shape, so that a single
 * view can show both. For a stock change, `describe` picks the heading, the other party and the
 * facts by change type, while `orderAddress` finds the order to open; a conversion has neither
 * facts nor an order.
 */
import type { AgentStockLog, SpecConversionLog } from '@/common/api/warehouse'
import { pageAddress } from '@/common/method'

/** A stock change or a conversion, as its card shows it. */
export interface StockRecord {
  label: string
  /** A person has a picture; a mere name or a time has none. */
  party: { name?: string; avatar?: string; level?: string; isPerson?: boolean }
  countLabel: string
  /**
   * One row for each spec, so goods with several specs repeat their picture and name.
   */
  rows: { picture?: string; name?: string; spec?: string; count: number; isRed: boolean }[]
  facts: [label: string, value?: string | null][]
  /** The order behind it. */
  address?: string
}

/**
 * For an after-sale the foreign key is not the order's, so `orderId` is used instead; without it
 * there is no address. A `move_out` is opened as the order of the next one down, other types as
 * one's own.
 */
export function orderAddress({ changeType, changeForeignKey, orderId }: AgentStockLog) {
  const id = changeForeignKey && (changeType === 'after_sale_in' ? orderId : changeForeignKey)
  return id
    ? pageAddress('/pages/me/order_detail', { id, whose: changeType === 'move_out' ? 'next' : 'me' })
    : undefined
}

function describe(log: AgentStockLog, yicang: string): Pick<StockRecord, 'label' | 'party' | 'facts'> {
  const { foreignKeyInfo: number, tOperate: time } = log
  const ext = log.ext ?? {}
  // The role becomes part of the key: "Sender" reads `moveSenderName`, `moveSenderAvatar` and
  // `moveSenderLevelName`.
  const person = (role: 'Sender' | 'Receiver') => ({
    name: ext[`move${role}Name`],
    avatar: ext[`move${role}Avatar`],
    level: ext[`move${role}LevelName`],
    isPerson: true,
  })
  const ordered: StockRecord['facts'] = [
    ['订单号', number],
    ['下单时间', time],
  ]
  // A shift without a number has no order behind it, so its time is labelled as that of the shift.
  const shifted: StockRecord['facts'] = number ? ordered : [[`${yicang}时间`, time]]
  switch (log.changeType) {
    case 'agent_out':
      return { label: '发货给：', party: { name: ext.agentAddrName }, facts: ordered }
    case 'move_out':
      return { label: `${yicang}给：`, party: person('Receiver'), facts: shifted }
    case 'move_in':
      return { label: '来自于：', party: person('Sender'), facts: shifted }
    case 'after_sale_in':
      return {
        label: '来自于：',
        party: person('Sender'),
        facts: [
          ['订单号', log.orderNo],
          ['售后单号', number],
          ['处理时间', time],
        ],
      }
    // An unknown type still gets a card, with its rows but no party or facts.
    default:
      return { label: '--', party: {}, facts: [] }
  }
}

export const toStockCard = (log: AgentStockLog, yicang: string, isRed: boolean): StockRecord => ({
  ...describe(log, yicang),
  countLabel: '库存',
  address: orderAddress(log),
  rows: (log.itemList ?? []).flatMap(({ goodsImageUrl: picture, goodsName: name, details }) =>
    (details ?? []).map(({ specName: spec, cnt = 0 }) => ({ picture, name, spec, count: cnt, isRed })),
  ),
})

/**
 * The time of the conversion takes the place of the party's name. Here red marks the specs that
 * gained, row by row, whereas a stock card takes one colour for all its rows.
 */
export const toConversionCard = ({ tTransfer, items }: SpecConversionLog): StockRecord => ({
  label: '转换时间：',
  party: { name: tTransfer },
  countLabel: '数量',
  facts: [],
  rows: (items ?? []).map(({ imgUrl: picture, goodsName: name, specName: spec, num = 0 }) => ({
    picture,
    name,
    spec,
    count: num,
    isRed: num > 0,
  })),
})
