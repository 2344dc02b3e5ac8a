import type { Component } from 'vue'
import type { WidgetType } from '@/common/api/form'
import type { FieldEditor } from './editor'

type ControlView = Component<{ editor: FieldEditor }>

export interface Control {
  view: ControlView
  /** Stands at the end of the label's line. */
  aside?: ControlView
}

/**
 * The control of each widget type; a type without one shows only its label. A control that holds fields of its
 * own draws each with its slot `rowField`, given the widget as `item`.
 */
export const controls: Partial<Record<WidgetType, Control>> = {}
