import type { Component } from 'vue'
import type { WidgetType } from '@/common/api/form'
import AreaControl from './areaControl.vue'
import AttachControl from './attachControl.vue'
import AttachCount from './attachCount.vue'
import CascaderControl from './cascaderControl.vue'
import CheckControl from './checkControl.vue'
import type { FieldEditor } from './editor'
import ImageControl from './imageControl.vue'
import NumberControl from './numberControl.vue'
import OcrControl from './ocrControl.vue'
import RelationControl from './relationControl.vue'
import SelectControl from './selectControl.vue'
import ShownControl from './shownControl.vue'
import SubtableControl from './subtableControl.vue'
import SwitchControl from './switchControl.vue'
import TextControl from './textControl.vue'
import TimeControl from './timeControl.vue'

type ControlView = Component<{ editor: FieldEditor }>

export interface Control {
  view: ControlView
  /** Stands at the end of the label's line. */
  aside?: ControlView
}

/**
 * The control of each widget type; a type without one shows only its label. A control that holds fields of its
 * own draws each with its slot `rowField`, given a `RowField`.
 */
export const controls: Partial<Record<WidgetType, Control>> = {
  text: { view: TextControl },
  number: { view: NumberControl },
  date: { view: TimeControl },
  datetime: { view: TimeControl },
  time: { view: TimeControl },
  area: { view: AreaControl },
  image: { view: ImageControl },
  ocr: { view: OcrControl },
  check: { view: CheckControl },
  select: { view: SelectControl },
  flowSelect: { view: SelectControl },
  switch: { view: SwitchControl },
  autoNumber: { view: ShownControl },
  summary: { view: ShownControl },
  otherTable: { view: ShownControl },
  relation: { view: RelationControl },
  autoRelation: { view: RelationControl },
  cascader: { view: CascaderControl },
  attachments: { view: AttachControl, aside: AttachCount },
  subTable: { view: SubtableControl },
}
