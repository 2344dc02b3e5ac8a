const resolve = (address: string) =>
  URL.canParse(address, window.location.href) ? new URL(address, window.location.href) : undefined

/** The address as a web view reads it. Nothing for another scheme: "javascript:" would run inside the app. */
export function toWebUrl(address: string): URL | undefined {
  const url = resolve(address)
  return url && /^https?:$/.test(url.protocol) ? url : undefined
}

/** Schemes that no other app takes: they run, or show something, in this app's place. */
const INWARD = /^(javascript|vbscript|data|blob|file|filesystem|about):$/

/** Whether the system's browser or another app would take the address. */
export const leadsOutside = (address: string): boolean =>
  URL.canParse(address) && !INWARD.test(new URL(address).protocol)

/** The site that gets to read the address. Nothing for a page of this app, which may hand it on to anybody. */
export function siteOf(address: string): string | undefined {
  const url = toWebUrl(address)
  return url?.origin === window.location.origin && url.hash ? undefined : url?.host
}
