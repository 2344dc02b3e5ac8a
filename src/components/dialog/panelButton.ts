/** A button that a caller describes. Style classes: "white" draws it outlined. */
export interface PanelButton {
  text: string
  cls?: string
  fn?: () => void
}

export type PanelButtons = string | PanelButton | (string | PanelButton)[]

export const toButtons = (given: PanelButtons): PanelButton[] =>
  [given].flat().map((button) => (typeof button === 'string' ? { text: button } : button))

export const buttonClass = (cls = '') => ['btn', cls, { main: !cls.includes('white') }]
