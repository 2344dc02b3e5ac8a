/** The three numbers of a colour written with six hexadecimal digits. */
function toNumbers(colour: string): [number, number, number] {
  const value = Number.parseInt(colour.replace('#', ''), 16)
  return [(value >> 16) & 255, (value >> 8) & 255, value & 255]
}

function getFontColour(colour: string): string {
  if (colour === '#231815') return '#dbb289'
  const [red, green, blue] = toNumbers(colour)
  const luma = (299 * red + 587 * green + 114 * blue) / 255000
  return luma >= 0.85 ? '#333333' : '#ffffff'
}

/** The style text that puts the tenant's colour on a page. */
export function toPageStyle(colour: string): string {
  const font = colour && getFontColour(colour)
  const numbers = (of: string) => (of ? toNumbers(of).join(',') : '')
  return `--mainColor:${colour};--mainColorRGB: ${numbers(colour)};--fontColor:${font};--fontColorRGB: ${numbers(font)};`
}
