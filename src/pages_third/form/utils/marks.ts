/** A line of a chooser. */
export interface Markable {
  checked: boolean
}

/** Marks a line, or takes its mark back. Where only one may be chosen, the others lose theirs. */
export function mark(lines: Markable[], line: Markable, checked: boolean, multiply: unknown) {
  if (!multiply) for (const other of lines) other.checked = false
  line.checked = checked
}

/** Whether a page that comes may mark the field's own records: not beside a single choice made since. */
export const takesHeld = (lines: Markable[], multiply: unknown) =>
  !!multiply || !lines.some(({ checked }) => checked)
