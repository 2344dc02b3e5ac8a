import { fetchWithin, readPieces } from './http'

/** Without a single piece of the file. */
const LONGEST_WAIT_MS = 15_000

/** Some code of the app didn't come. The message is for the user. */
export class CodeMissing extends Error {
  constructor(
    /** A newer release has taken its place. */
    readonly isGone = false,
  ) {
    super(isGone ? '应用已更新，请重新打开' : '网络异常')
  }
}

async function fetchScript(url: string) {
  const status = await fetchWithin({ url, timeout: LONGEST_WAIT_MS }, async (answer, restart) => {
    await readPieces(answer, restart)
    return answer.status
  }).catch(() => 0)
  if (status !== 200) throw new CodeMissing(status === 404)
}

const addStyle = (url: string) =>
  new Promise((resolve, reject) => {
    const link = document.createElement('link')
    link.onload = resolve
    link.onerror = () => {
      link.remove()
      reject(new CodeMissing())
    }
    document.head.append(Object.assign(link, { rel: 'stylesheet', crossOrigin: '', href: url }))
  })

/** Those that have come or are on their way. The document has asked for the first. */
const files = new Map<string, Promise<unknown>>()
for (const { src, href } of document.querySelectorAll<HTMLScriptElement & HTMLLinkElement>('script, link'))
  files.set(src || href, Promise.resolve())

function fetchOnce(url: string) {
  const coming = files.get(url) ?? (url.endsWith('.css') ? addStyle : fetchScript)(url)
  files.set(url, coming)
  coming.catch(() => files.delete(url))
  return coming
}

/**
 * The build lays this around each `import()`. Chromium never asks again for a module that has failed, so a module is
 * imported only when its files, and all that they import, lie in the browser's cache.
 */
export async function importWhole<Module>(
  load: () => Promise<Module>,
  names: readonly string[],
  importer: string,
): Promise<Module> {
  await Promise.all(names.map((name) => fetchOnce(new URL(name, importer).href)))
  return load()
}
