declare const unchecked: unique symbol

export type ServerPath = string & { readonly [unchecked]: true }

/**
 * The one way round the contract, for a path that the server names or that is put together at run time. It
 * takes any parameters, and its answer is `unknown`. Unless it is a path, the request fails unsent.
 */
export const serverPath = (path: string) => path as ServerPath

/** Anything but a single "/" after the host could name another host, which would get the login. */
export const isPath = (path: unknown) => typeof path === 'string' && /^\/(?![/\\\s])/.test(path)

/**
 * Moves the parameters that a declared path names, as in "/api/form/:formId", into it. A value that would lead to
 * another path leaves none.
 */
export function fillPath(declared: string, given: object): { path: string; params: object } {
  if (!isPath(declared) || !declared.includes('/:')) return { path: declared, params: given }
  const params: Record<string, unknown> = { ...given }
  let isWhole = true
  const path = declared.replace(/\/:(\w+)/g, (_, name: string) => {
    const value = String(params[name] ?? '')
    delete params[name]
    isWhole &&= !['', '.', '..'].includes(value)
    return `/${encodeURIComponent(value)}`
  })
  return { path: isWhole ? path : '', params }
}
