import { scanCode } from './sheets/choosers'

export interface Scanner {
  /** Opens the camera and resolves with the text of the code; rejects when the user leaves. */
  scan(): Promise<string>
  /**
   * Listens to the scanner of a handheld device or a till. Returns the function that ends it.
   * A sheet takes the codes from the pages below, and leaves alone what a hand types. With a `field`, only what is
   * scanned into that is heard; into a search, nobody else hears it.
   */
  onHardwareScan(
    handler: (text: string) => void,
    how?: { isSheet?: boolean; field?: () => HTMLInputElement | null },
  ): () => void
}

/** After such a pause, another code begins. */
const PAUSE = 300
/** In a field people type too, so only what is longer and on average faster than this counts as a scan. */
const IN_FIELD = { pause: 150, average: 50, length: 4 }
/** Some handhelds name the keys of their digits only. */
const UNNAMED = '\0'

/** The handlers of open sheets. */
const sheets = new Set<(text: string) => void>()

const fieldOf = ({ target }: Event) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined

export const scanner: Scanner = {
  scan: scanCode,
  /** To a browser a hardware scanner is a keyboard that types the code and ends it with Enter. */
  onHardwareScan(handler, { isSheet = false, field: own } = {}) {
    let text = ''
    let first = 0
    let last = 0
    /** What the focused field held before the scanner typed into it. */
    let before = ''
    const onKey = (event: KeyboardEvent) => {
      const field = fieldOf(event)
      if (own ? field !== own() : (sheets.size && !isSheet) || field?.type === 'search') return
      const isTypedOn = field || isSheet
      // Many iPhones give their keys no time. Elsewhere it tells more than the clock: a busy phone hears late of keys.
      const now = event.timeStamp || performance.now()
      if (event.repeat || now - last > (isTypedOn ? IN_FIELD.pause : PAUSE)) text = ''
      last = now
      if (!text) {
        first = now
        before = field?.value ?? ''
      }
      if (event.key?.length === 1) text += event.key
      else if (field?.type === 'search' && event.key === 'Unidentified') text += UNNAMED
      if (event.key !== 'Enter') return
      const scanned = text
      text = ''
      // Space and Enter press buttons.
      if (scanned.trim().length < (isTypedOn ? IN_FIELD.length : 1)) return
      if (isTypedOn && now - first > IN_FIELD.average * scanned.length) return
      // The search holds the whole code, and looks for it.
      if (scanned.includes(UNNAMED)) return
      event.preventDefault()
      if (field) {
        field.value = before
        field.dispatchEvent(new Event('input', { bubbles: true }))
      }
      handler(scanned)
    }
    if (isSheet) sheets.add(handler)
    window.addEventListener('keydown', onKey, true)
    return () => {
      sheets.delete(handler)
      window.removeEventListener('keydown', onKey, true)
    }
  },
}
