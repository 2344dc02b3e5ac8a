/** Code 128: the widths of the bars and gaps of each sign; the last is the stop sign. */
const SIGNS = (
  '212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 ' +
  '113222 123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 ' +
  '212123 212321 232121 111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 ' +
  '113123 113321 133121 313121 211331 231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 ' +
  '314111 221411 431111 111224 111422 121124 121421 141122 141221 112214 112412 122114 122411 142112 142211 ' +
  '241211 221114 413111 241112 134111 111242 121142 121241 114212 124112 124211 411212 421112 421211 212141 ' +
  '214121 412121 111143 111341 131141 114113 114311 411113 411311 113141 114131 311141 411131 211412 211214 ' +
  '211232 2331112'
).split(' ')
const [START_TEXT, START_DIGITS, STOP] = [104, 105, 106]
const MARGIN = 10

/** Pairs of digits take one sign; any other text takes one a letter. */
function toSigns(text: string): number[] {
  if (/^(\d\d)+$/.test(text)) return [START_DIGITS, ...(text.match(/\d\d/g) ?? []).map(Number)]
  return [START_TEXT, ...Array.from(text, (letter) => letter.charCodeAt(0) - 32)]
}

/**
 * A picture of the bar code of a text, with the blank margins that scanners need. Nothing for a text that it
 * can't hold.
 */
export function drawBarcode(text: string): string | undefined {
  if (!/^[ -~]+$/.test(text)) return undefined
  const signs = toSigns(text)
  const check = signs.reduce((sum, sign, place) => sum + sign * Math.max(1, place), 0) % 103
  const widths = [...signs, check, STOP].map((sign) => SIGNS[sign]).join('')
  let at = MARGIN
  let bars = ''
  Array.from(widths, Number).forEach((width, place) => {
    if (place % 2 === 0) bars += `M${at} 0h${width}v40h-${width}z`
    at += width
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${at + MARGIN} 40" preserveAspectRatio="none"><path d="${bars}"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}
