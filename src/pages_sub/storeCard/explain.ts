import type { Figure } from '@/components/display/figureCells.vue'
import { platform } from '@/platform'

/** A figure whose mark tells what it means. Without a text it has no mark. */
export function explained(label: string, value: Figure['value'], content?: string): Figure {
  if (!content) return { label, value }
  const tap = () =>
    void platform.feedback.modal({ title: label, content, confirmText: '确定', cancelText: '' })
  return { label, value, icon: 'question', tap }
}
