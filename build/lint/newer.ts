import type { Files } from './imports'

/** What the oldest browsers lack of the language, by its owner. The compiler refuses what `fills.ts` doesn't bring. */
const LANGUAGE = {
  Array: 'fromAsync',
  'Array.prototype': 'at findLast findLastIndex toReversed toSorted toSpliced with',
  'Iterator.prototype': 'drop every filter find flatMap forEach map reduce some take toArray',
  Map: 'groupBy',
  Object: 'groupBy hasOwn',
  Promise: 'try withResolvers',
  RegExp: 'escape',
  'Set.prototype': 'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union',
  'String.prototype': 'at isWellFormed toWellFormed',
  Uint8Array: 'fromBase64 fromHex',
  'Uint8Array.prototype': 'toBase64 toHex',
}

/** What they lack of the browser's own, which the compiler takes for given. */
const BROWSER = {
  globalThis:
    'BroadcastChannel CompressionStream DecompressionStream OffscreenCanvas URLPattern navigation reportError scheduler structuredClone',
  AbortSignal: 'abort any timeout',
  'AbortSignal.prototype': 'throwIfAborted',
  'CanvasRenderingContext2D.prototype': 'roundRect',
  'Crypto.prototype': 'randomUUID',
  'Document.prototype': 'startViewTransition',
  'Element.prototype': 'checkVisibility getHTML setHTMLUnsafe',
  'HTMLElement.prototype': 'hidePopover inert showPopover togglePopover',
  'HTMLFormElement.prototype': 'requestSubmit',
  'HTMLInputElement.prototype': 'showPicker',
  Response: 'json',
  URL: 'canParse parse',
}

const flatten = (table: Record<string, string>) =>
  Object.entries(table).flatMap(([owner, names]) => names.split(' ').map((name) => ({ owner, name })))

/** What is newer than Chromium 92 or Safari 15. */
export const NEWER = [LANGUAGE, BROWSER].flatMap(flatten)

function toPattern({ owner, name }: (typeof NEWER)[number]) {
  if (owner === 'globalThis') return String.raw`(?:(?<![.\w])|\b(?:window|globalThis|self)\.)${name}[(.,)]`
  return owner.endsWith('.prototype') ? String.raw`\.${name}\(` : String.raw`\b${owner}\.${name}\b`
}

/** Safari can't even read a file with a lookbehind. Next to a `var()`, a newer style undoes the plain one before it. */
const WRITTEN = [
  String.raw`\(\?<[=!]`,
  String.raw`color-mix\(`,
  String.raw`\dlh\b`,
  String.raw`\n\s*(?:translate|scale|rotate): [-\d]`,
]

const REFUSED = new RegExp([...WRITTEN, ...flatten(BROWSER).map(toPattern)].join('|'))

export const checkNewer = (files: Files): string[] =>
  [...files].flatMap(([file, code]) => {
    const [found] = (/^src\/.*(?<!\.test\.ts)$/.test(file) && REFUSED.exec(code)) || []
    return found
      ? [
          `the oldest phones lack it, so use what Chromium 92 and Safari 15 have, or teach it in fills.ts:\n  ${file} has "${found}"`,
        ]
      : []
  })
