/** How far the phone's clock is behind the server's. */
let lag = 0
/** An answer tells whole seconds, and is itself on its way for a while: `serverNow` may be wrong by as much. */
export const TOLERANCE_MS = 3000

/** The time as the server has it, in milliseconds: prices, deadlines and signatures go by it. */
export const serverNow = () => Date.now() + lag
export const serverDate = () => new Date(serverNow())

/** Follows the `Date` of an answer. */
export function setClock(date: string | null | undefined) {
  const ahead = Date.parse(date ?? '') - Date.now()
  if (Math.abs(ahead - lag) > TOLERANCE_MS) lag = Math.abs(ahead) > TOLERANCE_MS ? ahead : 0
}
