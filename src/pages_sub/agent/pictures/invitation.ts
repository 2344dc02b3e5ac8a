/*
 * Paints an invitation poster the size of its background: a card with the avatar, the inviter, the
 * title, the code and its term, centred across the width. Heights on the poster are fixed and
 * don't follow the background.
 */
import type { InviteCodeInfo } from '@/common/api/agent'
import { fetchPicture, paintSheet, type Stroke } from './painter'

interface Invitation {
  code: InviteCodeInfo
  title: string
  background: string
  avatar?: string
  /** None on a member's invitation. */
  inviter?: string
}

export async function paintInvitation({ code, title, background, avatar, inviter = '' }: Invitation) {
  // Fetched ahead of painting because its size decides the sheet's and the middle line; without it
  // there is nothing to lay out.
  const ground = await fetchPicture(background)
  if (!ground) throw new Error('The poster has no background')
  const { width, height } = ground
  const x = width / 2
  const picture = (url: string | undefined, y: number, w: number, h = w): Stroke => ({
    picture: url,
    box: [x - w / 2, y, w, h],
  })
  const line = (text: string, y: number, size: number, color: string): Stroke => ({
    text,
    x,
    y,
    size,
    color,
    center: true,
  })
  // The order is that of painting, from the back to the front. A code whose picture fails to load
  // stops the poster, while one without an address is left out and the line about its term moves
  // up from 732 to 646.
  const strokes = [
    picture(background, 0, width, height),
    picture('/static/image/warehouse/canvas_bg.png', 169, 594, 684),
    { ...picture(avatar || '/static/image/me/avatar.png', 112, 102), round: true },
    line(inviter, 248, 26, '#606972'),
    line(title, 319, 32, '#333333'),
    { ...picture(code.url, 405, 288), isNeeded: true },
    line(
      `该二维码${code.valid_time ?? ''}有效，将于${code.end_time ?? ''}失效`,
      code.url ? 732 : 646,
      24,
      '#818A93',
    ),
  ]
  return paintSheet({ width, height, strokes })
}
