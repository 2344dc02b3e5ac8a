import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { GoodsPicture } from '@/common/api/goods'
import type { World } from './world'

export interface Media {
  type: string
  content: string | Buffer
}

type Icons = Record<string, { body: string }>

/** Soft backgrounds, each a lighter and a deeper colour. */
const tints = [
  ['fff4ee', 'ffe1d3'],
  ['f0f8f1', 'd5eed9'],
  ['eef6fd', 'd3e7f9'],
  ['fdf7e8', 'faeac2'],
  ['f8f1fb', 'ead9f3'],
  ['f3f5f7', 'dfe5eb'],
]

/** Strong backgrounds for white text, each from one corner to the other. */
const hues = {
  red: ['ff7a45', 'e0281c'],
  amber: ['f5a623', 'd9620f'],
  green: ['3dbd7d', '0b7346'],
  blue: ['4fa3ff', '2350d8'],
  violet: ['b06bff', '5f27d6'],
  pink: ['ff7fa8', 'de2f6c'],
  teal: ['2fc6c8', '0c7f95'],
  navy: ['6d82b5', '2c3957'],
}
export type Hue = keyof typeof hues

// Address builders. What a picture shows stands in its path, since the app puts its own query behind it.

/** A square picture; each view has another background. */
export const square = (icon: string, view = 0) => `/media/square/${view}/${icon}.svg`

/** A picture of one of the shapes that people's photos have. */
export const photo = (shape: 'tall' | 'square' | 'wide', icon: string, view = 0) =>
  `/media/${shape}/${view}/${icon}.svg`

/** The thumbnail of a picture or an uploaded file: its address tells the width. */
export const thumbnail = (address: string, width = 600) => `${address}_${width}`

export const avatar = (icon: string) => `/media/avatar/0/${icon}.svg`

/** A wide picture with a headline and a line below it. */
export const banner = (icons: string[], title: string, line = '', view = 0) =>
  `/media/banner/${view}/${icons.join('+')}/${encodeURIComponent(title)}/${encodeURIComponent(line)}.svg`

/** The same in a strong colour, with a button: the head of a home page. */
export const hero = (icons: string[], title: string, line: string, hue: Hue) =>
  `/media/hero/${hue}/${icons.join('+')}/${encodeURIComponent(title)}/${encodeURIComponent(line)}.svg`

/** A small banner, for two side by side. */
export const tile = (icon: string, title: string, line: string, view = 0) =>
  `/media/tile/${view}/${icon}/${encodeURIComponent(title)}/${encodeURIComponent(line)}.svg`

/** A white icon on a strong colour, as quick entries have it. */
export const entryIcon = (icon: string, hue: Hue) => `/media/entry/${hue}/${icon}.svg`

/** A picture for the whole screen. */
export const splash = (icon: string, title: string, line = '', view = 0) =>
  `/media/splash/${view}/${icon}/${encodeURIComponent(title)}/${encodeURIComponent(line)}.svg`

/** A line icon in one colour, as tabs have it. */
export const lineIcon = (icon: string, colour: string) => `/media/line/${colour}/${icon}.svg`

/** A video of a few seconds. */
export const CLIP = '/media/clip.webm'

/** An upright video of twenty seconds: a live, a playback or a note's film. */
export const LIVE_CLIP = '/media/live.webm'

/** Twenty seconds of sound. */
export const TUNE = '/media/tune.webm'

/** A web page with a company's terms. */
export const terms = (title: string) => `/media/terms/${encodeURIComponent(title)}`

/** One picture serves for every size. */
export const inSizes = (address: string): GoodsPicture => ({
  pic_thumb: address,
  pic_middle: address,
  pic_origin: address,
})

const { resolve: locate } = createRequire(import.meta.url)

const iconSets = new Map<string, Icons>()

function iconSet(name = 'fluent-emoji-flat'): Icons {
  const path = locate(`@iconify-json/${name}/icons.json`)
  const icons = iconSets.get(name) ?? (JSON.parse(readFileSync(path, 'utf8')).icons as Icons)
  iconSets.set(name, icons)
  return icons
}

export const escapeText = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

function place(name: string, x: number, y: number, size: number, turn = 0) {
  const body = iconSet()[name]?.body ?? ''
  const scale = size / 32
  return `<g transform="translate(${x} ${y}) rotate(${turn} ${size / 2} ${size / 2}) scale(${scale})">${body}</g>`
}

function headline(title: string, line: string, x: number, y: number, anchor: 'start' | 'middle') {
  const style = `text-anchor="${anchor}" font-family="sans-serif" fill="#4a3a33"`
  return (
    `<text x="${x}" y="${y}" font-size="46" font-weight="bold" ${style}>${escapeText(title)}</text>` +
    `<text x="${x}" y="${y + 52}" font-size="26" opacity=".65" ${style}>${escapeText(line)}</text>`
  )
}

const write = (text: string, x: number, y: number, size: number, style: string) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-family="sans-serif" ${style}>${escapeText(text)}</text>`

interface Drawing {
  width: number
  height: number
  /** The set of its icons, unless they are the coloured ones. */
  icons?: string
  draw(names: string[], texts: string[]): string
}

const drawings: Record<string, Drawing> = {
  square: { width: 600, height: 600, draw: ([icon = '']) => place(icon, 95, 95, 410) },
  tall: { width: 600, height: 800, draw: ([icon = '']) => place(icon, 85, 185, 430, -8) },
  wide: { width: 600, height: 450, draw: ([icon = '']) => place(icon, 150, 75, 300, 6) },
  avatar: { width: 200, height: 200, draw: ([icon = '']) => place(icon, 24, 24, 152) },
  banner: {
    width: 750,
    height: 320,
    draw: ([first = '', second = first, third = second], [title = '', line = '']) =>
      place(second, 420, 36, 110, -14) +
      place(third, 610, 178, 96, 12) +
      place(first, 480, 86, 176) +
      headline(title, line, 48, 150, 'start'),
  },
  hero: {
    width: 750,
    height: 320,
    draw: ([first = '', second = first, third = second], [title = '', line = '']) =>
      '<g fill="#fff" opacity=".13"><circle cx="580" cy="170" r="200"/><circle cx="580" cy="170" r="140"/>' +
      '<circle cx="20" cy="340" r="110"/></g>' +
      place(second, 432, 34, 92, -14) +
      place(third, 640, 196, 88, 12) +
      place(first, 486, 74, 188) +
      write(title, 48, 122, 54, 'font-weight="bold" fill="#fff"') +
      write(line, 50, 172, 26, 'fill="#fff"') +
      '<rect x="48" y="206" width="172" height="52" rx="26" fill="#fff"/>' +
      write('立即查看 ›', 134, 241, 24, 'font-weight="bold" text-anchor="middle" fill="#4a3a33"'),
  },
  tile: {
    width: 344,
    height: 160,
    draw: ([icon = ''], [title = '', line = '']) =>
      place(icon, 220, 28, 104, 6) +
      write(title, 24, 70, 32, 'font-weight="bold" fill="#3a2e29"') +
      write(line, 24, 110, 22, 'fill="#6b5d56"'),
  },
  entry: {
    width: 48,
    height: 48,
    icons: 'ri',
    draw: ([icon = '']) =>
      `<g color="#fff" transform="translate(10 10) scale(1.17)">${iconSet('ri')[icon]?.body}</g>`,
  },
  splash: {
    width: 750,
    height: 1624,
    draw: ([icon = ''], [title = '', line = '']) =>
      place(icon, 175, 480, 400) + headline(title, line, 375, 1040, 'middle'),
  },
}

function draw(path: string): string | undefined {
  const parts = path.replace(/\.svg$/, '').split('/')
  const [kind = '', view = '0', names = '', ...texts] = parts.map(decodeURIComponent)
  const drawing = drawings[kind]
  const shown = names.split('+')
  if (!drawing || !shown.every((name) => name in iconSet(drawing.icons))) return undefined
  const { width, height } = drawing
  const hue = Object.entries(hues).find(([name]) => name === view)?.[1]
  const [light, deep] = hue ?? tints[(Number(view) + names.length) % tints.length] ?? []
  const stops = `<stop stop-color="#${light}"/><stop offset="1" stop-color="#${deep}"/>`
  const ground = hue
    ? `<linearGradient id="g" x1="1" x2="0" y2="1">${stops}</linearGradient>`
    : `<radialGradient id="g" cy=".4">${stops}</radialGradient>`
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">` +
    `<defs>${ground}</defs><path fill="url(#g)" d="M0 0h${width}v${height}H0z"/>${drawing.draw(shown, texts)}</svg>`
  )
}

function drawLine(path: string): string | undefined {
  const [, colour = '', icon = ''] = path.match(/^line\/([\da-f]{6})\/([a-z\d-]+)\.svg$/) ?? []
  const body = iconSet('ri')[icon]?.body
  return (
    body && `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" color="#${colour}">${body}</svg>`
  )
}

/** A plain web page; `body` is markup. */
export function webPage(title: string, body: string): Media {
  const name = escapeText(title)
  const content =
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">` +
    `<title>${name}</title><body style="margin:20px;font:15px/1.8 sans-serif"><h1 style="font-size:20px">${name}</h1>` +
    body
  return { type: 'text/html', content }
}

function writeTerms(title: string): Media {
  const paragraph = `<p>本${escapeText(title)}说明您与本公司之间的权利和义务。使用本应用即表示您已阅读并理解其全部内容。</p>`
  return webPage(title, paragraph.repeat(6))
}

/** Keeps an uploaded file and gives its address. */
export function keepFile({ files }: World, { type, content }: Media): string {
  files.push({ type, content })
  return `/media/file/${files.length - 1}`
}

export function dropFile({ files }: World, address: string) {
  delete files[Number(address.split('/').at(-1))]
}

export function readMedia({ files }: World, address: string): Media | undefined {
  const path = address.replace(/^\/media\/|_\d+$/g, '')
  if ([CLIP, LIVE_CLIP, TUNE].includes(address))
    return { type: 'video/webm', content: readFileSync(locate(`./${path}`)) }
  if (path.startsWith('file/')) return files[Number(path.slice('file/'.length))]
  if (path.startsWith('terms/')) return writeTerms(decodeURIComponent(path.slice('terms/'.length)))
  const content = path.startsWith('line/') ? drawLine(path) : draw(path)
  return content === undefined ? undefined : { type: 'image/svg+xml', content }
}
