/** Milliseconds of a date text in local time; with hyphens, a bare date would be read as UTC. */
export function readInstant(text: string): number {
  return new Date(text.replaceAll('-', '/')).getTime()
}
