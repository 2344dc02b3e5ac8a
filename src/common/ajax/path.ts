declare const unchecked: unique symbol

export type ServerPath = string & { readonly [unchecked]: true }

/**
 * The one way round the contract, for a path that the server names or that is put together at run time. It
 * takes any parameters, and its answer is `unknown`. Unless it is a path, the request fails unsent.
 */
export const serverPath = (path: string) => path as ServerPath

/** Anything but a single "/" after the host could name another host, which would get the login. */
export const isPath = (path: unknown) => typeof path === 'string' && /^\/(?![/\\\s])/.test(path)
