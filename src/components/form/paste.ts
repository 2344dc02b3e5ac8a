import { digitsOf } from '@/common/method/text'

/** Blanks and dashes in a copied number would take the room of its last digits. */
export function pasteAs(read: (text: string) => string, event: ClipboardEvent) {
  const text = event.clipboardData?.getData('text') ?? ''
  const number = read(text)
  if (number === text) return
  event.preventDefault()
  document.execCommand('insertText', false, number)
}

export const pasteDigits = (event: ClipboardEvent) => pasteAs(digitsOf, event)
