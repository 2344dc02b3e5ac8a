import type { ShallowRef } from 'vue'
import { SIGNING_PAGE, signingQuestion } from '@/areas/account/signing'
import type VAuth from '@/areas/account/vAuth.vue'
import type ExtFields from '@/areas/checkout/extFields.vue'
import type RealDialog from '@/areas/checkout/realDialog.vue'
import type StoreSelect from '@/areas/checkout/storeSelect.vue'
import type PayDialog from '@/areas/pay/payDialog.vue'
import type { OrderBody } from '@/common/api/checkout'
import { pageAddress } from '@/common/method/url'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import { type Steps, useAction } from '@/components/action/action'
import type VModal from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'
import { removalQuestion, removeGoods } from './lines'
import type { Order } from './order'
import type { Preview } from './preview'
import { findMissing, mayReserve } from './validation'

type Placed<Component extends new () => unknown> = Readonly<ShallowRef<InstanceType<Component> | null>>

interface SubmitHost {
  preview: Preview
  getBody(which: { onlySupported: true }): OrderBody | undefined
  showError(message: string): void
  auth: Placed<typeof VAuth>
  modal: Placed<typeof VModal>
  extFields: Placed<typeof ExtFields>
  realDialog: Placed<typeof RealDialog>
  storeSelect: Placed<typeof StoreSelect>
  payDialog: Placed<typeof PayDialog>
}

/** Checks the order, and hands it to the payment sheet, which creates it. */
export function useSubmit(order: Order, host: SubmitHost) {
  const { store, warehouse, goPage } = useApp()
  const { preview, showError } = host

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
    const content = removalQuestion(store.nowList)
    if (!content) return undefined
    // A member's order is shipped whole or not at all.
    if (order.specilObj?.sourceOrderId)
      return { question: { content: '部分商品无法从云仓发出，请备齐后再一次发货', confirmText: '知道了' } }
    return {
      question: { content, confirmText: '确定', cancelText: '取消' },
      take() {
        store.setNowList(removeGoods(store.nowList))
        preview.run()
      },
    }
  }

  async function validateGoods({ ask }: Steps) {
    const detour = findDetour()
    if (detour?.question) await ask(host.modal.value?.show(detour.question))
    detour?.take?.()
    if (detour || !preview.hasLoaded) return false
    const missing = findMissing(order) ?? host.extFields.value?.validateFields()
    if (typeof missing === 'string') showError(missing)
    return typeof missing !== 'string'
  }

  return useAction(async (steps) => {
    const { ask } = steps
    await ask(host.auth.value?.subscribe('order', { noMoal: true }), { busy: true })
    // What is ordered must be what was priced.
    await ask(preview.atRest(), { busy: true })
    if (!(await validateGoods(steps))) return
    const needsIdentity = store.nowList.some(({ id_required, _disabled }) => id_required && !_disabled)
    const identity = await ask(host.realDialog.value?.getReal(needsIdentity))
    if (order.isReserve && !mayReserve(store.mine.warehouse, warehouse.agent?.level))
      return platform.feedback.toast('该等级不可使用云仓备货')

    const body = host.getBody({ onlySupported: true })
    const stockIn = host.storeSelect.value?.submit()
    if (!body) return
    if (stockIn?.select && !stockIn.shop_id) return showError('请选择入库门店')
    const paying = host.payDialog.value?.show({
      url: order.isReserve ? '/api/reserve/commit' : '/api/order/create',
      data: { ...body, ...identity, inStockShopId: stockIn?.select ? stockIn.shop_id : undefined },
      cfg: { type: 'post', isJson: true, loading: true, noAlert: true, header: policyHeader(order.policyId) },
    })
    await ask(paying?.fail((message) => message && showError(message)))
  })
}
