import type { Id } from '@/common/api'
import type { AgentStockGoods, StockPurchase } from '@/common/api/warehouse'
import { isSameId, pageAddress } from '@/common/method'
import { purchaseSubject } from '@/common/payments'
import { useApp } from '@/common/services'
import { platform } from '@/platform'

/** A first purchase that WeChat was opened for, until the server knows that all of it is paid. */
export interface ResumeRecord {
  shiftGoods: AgentStockGoods[]
  transNo: string
  apply_id?: Id
  /** How many of its payments WeChat has taken; 0: perhaps the first, as the phone has ended the app. */
  taken?: number
}

const resumeAddress = ({ apply_id, transNo }: ResumeRecord) =>
  pageAddress('/pages_sub/warehouse/confirm_purchase', { id: apply_id, tid: transNo })

/** "confirming": the server has yet to hear of the last payment, and what it offers may be that one again. */
export function purchaseStanding(purchase: StockPurchase, taken = 0): 'paid' | 'confirming' | 'offered' {
  const { amtTotal, amtPayment, currPayTime, wxpay } = purchase
  if ((amtPayment ?? 0) >= amtTotal) return 'paid'
  return wxpay && (currPayTime ?? 1) > taken ? 'offered' : 'confirming'
}

/** The user's unfinished purchases, which outlast the app and a logout. The profile has to be loaded. */
export function useResumeRecord() {
  const { CONFIG, store, warehouse, payments, $ajax } = useApp()
  const { storage } = platform

  /** The oldest has a key of its own; an upline who pays for others may have more, which wait behind it. */
  function keys() {
    const first = `${CONFIG.header_platform}_${store.userInfo?.info.user_id}_tran`
    return { first, later: `${first}_later` }
  }

  const all = () =>
    [storage.get<ResumeRecord>(keys().first), storage.get<ResumeRecord[]>(keys().later)]
      .flat()
      .filter((record): record is ResumeRecord => !!record?.transNo)

  function save([oldest, ...others]: ResumeRecord[]) {
    const { first, later } = keys()
    if (oldest) storage.set(first, oldest)
    else storage.remove(first)
    if (others.length) storage.set(later, others)
    else storage.remove(later)
  }

  const find = (transNo: string) => all().find((record) => record.transNo === transNo)
  const drop = (transNo: string) => save(all().filter((record) => record.transNo !== transNo))

  /** All of it is paid. The applicant may be activated later: until then nothing more is bought for them. */
  function finish({ transNo, apply_id }: Pick<ResumeRecord, 'transNo' | 'apply_id'>) {
    drop(transNo)
    payments.begin({ subject: purchaseSubject(apply_id), isTold: true })
  }

  /** The one to finish first, of all or of an application. What is paid in full, or not at all, binds nobody. */
  async function unfinished(applyId?: Id): Promise<ResumeRecord | undefined> {
    const record = all().find(({ apply_id }) => !applyId || isSameId(apply_id, applyId))
    if (!record) return undefined
    const { transNo, taken } = record
    const manner = { type: 'post', noAlert: true } as const
    const answer = await $ajax('/api/agent/stock/pay', { payment: 'wxpay', transNo }, manner)
      .promise()
      .catch(() => undefined)
    const standing = answer?.data && purchaseStanding(answer.data, taken)
    if (standing === 'paid') finish(record)
    else if (standing === 'offered' && taken === 0 && !answer?.data?.amtPayment) drop(transNo)
    else return record
    return unfinished(applyId)
  }

  return {
    unfinished,
    find,
    drop,
    finish,
    keep(record: ResumeRecord) {
      const held = all()
      const at = held.findIndex(({ transNo }) => transNo === record.transNo)
      save(at < 0 ? [...held, record] : held.with(at, record))
    },
    /** Opens the page that offers its next payment. */
    resume(record: ResumeRecord) {
      warehouse.setGoods(record.shiftGoods)
      platform.pages.navigateTo(resumeAddress(record))
    },
  }
}
