import { platform } from './current'
import { FILE_TIMEOUT, fetchWithin, readPieces } from './fetchWithin'
import type { PageEntry } from './pages'

interface Held {
  file: File
  /** Makes it small enough to send. */
  lighten?: (file: File) => Promise<File>
  /** What is sent of it, once that was asked for. */
  sent?: Promise<File>
}

const files = new Map<string, Held>()

/** What is under way with a file when its page closes, such as an upload, may still need it. */
const GRACE_MS = 60_000

interface Keeping extends Pick<Held, 'lighten'> {
  /** The page on which the file was asked for: another may lie on top by the time it is there. */
  page?: PageEntry
}

/** Holds a picked, drawn or downloaded file until its page closes; its path shows and uploads it. */
export function keepFile(
  content: Blob,
  name: string,
  { lighten, page = platform.pages.current() }: Keeping = {},
): string {
  const file = content instanceof File ? content : new File([content], name, { type: content.type })
  const path = URL.createObjectURL(file)
  files.set(path, { file, lighten })
  function drop() {
    files.delete(path)
    URL.revokeObjectURL(path)
  }
  const dropLater = () => void setTimeout(drop, GRACE_MS)
  if (page && platform.pages.entries.includes(page)) page.listeners.add({ onUnload: dropLater })
  else dropLater()
  return path
}

/** The file at a local path, or the one that an address leads to. */
export async function readFile(path: string): Promise<File> {
  const held = files.get(path)
  if (held) return held.file
  const content = await fetchWithin({ url: path, timeout: FILE_TIMEOUT }, async (answer, restart) =>
    answer.ok ? readPieces(answer, restart) : undefined,
  )
  if (!content) throw new Error(`No file at ${path}`)
  return new File([content], fileName(path), { type: content.type })
}

/** The same as it is sent: a photo that was picked to be compressed is, once somebody needs it. */
export function readSentFile(path: string): Promise<File> {
  const held = files.get(path)
  if (!held?.lighten) return readFile(path)
  held.sent ??= held.lighten(held.file)
  return held.sent
}

export function fileName(url: string): string {
  return url.split(/[?#]/)[0]?.split('/').at(-1) || 'file'
}
