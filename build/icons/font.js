/*
 * Turns icons with a name, a picture and a code point into a compressed WOFF2 font, by way of an
 * SVG font and a TrueType one.
 */
import icons from '@iconify-json/ri/icons.json' with { type: 'json' }
import svg2ttf from 'svg2ttf'
import svgpath from 'svgpath'
import { compress } from 'wawoff2'

const EM = 1200
/** Lifts the pictures' middle to that of the text beside them. */
const DESCENT = EM * 0.14

function pathOf(name, picture) {
  const path = icons.icons[picture]?.body.match(/^<path fill="currentColor" d="([^"]+)"\/>$/)?.[1]
  if (!path) throw new Error(`Icon "${name}": the set has no plain picture "${picture}"`)
  return path
}

export function toFont(glyphs) {
  const scale = EM / icons.height
  const drawn = glyphs.map(({ name, picture, code }) => {
    // A font's y axis points up and a picture's down, hence the negative scale. The shift then
    // puts the picture's top at 1200 - 168 = 1032 and its bottom at -168, which are the ascent and
    // descent declared below.
    const outline = svgpath(pathOf(name, picture))
      .scale(scale, -scale)
      .translate(0, EM - DESCENT)
      .round(0)
    return `<glyph glyph-name="${name}" unicode="&#x${code.toString(16)};" d="${outline}"/>`
  })
  const svg = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="icons" horiz-adv-x="${EM}">
<font-face font-family="icons" units-per-em="${EM}" ascent="${EM - DESCENT}" descent="${-DESCENT}"/>
<missing-glyph/>${drawn.join('\n')}</font></defs></svg>`
  const copyright = 'Drawn from Remix Icon, licensed under the Apache License 2.0'
  return compress(svg2ttf(svg, { ts: 0, copyright }).buffer)
}
