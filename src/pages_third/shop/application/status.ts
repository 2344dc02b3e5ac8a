/*
 * Translates the status number of an application into the title, hint, sign and next page that the
 * user sees. The numbers index a table of stages, and a lookup falls back to a neutral stage for a
 * number outside it.
 */
import type { ShopApplyStatus } from '@/common/api/store/applications'
import type { IconName } from '@/components/icon/glyphs'
import type { Mark } from '@/components/page/resultMark.vue'

/**
 * The literal types let these numbers serve as the keys of the table of stages.
 */
export const STATUS = {
  draft: 0,
  review: 1,
  realName: 2,
  contract: 3,
  payment: 4,
  rejected: 5,
  opened: 6,
} as const

/**
 * These steps don't run parallel to the status numbers: a rejection has a number but no step.
 */
export const STEPS = ['提交资料', '实名认证', '电子签约', '付款凭证', '门店开通']

/**
 * Each stage below has either a mark or an icon, and only those that continue on another page have
 * a next one.
 */
interface Stage {
  title: string
  tips: string
  /** How it stands, or else the icon of what the user has to do. */
  mark?: Mark
  icon?: IconName
  /** The page on which the user goes on. */
  next?: { txt: string; url: string }
}

const CERTIFICATION = '/pages_sub/account/employed_certification'

/**
 * The Record type demands an entry for each known status, so a new one doesn't compile until its
 * stage is written.
 */
const STAGES: Record<ShopApplyStatus, Stage> = {
  [STATUS.draft]: { title: '待提交', tips: '', icon: 'edit' },
  [STATUS.review]: { title: '审核中', tips: '资料已提交，请耐心等待审核', mark: 'waiting' },
  [STATUS.realName]: {
    title: '待实名认证',
    tips: '资料已通过审核，请完成实名认证',
    icon: 'real-name',
    next: { txt: '去认证', url: `${CERTIFICATION}?shi=1` },
  },
  [STATUS.contract]: {
    title: '待签约',
    tips: '实名认证已完成，请签署电子合同',
    icon: 'write',
    next: { txt: '去签约', url: CERTIFICATION },
  },
  [STATUS.payment]: {
    title: '待提交付款凭证',
    tips: '付款后请填写交易流水号并上传付款图片',
    icon: 'receipt',
  },
  [STATUS.rejected]: { title: '审核未通过', tips: '重新申请时，资料需要重新填写', mark: 'failed' },
  [STATUS.opened]: { title: '已开通', tips: '门店已开通，可继续补充门店图片', mark: 'done' },
}

const UNKNOWN: Stage = { title: '处理中', tips: '申请正在处理，请稍后查看', mark: 'waiting' }

/**
 * The type promises a match, but the number comes from outside: 7, for one, gives "处理中" instead of
 * undefined.
 */
export const stageOf = (status: ShopApplyStatus) => STAGES[status] ?? UNKNOWN
