/*
 * Turns a certificate into strokes and has them painted at 0.7 of their size. The identity number
 * is masked before either layout sees the record. A record with a `showFormat` is laid out item by
 * item from that, and one without gets the fixed layout of 750 by 1206. When painting fails, the
 * promise rejects with an object that holds one fixed message.
 */
import type { AgentCertificate, CertificateLayoutItem } from '@/common/api/agent/certificate'
import { PAINTING_FAILED, paintSheet, type Sheet, type Stroke } from './painter'

const GOLD = '#DAA74F'
const GREY = '#bfbfbf'

/**
 * The length stays the same: 18 characters become the first four, ten stars and the last four. Up
 * to eight characters come back as they are, and no id gives an empty text.
 */
export const maskId = (id?: string | null) =>
  id && id.length > 8 ? id.slice(0, 4) + '*'.repeat(id.length - 8) + id.slice(-4) : (id ?? '')

/** A Latin character counts as half the font size. The one that opens a line isn't counted: layouts allow for that. */
export function wrapLines(text: string, width: number, size: number, most: number): string[] {
  const lines = ['']
  let measure = 0
  for (const [at, character] of [...text].entries()) {
    measure += character > '\u00ff' ? 2 : 1
    // With width 60 and size 20, three Chinese characters measure 6 × 20 / 2 = 60 and still fit;
    // the fourth makes 80 and opens a new line. As `measure` then restarts at 0, that line holds
    // four. `at` keeps a first character that is too wide from leaving an empty line above it.
    if (at && (measure * size) / 2 > width) {
      lines.push(character)
      measure = 0
    } else lines[lines.length - 1] += character
  }
  if (lines.length <= most) return lines
  // The last line that is kept gives up its last two characters for the dots: "四五六七" becomes
  // "四五....".
  return [...lines.slice(0, most - 1), `${[...(lines[most - 1] ?? '')].slice(0, -2).join('')}....`]
}

function strokesOf(item: CertificateLayoutItem, record: AgentCertificate): Stroke[] {
  const [x, y, w, h] = [Number(item.x ?? 0), Number(item.y ?? 0), Number(item.w ?? 0), Number(item.h ?? 0)]
  // `lei` names the field of the record to show. A name the record lacks, or a null value, gives
  // an empty text, and the item's own picture or text is used instead.
  const field = String(Object.entries(record).find(([name]) => name === item.lei)?.[1] ?? '')
  if (item.type === 'img') return [{ picture: field || item.img, box: [x, y, w, h], round: !!item.radius }]
  if (item.type !== 'text') return []
  const own = field || item.text || ''
  // The replacement is a function so that a "$&" or "$1" within the value is drawn as it stands
  // and not read as a pattern.
  const text = item.template ? item.template.replace(/\$\{text\}/g, () => own) : own
  // A size that is missing, zero or not a number falls back to 28.
  const size = Number(item.size) || 28
  const look = { text, x, y, size: Math.round(size), color: item.color || '#fff', center: !!item.center }
  if (w > 0)
    return wrapLines(text, w, size, 100).map((text, at) => ({
      ...look,
      text,
      y: Math.round(y + 1.4 * size * at),
    }))
  // Bold is made by drawing the text twice, once a unit higher and once a unit further left.
  return item.bold
    ? [
        { ...look, y: y - 1 },
        { ...look, x: x - 1 },
      ]
    : [look]
}

function defaultStrokes(record: AgentCertificate, background: string): Stroke[] {
  const { agentName, certiNum, deadLine, idNum, levelName } = record
  const head = (text: string, y: number, size: number) => ({
    text,
    x: 375,
    y,
    size,
    color: GOLD,
    center: true,
  })
  // Gives a list, so that a missing text spreads to nothing and leaves no stroke behind.
  const line = (text: string | undefined, x: number, y: number, size: number) =>
    text ? [{ text, x, y, size, color: GREY }] : []
  const block = (text: string | undefined, y: number, size: number, most: number) =>
    wrapLines(text ?? '', 590, size, most).flatMap((part, at) => line(part, 76, y + 40 * at, size))
  // Allows 26 for each character of the name, the font size of the line above it: a name of three
  // gets a rule 78 long.
  const underline: Stroke = { rule: [160, 475, 26 * (agentName?.length ?? 0), 1], color: GREY }
  // Strokes are painted in this order, so the background has to come first or it would cover the
  // rest.
  return [
    { picture: record.background || background, box: [0, 0, 750, 1206] },
    { picture: record.logo, box: [303, 40, 144, 144], round: true },
    head('授权证书', 220, 60),
    ...(certiNum ? [head(`证书编号：${certiNum}`, 300, 30)] : []),
    ...(deadLine ? [{ ...head(`授权期限：${deadLine}`, 370, 26), middle: true }] : []),
    ...(agentName ? [...line(`兹授权 ${agentName}`, 90, 445, 26), underline] : []),
    ...block(record.imPower, 500, 28, 3),
    ...line(idNum && `身份证号：${idNum}`, 76, 640, 28),
    ...line(levelName && `授权级别：${levelName}`, 76, 685, 28),
    ...line('声明：', 76, 740, 24),
    ...block(record.desc, 775, 22, 8),
    { picture: record.qrcode, box: [76, 1044, 120, 120] },
    ...line('特此授权', 228, 1051, 24),
    ...line(record.companyName, 228, 1089, 24),
    ...line(record.imPowerTime, 228, 1127, 24),
    { picture: record.cachet, box: [506, 1022, 160, 160] },
  ]
}

export function layCertificate(certificate: AgentCertificate, background: string): Sheet {
  // Masks a copy, so the caller's certificate keeps its full number.
  const record = { ...certificate, idNum: maskId(certificate.idNum) }
  if (!record.showFormat) return { width: 750, height: 1206, strokes: defaultStrokes(record, background) }
  const { width, height, list } = record.showFormat
  return { width, height, strokes: (list ?? []).flatMap((item) => strokesOf(item, record)) }
}

export const paintCertificate = (certificate: AgentCertificate, background: string) =>
  paintSheet(layCertificate(certificate, background), 0.7).catch(() =>
    Promise.reject({ msg: PAINTING_FAILED }),
  )
