import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { GoodsPicture } from '@/common/api/goods'
import { draw, type Hue } from './pictures/drawings'
import { writePaper, writeTerms } from './terms'
import type { Media } from './webPage'
import type { World } from './world'

// Address builders. What a picture shows stands in its path, since the app puts its own query behind it.

const encoded = encodeURIComponent

const picture = (kind: string, view: number | string, things: string, ...texts: string[]) =>
  `/media/${[kind, view, things, ...texts].map(encoded).join('/')}.svg`

/** A square picture of one or more things, as a shop shows its goods; each view shows them in another way. */
export const square = (things: string, view = 0) => picture('goods', view, things)

/** The same as people photograph them at home. */
export const photo = (shape: 'tall' | 'square' | 'wide', things: string, view = 0) =>
  picture(shape, view, things)

/** What a shop's picture shows, as its buyers photograph it. */
export const photoOf = (address: string, shape: 'tall' | 'square' | 'wide', view: number) =>
  address.replace(/\/goods\/\d+\//, `/${shape}/${view}/`)

/** The thumbnail of a picture or an uploaded file: its address tells the width. */
export const thumbnail = (address: string) => `${address}_600`

export const avatar = (face: string) => picture('avatar', 0, face)

/** A wide picture with a headline and a line below it. */
export const banner = (things: string[], title: string, line = '', view = 0) =>
  picture('banner', view, things.join('+'), title, line)

/** The same in a strong colour, with a button: the head of a home page. */
export const hero = (things: string[], title: string, line: string, hue: Hue) =>
  picture('hero', hue, things.join('+'), title, line)

/** A small banner, for two side by side. */
export const tile = (thing: string, title: string, line: string, view = 0) =>
  picture('tile', view, thing, title, line)

/** A picture for the whole screen. */
export const splash = (thing: string, title: string, line = '', view = 0) =>
  picture('splash', view, thing, title, line)

/** A white icon on a strong colour, as quick entries have it. */
export const entryIcon = (icon: string, hue: Hue) => picture('entry', hue, icon)

/** A line icon in one colour, as tabs have it. */
export const lineIcon = (icon: string, colour: string) => picture('line', colour, icon)

/** A video of a few seconds. */
export const CLIP = '/media/clip.webm'

/** An upright video of twenty seconds: a live, a playback or a note's film. */
export const LIVE_CLIP = '/media/live.webm'

/** Twenty seconds of sound. */
export const TUNE = '/media/tune.webm'

/** A web page with a company's terms. */
export const terms = (title: string) => `/media/terms/${encodeURIComponent(title)}`

/** A contract or an invoice as a PDF. */
export const paper = (title: string) => `/media/papers/${encodeURIComponent(title)}.pdf`

/** A table that Excel opens. */
export const sheet = (title: string) => `/media/sheets/${encodeURIComponent(title)}.xls`

/** One picture serves for every size. */
export const inSizes = (address: string): GoodsPicture => ({
  pic_thumb: address,
  pic_middle: address,
  pic_origin: address,
})

const { resolve: locate } = createRequire(import.meta.url)

/** Keeps an uploaded file and gives its address. */
export function keepFile({ files }: World, { type, content }: Media): string {
  files.push({ type, content })
  return `/media/file/${files.length - 1}`
}

export function dropFile({ files }: World, address: string) {
  delete files[Number(address.split('/').at(-1))]
}

const WRITTEN: Record<string, (title: string) => Media> = {
  terms: writeTerms,
  papers: writePaper,
  sheets: (title) => ({ ...writeTerms(title), type: 'application/vnd.ms-excel' }),
}

export function readMedia({ files }: World, address: string): Media | undefined {
  const path = address.replace(/^\/media\/|_\d+$/g, '')
  if ([CLIP, LIVE_CLIP, TUNE].includes(address))
    return { type: 'video/webm', content: readFileSync(locate(`./${path}`)) }
  if (path.startsWith('file/')) return files[Number(path.slice('file/'.length))]
  const [, folder, name] = path.match(/^(terms|papers|sheets)\/(.+?)(?:\.pdf|\.xls)?$/) ?? []
  if (folder && name) return WRITTEN[folder]?.(decodeURIComponent(name))
  const content = draw(path.replace(/\.svg$/, ''))
  return content === undefined ? undefined : { type: 'image/svg+xml', content }
}
