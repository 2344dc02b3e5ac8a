export interface Scanner {
  /** Opens the camera and resolves with the text of the code; rejects when the user leaves. */
  scan(): Promise<string>
  /** Listens to the scanner that some handheld devices have. Returns the function that ends it. */
  onHardwareScan(handler: (text: string) => void): () => void
}

/** Between two characters of a scanner pass a few milliseconds, between those of a person many more. */
const TYPING_PAUSE = 300

const isField = (target: EventTarget | null) =>
  target instanceof HTMLElement && !!target.closest('input, textarea, [contenteditable]')

export const scanner: Scanner = {
  async scan() {
    const { scanCode } = await import('./sheets/choosers')
    return scanCode()
  },
  /** To a browser a hardware scanner is a keyboard that types the code and ends it with Enter. */
  onHardwareScan(handler) {
    let text = ''
    let last = 0
    const onKey = (event: KeyboardEvent) => {
      if (isField(event.target)) return
      if (event.timeStamp - last > TYPING_PAUSE) text = ''
      last = event.timeStamp
      if (event.key.length === 1) text += event.key
      if (event.key !== 'Enter' || !text) return
      event.preventDefault()
      handler(text)
      text = ''
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  },
}
