import type { ModalOptions } from '../feedback'
import { hasStandIns } from '../release'
import ChoiceSheet from './choiceSheet.vue'
import ModalDialog from './modalDialog.vue'
import { present } from './present'

interface Choice {
  text: string
  note?: string
}

export const showModal = (options: ModalOptions) => present<boolean>(ModalDialog, { ...options })

/** Resolves with the position of the chosen row, or -1 when the user leaves. */
export const choose = async (rows: Choice[], title?: string, note?: string) =>
  (await present<number>(ChoiceSheet, { rows, title, note })) ?? -1

export const showActions = (rows: string[]) => choose(rows.map((text) => ({ text })))

/**
 * Stands in for what a browser can't do: the user picks how it ends, and gets the value written beside the
 * chosen text. Undefined when the user leaves, and for customers, who are told that it can't be done here.
 */
export async function chooseOutcome<T>(
  title: string,
  outcomes: Record<string, T>,
  note = '浏览器中请选择结果',
): Promise<T | undefined> {
  if (!hasStandIns) {
    await showModal({ content: '网页中无法使用此功能', confirmText: '知道了', cancelText: '' })
    return undefined
  }
  const texts = Object.keys(outcomes)
  const position = await choose(
    texts.map((text) => ({ text })),
    title,
    note,
  )
  return outcomes[texts[position] ?? '']
}
