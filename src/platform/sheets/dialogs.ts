import type { ModalOptions } from '../feedback'
import ChoiceSheet from './ChoiceSheet.vue'
import ModalDialog from './ModalDialog.vue'
import { present } from './present'

export const showModal = async (options: ModalOptions) =>
  (await present<boolean>(ModalDialog, { ...options })) === true

export const showActions = async (rows: string[]) => (await present<number>(ChoiceSheet, { rows })) ?? -1

/**
 * Stands in for what a browser can't do: the user picks how it ends, and gets the value written beside the
 * chosen text. Undefined when the user leaves.
 */
export async function chooseOutcome<T>(
  title: string,
  outcomes: Record<string, T>,
  note = '浏览器中请选择结果',
): Promise<T | undefined> {
  const rows = Object.keys(outcomes)
  const position = await present<number>(ChoiceSheet, { title, note, rows })
  return position === undefined ? undefined : outcomes[rows[position] ?? '']
}
