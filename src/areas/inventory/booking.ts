import { POST_JSON } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { BookedGoods, SpecNumber } from '@/common/api/inventory'
import { sum } from '@/common/method/number'
import { useApp } from '@/common/services'
import type { Steps } from '@/components/action/action'
import { useSendOnce } from '@/components/action/sendOnce'
import { platform } from '@/platform'

const COUNTS_PAGE = '/pages_sub/goods/inventory_record'

/** A goods with the number that the user has entered for each spec. */
export interface EnteredGoods {
  goodsId: Id
  specs: { specId: Id; _num: number }[]
}

export const COUNT_QUESTION = '确认后将会根据您的盘点结果调整库存，确认盘点吗？'

export const question = (content: string) => ({
  title: '确认提示',
  content,
  cancelText: '取消',
  confirmText: '确认',
})
export const refuse = (text: string) => platform.feedback.toast(text, { duration: 3000 })
export const enteredPieces = ({ specs }: EnteredGoods) => sum(specs, ({ _num }) => _num)

function toItems(list: EnteredGoods[], isSent: (spec: SpecNumber) => boolean): BookedGoods[] {
  return list
    .map(({ goodsId, specs }) => ({
      goodsId,
      details: specs.map(({ specId, _num }) => ({ specId, num: _num })).filter(isSent),
    }))
    .filter(({ details }) => details.length)
}

/** Of a count every spec is sent, also at 0. */
export const countedItems = (list: EnteredGoods[]) => toItems(list, () => true)
export const movedItems = (list: EnteredGoods[]) => toItems(list, ({ num }) => num > 0)

/** Tells of the success, and gives the page's place to another. */
export function finish({ leave }: Steps, to: string) {
  platform.feedback.toast('操作成功！', { icon: 'success', duration: 3000 })
  leave({ after: 1000, to })
}

/** Moves stock once: without an answer the user looks at the records first. */
export function useMoving(record: { place: string; page: string }) {
  const { goPage } = useApp()
  const sendOnce = useSendOnce({ place: record.place, open: () => goPage(record.page) })
  return <T>(steps: Pick<Steps, 'ask'>, word: string, send: () => { promise(): Promise<T> }) =>
    sendOnce(steps, { subject: `stock:${word}`, note: word }, send)
}

export function useBooking() {
  const { $ajax } = useApp()
  const move = useMoving({ place: '库存记录', page: '/pages_sub/goods/store_record' })
  const book = useMoving({ place: '盘点记录', page: COUNTS_PAGE })
  return {
    async count(steps: Steps, list: EnteredGoods[]) {
      const items = countedItems(list)
      // What was sold since the count would come back with a second one.
      await book(steps, '盘点', () => $ajax('/api/stock/count/add', { countType: 1, items }, POST_JSON))
      finish(steps, COUNTS_PAGE)
    },
    batch(steps: Steps, type: 0 | 1, list: EnteredGoods[], more?: { remark: string }) {
      const items = movedItems(list)
      return move(steps, type ? '出库' : '入库', () =>
        $ajax('/api/stock/batch/update', { ...more, type, items }, POST_JSON),
      )
    },
  }
}
