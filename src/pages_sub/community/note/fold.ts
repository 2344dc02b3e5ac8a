import { cutText } from '@/areas/content/tags'

const SHOWN_CHARACTERS = 36

export const isLong = (text: string) => text.length > SHOWN_CHARACTERS

/** What a video's page shows of the text: its first two lines, or its beginning. */
export function foldText(text: string): string {
  const lines = text.split('\n')
  if (lines.length > 2) return `${lines.slice(0, 2).join('\n')}...`
  return isLong(text) ? `${cutText(text, SHOWN_CHARACTERS)}...` : text
}
