import { unescape as decode } from 'node:querystring'

/**
 * The declared name that a request's name stands for, and the ids in it: "GET /api/form/7" is
 * "GET /api/form/:formId". A name without ids goes first.
 */
export function matchName(declared: object, asked: string) {
  if (Object.hasOwn(declared, asked)) return { name: asked, ids: {} }
  for (const name of Object.keys(declared).filter((name) => name.includes('/:'))) {
    const found = new RegExp(`^${name.replace(/\/:(\w+)/g, '/(?<$1>[^/]+)')}$`).exec(asked)?.groups
    if (!found) continue
    const ids = Object.entries(found).map(([key, id]) => [key, decode(id)])
    return { name, ids: Object.fromEntries(ids) as Record<string, string> }
  }
  return { name: asked, ids: {} }
}
