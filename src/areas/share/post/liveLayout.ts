/*
 * Builds the layout of a live poster in a design 536 wide and enlarges it by one factor; `frame`
 * is the picture laid over the full-size cover.
 */
import type { PosterItem, PosterLayout } from './items'

const SCALE = 1.5

/**
 * An absent size stays undefined instead of becoming NaN; `line`, a count, passes through `rest`
 * unscaled.
 */
const scaled = ({ x, y, w, h, size, ...rest }: PosterItem): PosterItem => ({
  ...rest,
  x: x * SCALE,
  y: y * SCALE,
  w: w && w * SCALE,
  h: h && h * SCALE,
  size: size && size * SCALE,
})

/** The poster of a live on an outside platform. */
export function liveLayout(frame: string): PosterLayout {
  // The order matters: the frame goes over the large cover, and the smaller cover on top of both.
  const list: PosterItem[] = [
    { type: 'img', lei: 'liveCover', x: 0, y: 0, w: 536, h: 954, auto: true },
    { type: 'img', img: frame, x: 0, y: 0, w: 536, h: 962 },
    { type: 'img', lei: 'liveCover', x: 48, y: 104, w: 440, h: 440, auto: true },
    { type: 'text', lei: 'liveTitle', x: 56, y: 580, w: 440, size: 32, color: '#222', line: 3 },
    { type: 'img', lei: 'anchorAvatar', x: 29, y: 860, w: 72, h: 72, auto: true },
    { type: 'text', lei: 'anchorName', x: 120, y: 870, w: 280, size: 28, color: '#222', line: 1 },
    {
      type: 'text',
      text: '长按识别二维码，进入直播',
      x: 120,
      y: 910,
      w: 280,
      size: 20,
      color: '#666',
      line: 1,
    },
    { type: 'img', lei: 'qrcode', x: 412, y: 840, w: 96, h: 96, isNeeded: true },
  ]
  return { width: 536 * SCALE, height: 954 * SCALE, list: list.map(scaled) }
}
