/*
 * Writes a PDF by hand: paragraphs are cut into lines, the lines become one content stream, and
 * the objects are joined with a table of their offsets. The objects refer to each other by their
 * places in the list, counted from 1, so their order matters.
 */
import type { Media } from './webPage'

/**
 * 36 full-width signs of 13 points take 468, so a line that begins at 60 ends at 528 on a page 595
 * wide.
 */
const SIGNS_A_LINE = 36

const inHex = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex')

const linesOf = (paragraph: string) => paragraph.match(new RegExp(`.{1,${SIGNS_A_LINE}}`, 'gu')) ?? ['']

/** One page of text. It brings no font: each reader has one for Chinese. */
export function pdf(paragraphs: string[]): Media {
  const lines = paragraphs.flatMap(linesOf).map((line) => `<${inHex(line)}> '`)
  const text = `BT /F1 13 Tf 22 TL 60 790 Td ${lines.join(' ')} ET`
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${text.length}>>stream\n${text}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UTF16-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/FontDescriptor 7 0 R/W[1 95 500]' +
      '/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0' +
      '/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ]
  let content = '%PDF-1.5\n'
  const places = objects.map((object, at) => {
    // The offset has to be in bytes. Counting characters gives the same only while everything
    // written is ASCII, which is why the text is in hex.
    const place = content.length
    content += `${at + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const size = objects.length + 1
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`
  const end = `trailer<</Size ${size}/Root 1 0 R>>\nstartxref\n${content.length}\n%%EOF`
  return { type: 'application/pdf', content: content + table + end }
}
