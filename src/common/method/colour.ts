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

export function getLuminance(rgb: number[]): number {
  const [red = 0, green = 0, blue = 0] = rgb.map((part) =>
    part <= 10 ? part / 3294.6 : ((part / 255 + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/** Up to this luminance, text has a contrast of 4.5:1 on white, on the grey ground and on a light tint. */
const READABLE = 0.138

/** The colour, darkened just enough to be read as text on the app's light surfaces. */
export function toReadable(colour: string): string {
  let rgb: number[] = toRgb(colour)
  while (getLuminance(rgb) > READABLE) rgb = rgb.map((part) => Math.floor(part * 0.98))
  return `rgb(${rgb.join(', ')})`
}
