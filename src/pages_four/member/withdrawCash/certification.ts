/*
 * Finds out whether something must be settled before a withdrawal, and if so what to ask and where
 * to lead. `findHurdle` picks the checks by withdraw type and amount; the two helpers ask the
 * server for a state and look it up in a table of steps. Undefined means that the withdrawal may
 * go on. A state that no table knows still gives an object, though an empty one, so it does not
 * count as passed.
 */
import { webPage } from '@/areas/withdraw/addresses'
import type { WithdrawInfo } from '@/common/api/withdraw'
import { WITHDRAW_TYPE } from '@/common/fundsConstants'
import { pageAddress } from '@/common/method'
import type { Services } from '@/common/services'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { reachesThreshold } from './rules'

/** What keeps a withdrawal from going on: the user is asked, if there is a prompt, and then sent on. */
export interface Hurdle {
  prompt?: ModalOptions
  next?: 'upload' | { url: string; replace?: boolean }
}

const prompt = (content: string, cancelText: string, confirmText: string) => ({
  content,
  cancelText,
  confirmText,
  cancelTextGrey: true,
})

const FAILED = prompt('个体工商户认证失败，\n请重新认证！', '关闭', '重新认证')
const IN_REVIEW = prompt('个体工商户认证审核中，请等待…\n如未完成请继续前往认证！', '知道了', '继续认证')
const UPLOAD = { content: '提现前需上传推广凭证\n是否现在上传？', cancelText: '取消', confirmText: '确定' }

/**
 * Keyed by `verify_state`. The second item says where confirming leads; state 2 has none, so its
 * prompt only informs. State 5 is missing because it passes before the lookup.
 */
const VERIFY_STEPS: Record<number, [ModalOptions, next?: 'form' | 'liveness' | 'platform']> = {
  [-2]: [prompt('活体认证失败，\n请重新认证！', '知道了', '重新认证'), 'liveness'],
  [-1]: [FAILED, 'form'],
  0: [prompt('当月累计提现金额已超限，请根据提示完成个体工商户认证！', '关闭', '立即认证'), 'form'],
  1: [IN_REVIEW, 'platform'],
  2: [{ content: '个体工商户认证审核中…', confirmText: '知道了' }],
  3: [prompt('个体工商户认证只差最后一步\n“活体认证采集”', '知道了', '立即认证'), 'liveness'],
  4: [prompt('活体认证审核中，请等待…\n如未完成请继续前往认证！', '知道了', '继续认证'), 'liveness'],
}

/**
 * Status 0 has no prompt, so the user is led straight to the address if the answer has one. Status
 * 1 passes before the lookup.
 */
const SELF_EMPLOYED_STEPS: Record<number, Hurdle> = { 0: {}, 2: { prompt: IN_REVIEW }, 3: { prompt: FAILED } }

async function verifyHurdle({ $ajax, trust }: Services, isShop: boolean): Promise<Hurdle | undefined> {
  const { data } = await $ajax('/api/user/electric_sign/state', { sign_type: 1 }, { loading: true }).promise()
  if (data?.verify_state === 5) return undefined
  // A missing state becomes NaN, which is no key of the table. Falling back to 0 would instead
  // claim that the monthly limit is exceeded.
  const [prompt, next] = VERIFY_STEPS[data?.verify_state ?? Number.NaN] ?? []
  // Spreading `false` adds nothing, so liveness for a shop gives `s=1` and `shop=1`, and the form
  // for a user gives no query at all.
  const query = { ...(next === 'liveness' && { s: 1 }), ...(isShop && { shop: 1 }) }
  // The platform's address comes from the answer, while form and liveness share one page and
  // differ only by `s`. Without an address, `next` stays undefined.
  const url =
    next === 'platform'
      ? data?.verify_url && trust(data.verify_url)
      : next && pageAddress('/pages_sub/account/self_employed_certification', query)
  return { prompt, next: url ? { url } : undefined }
}

async function selfEmployedHurdle({ $ajax, trust }: Services): Promise<Hurdle | undefined> {
  const { data } = await $ajax(
    '/api/salary/self_employed/status',
    { needUrlIfUnsign: true },
    { loading: true },
  ).promise()
  if (data?.status === 1) return undefined
  const step = SELF_EMPLOYED_STEPS[data?.status ?? Number.NaN]
  // An address counts only for a status in the table. For an unknown one, both `prompt` and `next`
  // stay empty.
  return { ...step, next: step && data?.url ? { url: webPage(trust(data.url)), replace: true } : undefined }
}

/** A check that fails counts as passed: the server has the last word. */
const hasCertificates = ({ $ajax }: Services) =>
  $ajax('/api/salary/certificate/check', {}, { loading: true, noAlert: true })
    .promise()
    .then(
      ({ data }) => !!data,
      () => true,
    )

/** None: the withdrawal may go on. */
export async function findHurdle(
  services: Services,
  info: WithdrawInfo,
  fen: number,
  isShop: boolean,
): Promise<Hurdle | undefined> {
  const isOver = reachesThreshold(info, fen)
  if (info.withdraw_type === WITHDRAW_TYPE.PAY_YQH && isOver) return verifyHurdle(services, isShop)
  if (info.withdraw_type !== WITHDRAW_TYPE.PAY_LHX) return undefined
  // Certificates are asked for whatever the amount; only the self-employed check below depends on
  // the threshold.
  if (!(await hasCertificates(services))) return { prompt: UPLOAD, next: 'upload' }
  return isOver ? selfEmployedHurdle(services) : undefined
}
