import { fetchWithin, readPieces } from './fetchWithin'

/** Without a single piece of the file. */
const LONGEST_WAIT_MS = 15_000

/** Some code of the app didn't come. The message is for the user. */
export class CodeMissing extends Error {
  constructor(
    /** Asking again is of no use: a newer release has other files, or the browser has given this one up. */
    readonly needsStart = false,
  ) {
    super(needsStart ? '加载失败，请重新打开应用' : '网络异常')
  }
}

async function fetchFile(url: string) {
  const status = await fetchWithin({ url, timeout: LONGEST_WAIT_MS }, async (answer, restart) => {
    await readPieces(answer, restart)
    return answer.status
  }).catch(() => 0)
  if (status !== 200) throw new CodeMissing(status === 404)
}

/** Until the first page stands there, a new start loses nothing: the browser may import what may yet fail to come. */
const isStarting = () => !!document.querySelector('.splash')

function addLink(given: { rel: string; href?: string }) {
  const link = Object.assign(document.createElement('link'), { crossOrigin: '', ...given })
  document.head.append(link)
  return link
}

const follow = (link: HTMLLinkElement, url: string) =>
  new Promise((resolve, reject) => {
    link.onload = resolve
    // Only a fetch tells whether there is such a file.
    link.onerror = () => fetchFile(url).then(() => reject(new CodeMissing()), reject)
    link.href = url
  })

async function addStyle(url: string) {
  // Of two rules the later one wins, whichever file comes first.
  const link = addLink({ rel: 'stylesheet' })
  try {
    // A link waits for minutes on a silent line. Afterwards, it finds the file in the browser's cache.
    if (!isStarting()) await fetchFile(url)
    await follow(link, url)
  } catch (error) {
    link.remove()
    throw error
  }
}

async function getFile(url: string) {
  if (url.endsWith('.css')) return addStyle(url)
  if (!isStarting()) return fetchFile(url)
  addLink({ rel: 'modulepreload', href: url })
}

/** Those that have come or are on their way, by their addresses. The document has asked for the first. */
const files = new Map<string, Promise<unknown>>()
for (const { src, href } of document.querySelectorAll<HTMLScriptElement & HTMLLinkElement>('script, link'))
  files.set(src || href, Promise.resolve())

function getOnce(url: string) {
  const coming = files.get(url) ?? getFile(url)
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
  /** None, where the module has come with its importer. */
  names: readonly string[] = [],
  importer = '',
): Promise<Module> {
  const coming = names.map((name) => getOnce(new URL(name, importer).href))
  // Whoever asks again must find none of them still failing.
  await Promise.allSettled(coming)
  await Promise.all(coming)
  try {
    return await load()
  } catch (error) {
    console.error(error)
    throw new CodeMissing(true)
  }
}
