import type { PeltoDialog } from '@/common/api/layout'
import { escapeMarkup, hasOwn, merge, readPath } from '@/common/method'
import { isSet } from './values'

/** A dollar sign and a name in curly braces. */
const PLACEHOLDER = /\$\{([^{}]*)\}/g

/** Fills an address from the value of the record that it belongs to. */
export function fillAddress(url: string, value: unknown): string {
  if (!isSet(value)) return url
  return url.replace(PLACEHOLDER, (_, name: string, at: number) => {
    const field = String(readPath(value, name) ?? '')
    return url.slice(0, at).includes('?') ? encodeURIComponent(field) : field
  })
}

/** The text of a dialog. `ask` gives the data of a server path, or nothing. */
export async function fillDialog(
  { rich, content, api, def = {} }: PeltoDialog,
  ask: (path: string) => Promise<unknown>,
): Promise<string> {
  const text = rich || content || ''
  if (!api?.length || text.search(PLACEHOLDER) < 0) return text
  const answers: unknown[] = []
  for (const path of [api].flat()) answers.push(await ask(path))
  const data = merge(...(answers as object[]))
  return text.replace(PLACEHOLDER, (_, name: string) => {
    const found = readPath(data, name)
    const missing = hasOwn(def, name) ? def[name] : ''
    const value = String(found || found === 0 ? found : missing)
    return rich ? escapeMarkup(value) : value
  })
}
