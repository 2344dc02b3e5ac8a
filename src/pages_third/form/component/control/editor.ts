import type { FieldWidget, WidgetMap } from '../../utils/widgets'

/** What a control gets of the field editor, as its one prop `editor`. A control never changes a widget itself. */
export interface FieldEditor {
  readonly widget: FieldWidget
  /** The other fields of the form; empty in a sub-table's row and in a button's fill form. */
  readonly allItem: WidgetMap
  /** What a value follows from that is only shown: `allItem`, or the row's or the fill form's fields. */
  readonly sources: WidgetMap
  readonly editable: boolean
  readonly isInSubtable: boolean
  /** For an input, or a row, that is empty. */
  readonly placeholder: string
  /** Asked before anything is edited. When it says no, it has told the user. */
  mayEdit(): boolean
  write(value: unknown): void
  /** Writes what the user has chosen. If it is another value, the relation fields that depend on it are emptied. */
  change(value: unknown): void
  /** Only empties them. */
  emptyRelationField(): void
  /** Writes another field of the form. */
  fill(key: string, value: unknown): void
}
