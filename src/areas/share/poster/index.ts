import { platform } from '@/platform'
import type { Surface } from '@/platform/surface'
import { layOut, POSTER } from './layout'
import { type Loaded, paint } from './paint'
import type { PosterBackground, PosterData } from './types'

export type * from './types'

interface PosterLook {
  /** The theme colour. */
  theme: string
  /** The host of the static pictures. */
  staticHost: string
}

const SCALE = 0.9
/** A picture that takes longer is left out. */
const PATIENCE_MS = 8000
const PLAIN: PosterBackground = { style: 'style1' }
const BUILT_IN = '/static/image/post_good.png'

/** Paints one poster on each background and gives their files in that order. */
export async function paintPosters(data: PosterData, { theme, staticHost }: PosterLook): Promise<string[]> {
  const surface = platform.createSurface(Math.round(POSTER.width * SCALE), Math.round(POSTER.height * SCALE))
  surface.context.scale(SCALE, SCALE)
  const load = (url: string) => loadPicture(surface, url.startsWith('/static/') ? staticHost + url : url)

  const backgrounds = data.bgimg?.length ? data.bgimg : [PLAIN]
  const posters = backgrounds.map((background) =>
    layOut(data, { ...background, url: background.url || BUILT_IN }, theme),
  )
  const urls = posters.flat().flatMap((mark) => (mark.kind === 'picture' && mark.url ? [mark.url] : []))
  const held = new Map<string | undefined, Loaded | undefined>()
  const [code] = await Promise.all([
    loadCode(data, load),
    ...[...new Set(urls)].map(async (url) => held.set(url, await load(url))),
  ])

  const files: string[] = []
  for (const marks of posters) {
    paint(surface.context, marks, { get: (url) => held.get(url), code })
    files.push(await surface.export('image/jpeg', 0.92).catch(withReason))
  }
  return files
}

/** The phone's own words are told to the user. */
const withReason = (error?: Error) => Promise.reject({ msg: error?.message })

async function loadPicture(surface: Surface, url: string): Promise<Loaded | undefined> {
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE_MS))
  return Promise.race([surface.loadPicture(url).catch(() => undefined), late])
}

/** The given picture of the code; without one that can be had, the code is drawn here. */
async function loadCode({ qrcode, link }: PosterData, load: (url: string) => Promise<Loaded | undefined>) {
  const given = qrcode ? await load(qrcode) : undefined
  if (given || !link) return given
  const { encodeQR } = await import('qr')
  return load(encodeQR(link, 'data-url', { ecc: 'low', border: 1, scale: 8 }))
}
