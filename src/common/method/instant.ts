/** Milliseconds of a date text in local time; with hyphens, a bare date would be read as UTC. */
export function readInstant(text: string): number {
  const date = text.replaceAll('-', '/')
  // Safari can't read a month alone.
  return new Date(/^\d{4}\/\d+$/.test(date) ? `${date}/1` : date).getTime()
}
