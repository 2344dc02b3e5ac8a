import type VModal from '@/components/dialog/vModal.vue'
import type { Placed } from '@/components/page/placed'
import { platform } from '@/platform'

type Entry<T> = { value: T } | { error: string }

/** Opens a `modal` that holds a field. It stays open until `read` finds a value in that. */
export const askEntry = <T>(modal: Placed<typeof VModal>, title: string, read: () => Entry<T>) =>
  new Promise<T>((resolve, reject) => {
    async function confirmDefer() {
      const entry = read()
      if ('error' in entry) platform.feedback.toast(entry.error)
      else resolve(entry.value)
      return 'value' in entry
    }
    modal.value?.show({ title, confirmText: '确认', cancelText: '取消', confirmDefer }).fail(reject)
  })
