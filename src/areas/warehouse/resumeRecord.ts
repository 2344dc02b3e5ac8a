import type { Id } from '@/common/api'
import type { AgentStockGoods } from '@/common/api/warehouse'
import { pageAddress } from '@/common/method'
import { useApp } from '@/common/services'
import { platform } from '@/platform'

/** A first purchase of which some payments are done, but not all. */
export interface ResumeRecord {
  shiftGoods: AgentStockGoods[]
  transNo: string
  apply_id?: Id
}

const resumeAddress = ({ apply_id, transNo }: ResumeRecord) =>
  pageAddress('/pages_sub/warehouse/confirm_purchase', { id: apply_id, tid: transNo })

/** The user's unfinished purchases, which outlast the app and a logout. The profile has to be loaded. */
export function useResumeRecord() {
  const { CONFIG, store, warehouse } = useApp()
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

  return {
    /** The one to finish first. */
    read: (): ResumeRecord | undefined => all()[0],
    find,
    keep(record: ResumeRecord) {
      if (!find(record.transNo)) save([...all(), record])
    },
    drop: (transNo: string) => save(all().filter((record) => record.transNo !== transNo)),
    /** Opens the page that offers its next payment. */
    resume(record: ResumeRecord) {
      warehouse.setGoods(record.shiftGoods)
      platform.pages.navigateTo(resumeAddress(record))
    },
  }
}
