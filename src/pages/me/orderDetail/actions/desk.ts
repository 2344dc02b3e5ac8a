import type { OrderRecord } from '@/common/api/order'
import type { Deferred } from '@/common/deferred'
import type { ModalOptions } from '@/components/dialog/vModal.vue'
import type { Load } from '@/components/page/load'
import type { ShowPicker } from '@/components/picker/vPicker.vue'
import { platform } from '@/platform'

/** What the page gives its actions: the load of the order, and the ways to ask the user. */
export interface Desk {
  load: Load<OrderRecord | null>
  /** With "确定" and "取消", unless the options name other buttons. */
  confirm(options: ModalOptions): Deferred<void, unknown> | undefined
  picker(): { show: ShowPicker } | null
  askCode(): Promise<string> | undefined
  /** Resolves with the fen to take off. */
  askDiscount(): Promise<number> | undefined
}

/** Tells of a success and shows the order as it is now. */
export function succeed({ load }: Pick<Desk, 'load'>, text: string, icon?: 'success') {
  platform.feedback.toast(text, { icon })
  return load.reload()
}
