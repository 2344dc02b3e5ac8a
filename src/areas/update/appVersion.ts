/** Compares versions like "1.10.0" part by part; a missing part counts as 0. */
export function isNewer(version: string, than: string): boolean {
  const old = than.split('.').map(Number)
  const parts = version.split('.').map(Number)
  const length = Math.max(parts.length, old.length)
  for (let at = 0; at < length; at++) {
    const difference = (parts[at] || 0) - (old[at] || 0)
    if (difference) return difference > 0
  }
  return false
}

const checked = new WeakSet<object>()

/** The app looks for a new version by itself once a run, however often the home shell is opened. */
export function takeQuietCheck(services: object): boolean {
  const isFirst = !checked.has(services)
  checked.add(services)
  return isFirst
}
