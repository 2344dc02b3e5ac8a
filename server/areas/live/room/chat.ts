/*
 * Checks, names and stores chat lines for a live or its playback.
 */
import type { LiveChatLine } from '@/common/api/live/records'
import type { Audience } from '../../../model/lives'
import type { Shopper } from '../../../model/purchases'
import { toFace } from '../records'

/**
 * One to 200 characters, line breaks included, of which at least one isn't whitespace.
 */
export const CHAT_LINE = /^(?=.*\S).{1,200}$/su
const KEPT_LINES = 200

export const nameOf = (user: Shopper) => toFace(user, user.userId).nickname || `用户${user.userId}`

export function keepLine(user: Shopper, { chat }: Audience, content: string): LiveChatLine {
  const line = { fromId: user.userId, fromName: nameOf(user), content }
  chat.push(line)
  // One line in, one out: the list stays at 200.
  if (chat.length > KEPT_LINES) chat.shift()
  return line
}
