import { SIGNING_PAGE, signingQuestion } from '@/areas/account/signing'
import type VAuth from '@/areas/account/vAuth.vue'
import { useAddressCheck } from '@/areas/address/addressCheck'
import type ExtFields from '@/areas/checkout/extFields.vue'
import type RealDialog from '@/areas/checkout/realDialog.vue'
import { ORDERS_PAGE } from '@/areas/pay/dialog/ending'
import type PayDialog from '@/areas/pay/payDialog.vue'
import type { IsAgreed } from '@/areas/pay/types'
import type { CheckoutLine } from '@/common/api/cart'
import { pageAddress } from '@/common/method/url'
import { goodsSubject } from '@/common/payments'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'
import { orderable, removalQuestion, removeGoods } from './lines'
import { tellChange } from './notices'
import type { Order } from './order'
import type { Offer, Preview } from './preview'
import { findMissing, mayReserve } from './validation'

interface SubmitHost {
  preview: Preview
  showError(message: string): void
  reloadWays(): void
  auth: Placed<typeof VAuth>
  modal: Placed<typeof VModal>
  extFields: Placed<typeof ExtFields>
  realDialog: Placed<typeof RealDialog>
  payDialog: Placed<typeof PayDialog>
}

/** Checks the order, and hands it to the payment sheet, which creates it. */
export function useSubmit(order: Order, host: SubmitHost) {
  const services = useApp()
  const { store, token, payments, warehouse, goPage } = services
  const { preview, showError, reloadWays } = host
  const holdsAddress = useAddressCheck()

  /** What must be put right before the order can go: it is offered, and the buyer submits anew. */
  function findDetour() {
    const { address, delivery, result } = order
    if (preview.errorType === 'noSign')
      return {
        question: signingQuestion(preview.errMsg),
        take: () => goPage(SIGNING_PAGE),
      }
    if (preview.errMsg) return { take: preview.run }
    if (delivery.needChooseAddress && address && result.wrong_address) {
      const content = result.wrong_address.msg || '由于地址行政区划更新，请您重新编辑配送地址'
      return {
        question: { content, confirmText: '编辑', cancelText: '取消' },
        take: () => goPage(pageAddress('/pages/me/address_edit', { m: address.addr_id, c: 1 })),
      }
    }
    const content = removalQuestion(order.lines)
    if (!content) return undefined
    // A member's order is shipped whole or not at all.
    if (order.specilObj?.sourceOrderId)
      return {
        question: {
          content: '部分商品云仓库存不足。该订单须一次发齐，请补足库存后再发货',
          confirmText: '知道了',
        },
      }
    if (!orderable(order.lines).length)
      return {
        question: {
          content: '所选商品均不支持下单，请更换配送方式或重新选择商品',
          confirmText: '知道了',
        },
      }
    return {
      question: { content, confirmText: '确定', cancelText: '取消' },
      take() {
        order.lines = removeGoods(order.lines)
        preview.run()
      },
    }
  }

  async function validateGoods({ ask }: Steps) {
    const detour = findDetour()
    if (detour?.question) await ask(host.modal.value?.show(detour.question))
    detour?.take?.()
    if (detour || !preview.hasLoaded) return false
    const missing = findMissing(order) ?? (await host.extFields.value?.validateFields())
    if (typeof missing === 'string') showError(missing)
    return typeof missing !== 'string'
  }

  /** Right after a payment that isn't confirmed, or an order without an answer, buying again may be a mistake. */
  async function confirmSecond({ ask }: Steps) {
    const paidFor = (line: CheckoutLine) => payments.find(goodsSubject(line.goods_id))
    // What has ended since holds nobody up.
    await payments.askAll()
    const line = order.lines.find(paidFor)
    const before = line && paidFor(line)
    if (!before) return
    const reason = before.name ? '有一笔支付正在确认中' : '上一次下单没有收到结果'
    const content = `“${line.goods_name}”${reason}，请先查看订单，避免重复购买`
    const choice = { content, confirmText: '继续下单', cancelText: '查看订单' }
    const goesOn = await ask(platform.feedback.modal(choice))
    if (goesOn === false) goPage(ORDERS_PAGE)
    if (!goesOn) return Promise.reject()
    if (!before.name) payments.end(before.subject)
  }

  /** None where the order brings its own or goes without. */
  const chosenAddress = () =>
    order.delivery.needChooseAddress && !order.specilObj?.address ? order.address : undefined

  /** A promotion may have ended since. */
  async function holdsPrice(offer: Offer, isAgreed: IsAgreed) {
    const { total } = order.result
    if (await offer.holds(isAgreed)) return true
    if (await preview.atRest()) tellChange(order, total)
    return false
  }

  return useAction(async (steps) => {
    const { ask } = steps
    const shown = preview.hasLoaded ? order.result.total : undefined
    await ask(host.auth.value?.subscribe('order', { noMoal: true }), { busy: true })
    // What is ordered must be what was priced.
    await ask(preview.atRest(), { busy: true })
    if (!(await validateGoods(steps))) return
    // From here on, the order goes as it is or not at all, whatever the page makes of it behind a dialog.
    const offer = preview.offer()
    if (!offer) return
    const { isReserve, policyId, result } = order
    const address = chosenAddress()
    const total = shown ?? result.total
    const { select, shop } = order.choice.stockIn
    const isBookedIn = order.isShowStoreSelect && select
    const needsIdentity = orderable(order.lines).some(({ id_required }) => id_required)
    if (isBookedIn && !shop) return showError('请选择入库门店')
    if (isReserve && !mayReserve(store.mine.warehouse, warehouse.agent?.level))
      return platform.feedback.toast('该等级不可使用云仓备货')
    await confirmSecond(steps)
    const identity = await ask(host.realDialog.value?.getReal(needsIdentity))
    if (order.result.total > total) return tellChange(order)

    const paying = host.payDialog.value?.show({
      url: isReserve ? '/api/reserve/commit' : '/api/order/create',
      data: { ...offer.body, ...identity, inStockShopId: isBookedIn ? shop?.shop_id : undefined },
      cfg: { type: 'post', isJson: true, loading: true, noAlert: true, header: policyHeader(policyId) },
      mayGo: async (isAgreed) => (await holdsAddress(address)) && holdsPrice(offer, isAgreed),
    })
    await ask(
      paying?.fail((message) => {
        if (!message) return
        showError(message)
        // Without a login, the next one is offered instead.
        if (!token.token) return
        // A price that has fallen may leave less room for points or a coupon, and a balance may be spent elsewhere.
        preview.run()
        reloadWays()
      }),
    )
  })
}
