/*
 * Converts stock counts and stock changes into one shape for display: a summary figure for the
 * goods, and for each spec its stock figures with the direction and size of the change.
 */
import type { ChangedSpec, CountedSpec, RecordedGoods } from '@/common/api/inventory'
import { sum } from '@/common/method/number'
import { signed } from './changes'

/** A spec of a count or of a change: its stock figures, and by how much it went up or down. */
export interface RecordSpec {
  specName?: string
  /**
   * A count has two, the stock before and the number counted; a change has only the stock after
   * it.
   */
  stocks: (number | string | undefined)[]
  _type?: 'up' | 'down'
  _num: number
}

export interface RecordGoods extends RecordedGoods<RecordSpec> {
  figure: string
  _show: boolean
}

/**
 * -3 gives "down" and 3; 0 gives no direction.
 */
const markOf = (change: number): Pick<RecordSpec, '_type' | '_num'> => ({
  _type: change > 0 ? 'up' : change < 0 ? 'down' : undefined,
  _num: Math.abs(change),
})

/**
 * A stock of 10 counted as 8 shows 10 and 8, down by 2. Without details the total is 0.
 */
export const fromCount = ({ details, ...goods }: RecordedGoods<CountedSpec>): RecordGoods => ({
  ...goods,
  figure: `盘点数量：${sum(details ?? [], ({ countNum }) => Number(countNum) || 0)}`,
  details: details?.map(({ specName, countNum, thenNum }) => ({
    specName,
    stocks: [thenNum, countNum],
    ...markOf(Number(countNum) - Number(thenNum)),
  })),
  _show: true,
})

export const fromChange = ({ details, ...goods }: RecordedGoods<ChangedSpec>): RecordGoods => ({
  ...goods,
  figure: `变动数量：${signed(sum(details ?? [], ({ changeNum }) => Number(changeNum) || 0))}`,
  details: details?.map(({ specName, changeNum, afterNum }) => ({
    specName,
    stocks: [afterNum],
    ...markOf(changeNum),
  })),
  _show: true,
})
