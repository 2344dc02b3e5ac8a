import { getLuma, toRgb } from '../method/colour'

function getFontColour(colour: string): string {
  if (colour === '#231815') return '#dbb289'
  return getLuma(colour) >= 0.85 ? '#333333' : '#ffffff'
}

/** The style text that puts the tenant's colour on a page. */
export function toPageStyle(colour: string): string {
  const font = colour && getFontColour(colour)
  const numbers = (of: string) => (of ? toRgb(of).join(',') : '')
  return `--mainColor:${colour};--mainColorRGB: ${numbers(colour)};--fontColor:${font};--fontColorRGB: ${numbers(font)};`
}
