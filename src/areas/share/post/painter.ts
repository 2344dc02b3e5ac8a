/*
 * Turns a poster layout and its data into an exported picture file. `getPost` shows the loading
 * layer and runs `paint`, which loads the pictures first and then paints the items in list order,
 * each with its own saved context state, so that colours, fonts and clips don't reach the next.
 * Text with a width is wrapped by `getTextLine`, and the manner given to `usePostPainter` decides
 * its baseline, its offset and the mark of a cut.
 */
import { useApp } from '@/common/services'
import { usePictureAddress } from '@/components/media/picture'
import { platform } from '@/platform'
import { toPx } from '@/platform/size'
import { FONT, type Loaded, paintPicture } from '../poster/paint'
import {
  getTextLine,
  PLAIN_MANNER,
  type PosterItem,
  type PosterLayout,
  type PosterManner,
  type PosterValues,
  sourceOf,
  textOf,
} from './items'

const EXPORT_SCALE = 0.7
const WHITE = '#fff'

type Context = CanvasRenderingContext2D

function paintText(context: Context, item: PosterItem, text: string, manner: PosterManner) {
  const { x, y, w = 0, strokeStyle } = item
  const size = Math.round(item.size ?? 28)
  context.font = `${size}px ${FONT}`
  context.fillStyle = item.color ?? WHITE
  context.textBaseline = manner.baseline
  context.textAlign = item.center ? 'center' : 'left'
  context.lineWidth = item.lineWidth ?? 10
  context.lineJoin = 'round'
  // The canvas doesn't shrink with the screen: a unit below half the size would let lines run over.
  const unit = Math.max(toPx(size), size / 2)
  const lines = w > 0 ? getTextLine(text, unit, w, item.line, manner.cut) : [text]
  for (const [row, line] of lines.entries()) {
    // Rows are 1.4 sizes apart: at size 28 the second stands 39 pixels below the first, the third
    // 78.
    const top = y + manner.drop(size) + Math.round(1.4 * size * row)
    // The outline goes first, so that the fill covers its inner half.
    if (strokeStyle) {
      context.strokeStyle = strokeStyle
      context.strokeText(line, x, top)
    }
    context.fillText(line, x, top)
  }
}

function paintFill(context: Context, { x, y, w = 0, h = 0, radius, bgc = WHITE }: PosterItem) {
  context.fillStyle = bgc
  context.beginPath()
  if (radius) context.arc(x, y, w, 0, 2 * Math.PI)
  else context.rect(x, y, w, h)
  context.fill()
}

function paintDot(context: Context, item: PosterItem) {
  const { x, y, w = 0, text = '', color = WHITE } = item
  // `w` serves as the circle's radius and as the font size; a third of it below the centre brings
  // the text to about the middle.
  paintFill(context, { ...item, radius: true })
  context.font = `${w}px ${FONT}`
  context.fillStyle = color
  context.textAlign = 'center'
  context.fillText(text, x, y + w / 3)
}

function paintImage(context: Context, { x, y, w = 0, h = 0, radius, auto }: PosterItem, picture?: Loaded) {
  if (radius) {
    context.beginPath()
    context.arc(x + w / 2, y + h / 2, w / 2, 0, 2 * Math.PI)
    // The clip holds until `paint` restores the context.
    context.clip()
  }
  paintPicture(context, { x, y, width: w, height: h, crop: auto }, picture)
}

/** Gives `getPost`, which resolves with the poster's file. It tells the user of a failure, and rejects. */
export function usePostPainter(manner = PLAIN_MANNER) {
  const { $showLoading, $hideLoading } = useApp()
  const hosted = usePictureAddress()

  async function paint({ width, height, list }: PosterLayout, data: PosterValues) {
    // The surface has whole pixels: a layout of 804 by 1431 becomes 563 by 1002.
    const surface = platform.createSurface(
      Math.round(width * EXPORT_SCALE),
      Math.round(height * EXPORT_SCALE),
    )
    // An empty source is dropped, and one that several items share is loaded once.
    const sources = new Set(list.flatMap((item) => (item.type === 'img' && sourceOf(item, data)) || []))
    // A failed load gives undefined instead of rejecting, so the others go on. The key is the
    // source as the item names it, not the hosted address, since painting looks it up by that.
    const load = async (url: string) =>
      [url, await surface.loadPicture(hosted(url)).catch(() => undefined)] as const
    const pictures = new Map(await Promise.all([...sources].map(load)))
    const isLost = (item: PosterItem) => {
      const source = item.isNeeded && sourceOf(item, data)
      return !!source && !pictures.get(source)
    }
    if (list.some(isLost)) throw new Error('A needed picture is missing')
    const { context } = surface
    context.scale(EXPORT_SCALE, EXPORT_SCALE)
    for (const item of list) {
      context.save()
      if (item.type === 'text') paintText(context, item, textOf(item, data), manner)
      else if (item.type === 'img') paintImage(context, item, pictures.get(sourceOf(item, data)))
      else if (item.type === 'fill') paintFill(context, item)
      else if (item.type === 'dot') paintDot(context, item)
      context.restore()
    }
    return surface.export()
  }

  return function getPost(layout: PosterLayout, data: PosterValues = {}): Promise<string> {
    const layer = $showLoading({ title: '生成中' })
    // `finally` stands before `catch`, so the loading layer is hidden before the toast is shown.
    return paint(layout, data)
      .finally(() => $hideLoading(layer))
      .catch(() => {
        platform.feedback.toast('图片生成失败')
        return Promise.reject()
      })
  }
}
