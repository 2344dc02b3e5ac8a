import { FONT, paintPicture } from '@/areas/share/poster/paint'
import { pictureAddress } from '@/components/media/picture'
import type { HttpFailure } from '@/platform/http'
import { createSurface } from '@/platform/surface'

export const PAINTING_FAILED = '图片生成失败'

type Box = [x: number, y: number, width: number, height: number]

/**
 * One thing on a picture. A text's `y` is its top unless it is `middle`. Without a picture that `isNeeded`, nothing is
 * painted.
 */
export type Stroke =
  | { picture?: string; box: Box; round?: boolean; isNeeded?: boolean }
  | { text: string; x: number; y: number; size: number; color: string; center?: boolean; middle?: boolean }
  | { rule: Box; color: string }

export interface Sheet {
  width: number
  height: number
  strokes: Stroke[]
}

/** A picture that can't be read as a file is taken straight from its address; one that doesn't come is left out. */
export async function fetchPicture(url?: string) {
  if (!url) return undefined
  const src = pictureAddress(url)
  const direct = () => {
    const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src })
    return image.decode().then(() => image)
  }
  return createSurface(1, 1)
    .loadPicture(src)
    .catch(({ reason }: Partial<HttpFailure>) => (reason === 'timeout' ? undefined : direct()))
    .catch(() => undefined)
}

/** Resolves with the path of the picture file. */
export async function paintSheet({ width, height, strokes }: Sheet, scale = 1): Promise<string> {
  const surface = createSurface(Math.round(width * scale), Math.round(height * scale))
  const pictures = await Promise.all(
    strokes.map((stroke) => ('box' in stroke ? fetchPicture(stroke.picture) : undefined)),
  )
  const isLost = (stroke: Stroke, at: number) =>
    'box' in stroke && stroke.isNeeded && stroke.picture && !pictures[at]
  if (strokes.some(isLost)) throw new Error('A needed picture is missing')
  const { context } = surface
  context.scale(scale, scale)
  for (const [at, stroke] of strokes.entries()) {
    context.save()
    if ('box' in stroke) {
      const [x, y, width, height] = stroke.box
      if (stroke.round) {
        context.beginPath()
        context.arc(x + width / 2, y + height / 2, width / 2, 0, 2 * Math.PI)
        context.clip()
      }
      paintPicture(context, { x, y, width, height }, pictures[at])
    } else {
      context.fillStyle = stroke.color
      if ('rule' in stroke) context.fillRect(...stroke.rule)
      else {
        context.font = `${stroke.size}px ${FONT}`
        context.textAlign = stroke.center ? 'center' : 'left'
        context.textBaseline = stroke.middle ? 'middle' : 'top'
        context.fillText(stroke.text, stroke.x, stroke.y)
      }
    }
    context.restore()
  }
  return surface.export()
}
