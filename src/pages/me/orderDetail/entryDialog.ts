import { useTemplateRef } from 'vue'
import type VModal from '@/components/dialog/vModal.vue'
import { platform } from '@/platform'

type Entry<T> = { value: T } | { error: string }

/** Opens the component's `modal`, which holds a field. It stays open until `read` finds a value in that. */
export function useEntryDialog<T>(title: string, read: () => Entry<T>) {
  const modal = useTemplateRef<InstanceType<typeof VModal>>('modal')

  return () =>
    new Promise<T>((resolve, reject) => {
      async function confirmDefer() {
        const entry = read()
        if ('error' in entry) platform.feedback.toast(entry.error)
        else resolve(entry.value)
        return 'value' in entry
      }
      modal.value?.show({ title, confirmText: '确认', cancelText: '取消', confirmDefer }).fail(reject)
    })
}
