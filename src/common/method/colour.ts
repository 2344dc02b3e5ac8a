/** Red, green and blue of a colour written as "#" and six hexadecimal digits. */
export function toRgb(colour: string): [number, number, number] {
  const value = Number.parseInt(colour.replace('#', '').slice(0, 6), 16)
  return [(value >> 16) & 255, (value >> 8) & 255, value & 255]
}

/** How bright a colour looks, from 0 (black) to 1 (white). */
export function getLuma(colour: string): number {
  const [red, green, blue] = toRgb(colour)
  return (299 * red + 587 * green + 114 * blue) / 255000
}
