function resolve(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}

/** The address as a web view reads it. Nothing for another scheme: "javascript:" would run inside the app. */
export function toWebUrl(address: string): URL | undefined {
  const url = resolve(address, window.location.href)
  return url && /^https?:$/.test(url.protocol) ? url : undefined
}

/** Whether the address names a document. No frame shows one: a browser opens it, or hands it to another app. */
export const isDocument = (address: string) =>
  /\.(pdf|docx?|xlsx?|pptx?)$/i.test(toWebUrl(address)?.pathname ?? '')

/** Schemes that no other app takes: they run, or show something, in this app's place. */
const INWARD = /^(javascript|vbscript|data|blob|file|filesystem|about):$/

/** Whether the system's browser or another app would take the address. */
export function leadsOutside(address: string): boolean {
  const url = resolve(address)
  return !!url && !INWARD.test(url.protocol)
}

/** The site that gets to read the address. Nothing for a page of this app, which may hand it on to anybody. */
export function siteOf(address: string): string | undefined {
  const url = toWebUrl(address)
  return url?.origin === window.location.origin && url.hash ? undefined : url?.host
}
