/** The query of a page, as it stands in the address: nothing is decoded. */
export type PageQuery = Record<string, string>

export interface PageAddress {
  /** The page's path without a leading slash, the name under which routes are registered. */
  route: string
  query: PageQuery
}

/** Splits a page address at the first "?", its query at every "&" and each pair at its first "=". */
export function parseAddress(url: string): PageAddress {
  const mark = url.indexOf('?')
  const path = mark < 0 ? url : url.slice(0, mark)
  const query: PageQuery = Object.create(null)
  if (mark >= 0) {
    for (const pair of url.slice(mark + 1).split('&')) {
      if (!pair) continue
      const equals = pair.indexOf('=')
      if (equals < 0) query[pair] = ''
      else query[pair.slice(0, equals)] = pair.slice(equals + 1)
    }
  }
  return { route: path.replace(/^\/+/, ''), query }
}
