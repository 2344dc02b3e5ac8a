interface Size {
  width: number
  height: number
}

/** The middle part of a picture that fills a box without being stretched. */
export function cropTo(picture: Size, box: Size) {
  const scale = Math.max(box.width / picture.width, box.height / picture.height)
  const width = box.width / scale
  const height = box.height / scale
  return { x: (picture.width - width) / 2, y: (picture.height - height) / 2, width, height }
}

/** Breaks a text into rows of at most the given width; the end of one that needs more rows is cut. */
export function wrapText(
  text: string,
  { width = Number.POSITIVE_INFINITY, rows = 1 }: { width?: number; rows?: number },
  measure: (text: string) => number,
): string[] {
  const lines: string[] = []
  let line = ''
  for (const character of text) {
    if (line && measure(line + character) > width) {
      if (lines.length === rows - 1) return [...lines, `${[...line].slice(0, -2).join('')}....`]
      lines.push(line)
      line = ''
    }
    line += character
  }
  return [...lines, line]
}
