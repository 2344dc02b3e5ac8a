/*
 * Settles, before a payment is requested, whether the way chosen on the sheet can go through.
 * `clear` takes the hindrances in turn: too little balance, WeChat not bound, no card for quick
 * payment. The first it meets is put to the user through the `CheckHost`, and the result is then
 * undefined. Otherwise the password and then the payer's code are gathered into the params. What
 * stands after an `ask` runs only once that has resolved.
 */
import { POST } from '@/common/ajax/options'
import type { Id } from '@/common/api'
import type { SellingPolicy } from '@/common/api/dealer'
import type { Channel, PayParams, ShortfallAction } from '@/common/api/pay'
import type { Deferred } from '@/common/deferred'
import { isSameId, sentId } from '@/common/method/record'
import type { Services } from '@/common/services'
import type { Steps } from '@/components/action/action'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { ASK_TO_BIND_CARD, bindQuickCardPage } from '../detours'
import type { ChosenPayment } from '../types'
import { isQuickPay } from '../ways'
import { UNION } from './choice'

/** What the checks can do on the sheet. */
export interface CheckHost {
  services: Services
  ask: Steps['ask']
  confirm(options: ModalOptions): Deferred<void, unknown> | undefined
  askPassword(): Deferred<string, unknown> | undefined
  showError(text: string): void
  closeDialog(): void
}

const POLICY_MARK = '{_policy_id_}'

/** The pool that the payment is for, whichever one is in use by now. */
async function findPool({ warehouse }: Services, id: Id): Promise<SellingPolicy> {
  await warehouse.requirePolicy({ tells: true })
  // A pool that isn't in the list comes back as a bare id: its balance then counts as 0, and it
  // has neither credit nor `recharge`.
  return warehouse.allPolicyList?.find(({ policyId }) => isSameId(policyId, id)) ?? { policyId: sentId(id) }
}

/**
 * `held` may be negative: -500 with a credit of 7000 reaches a total of 6000, as 6500 is left.
 * Without `isCredit` the answer is no, whatever is held.
 */
const reachesOnCredit = (
  held: number,
  credit: Pick<SellingPolicy, 'isCredit' | 'amtCredit'>,
  total: number,
) => !!credit.isCredit && held + (Number(credit.amtCredit) || 0) >= total

function getBalanceNotEnoughAction({ store }: Services, policy: SellingPolicy | null): ShortfallAction {
  const actions = store.mine.order?.balanceNotEnoughAction ?? []
  const builtIn =
    store.companyType === 'dealer'
      ? { msg: '余额不足', url: `/pages_sub/account/index${policy ? '?name=policy' : ''}` }
      : { msg: '可用余额不足，请更换支付方式' }
  // An entry for the store's level goes before one without levels. One that names only other
  // levels is passed over.
  const set =
    actions.find(({ level }) => level?.some((one) => Number(one) === store.level)) ??
    actions.find(({ level }) => !level?.length)
  // A missing text is filled in from the built-in action, a missing address isn't: the user then
  // stays on the sheet.
  return set ? { ...set, msg: set.msg || builtIn.msg } : builtIn
}

async function tellOfShortfall(host: CheckHost, policy: SellingPolicy | null) {
  const { store, goPage, trust } = host.services
  const { msg = '', url } = getBalanceNotEnoughAction(host.services, policy)
  // Only a dealer is led on to a page. Others get the text alone, even where a `url` is set.
  if (store.companyType !== 'dealer') return host.showError(msg)
  await host.ask(host.confirm({ content: msg, cancelText: '取消' }))
  if (!url) return
  const rechargesPool =
    url.includes('/pages_sub/account/recharge') && url.includes(`policy_id=${POLICY_MARK}`)
  if (rechargesPool && !policy?.recharge) return platform.feedback.toast('余额不足，该政策已停止充值')
  host.closeDialog()
  // The mark is replaced wherever it stands in the address; without a pool it just vanishes.
  goPage(trust(url.split(POLICY_MARK).join(encodeURIComponent(policy?.policyId ?? ''))))
}

async function bindWechat({ services, ask, confirm, closeDialog }: CheckHost) {
  const { toast } = platform.feedback
  await ask(confirm({ content: '请先完成微信授权绑定', confirmText: '去绑定', cancelText: '取消' }))
  const granted = await ask(platform.sharing.authorize()).catch(() => toast('授权失败'))
  if (!granted) return
  closeDialog()
  await services.$ajax('/api/wx_app/phone/auth', { ...granted }, POST).promise()
  toast('已绑定')
  await services.store.getProfile(true)
}

/**
 * Only the app with WeChat installed needs the binding; elsewhere the profile isn't even asked
 * for.
 */
async function lacksWechat({ CONFIG, store }: Services) {
  if (CONFIG.platform !== 'app' || !platform.device.hasApp('wechat')) return false
  return !(await store.getProfile()).info?.open
}

async function bindCard({ services, ask, confirm, closeDialog }: CheckHost) {
  await ask(confirm(ASK_TO_BIND_CARD))
  closeDialog()
  services.goPage(bindQuickCardPage())
}

/** Scans the payer's code where it pays: last, as it soon runs out. Nothing: the scan was called off. */
export async function withPayerCode(
  params: PayParams,
  channel: Channel | undefined,
  ask: Steps['ask'],
): Promise<PayParams | undefined> {
  if (channel !== 'zjReverseScanWxPay') return params
  // A scan that fails counts as called off too, since any rejection becomes an empty code.
  const reverse_scan_code = await ask(platform.scanner.scan()).catch(() => '')
  return reverse_scan_code ? { ...params, reverse_scan_code } : undefined
}

/**
 * Sees to what the chosen way needs, and gives what the request must carry for it. Nothing: the user has been
 * told what stands in the way, and pays anew.
 */
export async function clear(
  host: CheckHost,
  way: ChosenPayment,
  { total, isCovered, policyId }: { total: number; isCovered: boolean; policyId?: Id },
): Promise<PayParams | undefined> {
  const { services, ask } = host
  const channel = way.paymentProcessType
  if (channel === 'balance' && !isCovered) {
    const policy = policyId ? await findPool(services, policyId) : null
    // Either credit will do, the pool's or the way's own. A combined payment carries no `yu` and
    // no credit, so there only the pool's can help.
    const hasCredit =
      (policy && reachesOnCredit(Number(policy.amtAvailable) || 0, policy, total)) ||
      reachesOnCredit(way.yu ?? 0, way, total)
    if (!hasCredit) return void (await tellOfShortfall(host, policy))
  }
  if (channel === 'wxpay' && (await lacksWechat(services))) return void (await bindWechat(host))
  if (isQuickPay(way) && !way.bindCardInfo) return void (await bindCard(host))
  // A combined payment needs the password even when its channel is `wxpay`, as the user's accounts
  // pay a share.
  const needsPassword = way.payment === UNION || channel === 'balance' || isQuickPay(way)
  const params = needsPassword ? { pay_password: await ask(host.askPassword()) } : {}
  return withPayerCode(params, channel, ask)
}
