import icons from '../../../build/icons/icons.txt?raw'

const codes = new Map(
  Array.from(icons.matchAll(/^(\S+) +\S+ +([\dA-F]{4})$/gm), ([, name, code]) => [name, code]),
)

/** The character of an icon of the app's font: one that has a code point of its own. */
export function glyph(name: string): string {
  const code = codes.get(name)
  if (!code) throw new Error(`The icon "${name}" has no code point of its own`)
  return String.fromCharCode(Number.parseInt(code, 16))
}
