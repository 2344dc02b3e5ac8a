import type { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { isPermitted } from '@/common/store/rights'
import type { ModalOptions } from '@/components/dialog/vModal.vue'

const NO_RIGHT = { content: '当前暂无账户操作权限，请联系公司', confirmText: '知道了' }

/** Gives the check before an action on an account. Who may not move money is told so in the page's dialog. */
export function useOperateCheck(modal: {
  readonly value: { show(options: ModalOptions): Deferred<void, unknown> } | null
}) {
  const services = useApp()
  return async function mayOperate(): Promise<boolean> {
    const isAllowed = await isPermitted(services, 'operate')
    if (!isAllowed) modal.value?.show(NO_RIGHT)
    return isAllowed
  }
}
