const files = new Map<string, File>()

/** Holds a picked, drawn or downloaded file for as long as the app runs; its path shows and uploads it. */
export function keepFile(content: Blob, name: string): string {
  const file = content instanceof File ? content : new File([content], name, { type: content.type })
  const path = URL.createObjectURL(file)
  files.set(path, file)
  return path
}

/** The file at a local path, or the one that an address leads to. */
export async function readFile(path: string): Promise<File> {
  const held = files.get(path)
  if (held) return held
  const answer = await fetch(path)
  if (!answer.ok) throw new Error(`No file at ${path}`)
  const content = await answer.blob()
  return new File([content], fileName(path), { type: content.type })
}

export function fileName(url: string): string {
  return url.split(/[?#]/)[0]?.split('/').at(-1) || 'file'
}
