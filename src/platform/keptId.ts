import { phoneStorage } from './storage'

/** A random id that stays the same from one start to the next. */
export function keptId(name: string): string {
  const known = phoneStorage.get<string>(name)
  if (known) return known
  const made = Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('')
  phoneStorage.set(name, made)
  return made
}
