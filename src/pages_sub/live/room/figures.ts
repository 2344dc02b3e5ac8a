/*
 * Turns a count of likes and a length in seconds into short display texts.
 */
import { buZero } from '@/common/method/time'

/** From 100000 on in ten thousands: "10.00w". */
export function getLikeNum(count?: number | null): string {
  const number = Number(count) || 0
  // Rounded to hundreds first: 123456 becomes 1235, then "12.35w".
  return number < 100_000 ? String(number) : `${(Math.round(number / 100) / 100).toFixed(2)}w`
}

/** "75:00" */
export function playTime(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds))
  return `${Math.floor(whole / 60)}:${buZero(whole % 60)}`
}
