import { ref, shallowRef } from 'vue'
import type { CommunityNote } from '@/common/api/content/notes'
import { toPx } from '@/platform/size'
import { coverOf, isKnownType, type PlacedNote } from '../notes'

/** Gives a picture's width by its height; nothing when it doesn't load. */
type Measure = (address: string) => Promise<number | undefined>

/** A cover that takes longer is given up, so that it doesn't hold back its batch. */
const PATIENCE_MS = 4000
const SQUARE = 1

export const measurePicture: Measure = (address) =>
  new Promise((resolve) => {
    const picture = new Image()
    const timer = setTimeout(end, PATIENCE_MS)
    function end() {
      clearTimeout(timer)
      resolve(picture.naturalWidth / picture.naturalHeight || undefined)
    }
    picture.onload = end
    picture.onerror = end
    picture.src = address
  })

/** What a card counts for when the columns are compared. */
function heightOf({ ratio }: PlacedNote) {
  const cover = ratio ? (2 * toPx((toPx(750) - 20) / 2 - 20)) / ratio : 0
  return Math.round((cover + 2 * toPx(148)) * 100) / 100
}

/** Two columns that are kept level. A card has its shape before it is placed, so none ever moves. */
export function createWaterfall(measure: Measure) {
  const ratios = new Map<number, number>()
  const columns = shallowRef<[PlacedNote[], PlacedNote[]]>([[], []])
  const isMeasuring = ref(false)
  /** Batches are measured side by side, and placed in the order in which they came. */
  let queue: { notes: CommunityNote[]; isMeasured: boolean }[] = []
  let heights: [number, number] = [0, 0]
  /** A note that comes once more, as to whoever has signed in, stays where it is. */
  const placed = new Map<number, PlacedNote>()

  function place(notes: CommunityNote[]) {
    const next: typeof columns.value = [[...columns.value[0]], [...columns.value[1]]]
    for (const note of notes) {
      const held = placed.get(note.id)
      if (held) {
        held.note = note
        continue
      }
      const card = { note, ratio: isKnownType(note) ? (ratios.get(note.id) ?? SQUARE) : undefined }
      placed.set(note.id, card)
      const side = heights[0] > heights[1] ? 1 : 0
      next[side].push(card)
      heights[side] += heightOf(card)
    }
    columns.value = next
  }

  async function learn(note: CommunityNote) {
    const cover = coverOf(note)
    const ratio = cover && (await measure(cover))
    if (ratio) ratios.set(note.id, ratio)
  }

  async function add(notes: CommunityNote[]) {
    const batch = { notes, isMeasured: false }
    queue.push(batch)
    isMeasuring.value = true
    const unknown = notes.filter(({ id }) => !ratios.has(id))
    if (unknown.length) await Promise.all(unknown.map(learn))
    batch.isMeasured = true
    while (queue[0]?.isMeasured) place(queue.shift()?.notes ?? [])
    isMeasuring.value = queue.length > 0
  }

  /** What has been measured stays known. */
  function clear() {
    queue = []
    heights = [0, 0]
    placed.clear()
    columns.value = [[], []]
    isMeasuring.value = false
  }

  return { columns, isMeasuring, add, clear }
}
