import { scanCode } from './sheets/choosers'

export interface Scanner {
  /** Opens the camera and resolves with the text of the code; rejects when the user leaves. */
  scan(): Promise<string>
  /** Listens to the scanner that some handheld devices have. Returns the function that ends it. */
  onHardwareScan(handler: (text: string) => void): () => void
}

/** Between two characters of a scanner pass a few milliseconds, between those of a person many more. */
const TYPING_PAUSE = 300
/** In a field people type too, so only what is faster and longer than this counts as a scan. */
const IN_FIELD = { pause: 50, length: 4 }

const fieldOf = ({ target }: Event) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined

export const scanner: Scanner = {
  scan: scanCode,
  /** To a browser a hardware scanner is a keyboard that types the code and ends it with Enter. */
  onHardwareScan(handler) {
    let text = ''
    let last = 0
    /** What the focused field held before the scanner typed into it. */
    let before = ''
    const onKey = (event: KeyboardEvent) => {
      const field = fieldOf(event)
      // Many iPhones give their keys no time. Elsewhere it tells more than the clock: a busy phone hears late of keys.
      const now = event.timeStamp || performance.now()
      if (event.repeat || now - last > (field ? IN_FIELD.pause : TYPING_PAUSE)) text = ''
      last = now
      if (!text) before = field?.value ?? ''
      if (event.key?.length === 1) text += event.key
      if (event.key !== 'Enter') return
      const scanned = text
      text = ''
      if (scanned.length < (field ? IN_FIELD.length : 1)) return
      event.preventDefault()
      if (field) {
        field.value = before
        field.dispatchEvent(new Event('input', { bubbles: true }))
      }
      handler(scanned)
    }
    window.addEventListener('keydown', onKey, true)
    return () => window.removeEventListener('keydown', onKey, true)
  },
}
